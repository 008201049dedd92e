import { CommonActions } from '@react-navigation/native';
import { ERoute } from '~/schema';
import { navigationRef } from './navigationRef';

const { APP_STACK, HOME_STACK, ORDERS } = ERoute;

/** Closes what is open and shows the Orders tab, from wherever an order was opened. */
export function returnToOrders() {
  // The outer route of this name holds the tabs, the inner one is a tab.
  const orders = { screen: ORDERS, pop: true, params: { screen: ORDERS } };
  const action = CommonActions.navigate(APP_STACK, { screen: HOME_STACK, params: orders }, { pop: true });
  navigationRef.dispatch(action);
}
