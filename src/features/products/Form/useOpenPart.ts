import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';

/**
 * Answers a function that opens the screen of a part. If the screen of another part is open beside the form, that is closed
 * first. It stays if it has unsaved input and the user doesn't want to leave it.
 */
export function useOpenPart() {
  const navigation = useNavigation();
  return (open: () => void) => {
    const isFormOnTop = () => navigation.getState().routes.at(-1)?.name === ERoute.PRODUCTS_FORM;
    if (!isFormOnTop()) navigation.navigate(ERoute.PRODUCTS_FORM);
    if (isFormOnTop()) open();
  };
}
