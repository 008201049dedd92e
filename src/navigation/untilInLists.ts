import type { NavigationState, PartialState } from '@react-navigation/native';
import { until } from '~/core/async';
import { registerDialogs } from '~/core/dialogs';
import { isTyping } from '~/device/focus/fields';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';

type State = NavigationState | PartialState<NavigationState>;

/** Whether no screen is open on which the user could be working. The preview of an order doesn't count. */
function isInLists(state: State | undefined): boolean {
  if (!state) return true;
  const { type, index = 0, routes } = state;
  const shown = routes[index];
  if (type === 'stack' && index > 0 && shown?.name !== ERoute.ORDER) return false;
  return isInLists(shown?.state);
}

registerDialogs({
  isTyping,
  untilInLists: () =>
    until(
      listener => navigationRef.addListener('state', listener),
      () => (navigationRef.isReady() && isInLists(navigationRef.getRootState())) || undefined,
    ),
});
