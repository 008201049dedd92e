import { CommonActions } from '@react-navigation/native';
import { until } from '~/core/async';
import { ERoute } from '~/schema';
import { navigationRef } from './navigationRef';
import type { ParamsOf } from './RouteParams';

const { APP_STACK, HOME_STACK, ORDERS } = ERoute;

const openHome = (params: object) =>
  navigationRef.dispatch(CommonActions.navigate(APP_STACK, { screen: HOME_STACK, params }, { pop: true }));

/** Closes what is open and shows the Orders tab, from wherever an order was opened. */
export function returnToOrders() {
  // The outer route of this name holds the tabs, the inner one is a tab.
  openHome({ screen: ORDERS, pop: true, params: { screen: ORDERS } });
}

/** Opens a route beside the Orders tab, from wherever the user is. Answers when it is open. */
export function openBesideOrders<Name extends ERoute>(name: Name, params: ParamsOf<Name>) {
  returnToOrders();
  openHome({ screen: name, initial: false, params });
  return until(
    listener => navigationRef.addListener('state', listener),
    () => navigationRef.getCurrentRoute()?.name === name || undefined,
  );
}
