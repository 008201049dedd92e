/*
 * Shows a floating button with the ways to add a part: forms from checklists, the product list
 * and, if it is enabled, the external catalogue. Each entry carries the product form as `move` for
 * the screen it opens.
 */
import { useSelector } from 'react-redux';
import { FloatButton } from '~/components';
import { dialogs } from '~/core/dialogs';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectChecklistsByType } from '~/models/checklists/checklist';
import { selectMobileSettings } from '~/models/settings/mobileSettings';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';

/** The ways to add parts that the order doesn't plan. */
export function AddMenu() {
  const { t } = useTranslation('commons');
  const { navigate } = useNavigation();
  // No more than the first three of these get an entry in the menu.
  const forms = useSelector((state: RootState) => selectChecklistsByType(state, 'PRODUCT_FORM'));
  const isOnline = useSelector(({ app }: RootState) => app.hasInternet);
  // The setting has to be exactly true, so an unset one hides the entry, and the user needs an
  // employee id as well.
  const hasCatalog = useSelector(
    (state: RootState) =>
      selectMobileSettings(state, 'ExternalCatalog.IsVisible') === true && Boolean(state.app.user.EmployeeId),
  );

  // The entry stays in the menu without a connection; tapping it then explains the problem in an
  // alert and opens nothing.
  function openCatalog() {
    if (isOnline) navigate(ERoute.EXTERNAL_CATALOG, { move: ERoute.PRODUCTS_FORM, fullscreen: true });
    else
      dialogs.showAlert(t('noInternetAlert.title'), t('noInternetAlert.subtitle'), [
        { text: t('confirm'), type: 'contained', onPress: () => undefined },
      ]);
  }

  return (
    <FloatButton
      data={[
        ...forms.slice(0, 3).map(({ id, title }) => ({
          label: { text: title },
          icon: 'receipt' as const,
          route: ERoute.NON_STOCK_PRODUCT_FORM,
          params: { checklistId: id, move: ERoute.PRODUCTS_FORM },
        })),
        {
          label: 'screens:ProductsForm.addUnplanned',
          icon: 'plus',
          route: ERoute.PRODUCTS_LIST,
          params: { move: ERoute.PRODUCTS_FORM },
        },
        hasCatalog && {
          label: 'screens:ProductsForm.addExternalProduct',
          icon: 'format-list-bulleted',
          onPress: openCatalog,
        },
      ]}
    />
  );
}
