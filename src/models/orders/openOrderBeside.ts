import { StackActions } from '@react-navigation/native';
import type { AppNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { setSelection } from './selection';

/** Closes what is open beside a list. Answers false if it stays. `getParent` is that of the list. */
export function closeBeside({ getParent }: Pick<AppNavigation, 'getParent'>): boolean {
  const stack = getParent();
  const countOpen = () => stack?.getState().routes.length ?? 1;
  if (countOpen() > 1) stack?.dispatch(StackActions.popToTop());
  return countOpen() <= 1;
}

/** Opens an order from a list. A form with unsaved input beside the list first asks the user. */
export function openOrderBeside(navigation: AppNavigation, assignmentId: string): void {
  navigation.whenFree(() => {
    const top = navigation.getParent()?.getState().routes.at(-1)?.name;
    // Another order just takes the place of the open one.
    if (top !== ERoute.ORDER && !closeBeside(navigation)) return;
    setSelection(assignmentId);
    navigation.navigate(ERoute.ORDER);
  });
}
