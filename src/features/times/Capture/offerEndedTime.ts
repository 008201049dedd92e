import { CommonActions } from '@react-navigation/native';
import { oneAtATime } from '~/core/async';
import { askInTurn, choose } from '~/core/questions';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { selectOrder } from '~/models/orders/orders';
import { setSelection } from '~/models/orders/selection';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';

/**
 * Somebody else has ended an order while the user's time was running. This asks whether to book that time, as soon as the
 * user works on no other order.
 */
export const offerEndedTime = oneAtATime(() => {
  const { orderId, wosaId = '' } = store.getState().time;
  const isOpen = () => store.getState().workOrderSchedulingAssignment.selectedId === wosaId;
  return askInTurn(async () => {
    // A reload asks again while the user is already booking the time.
    if (navigationRef.isReady() && navigationRef.getCurrentRoute()?.name === ERoute.TIME_CAPTURE_MODAL)
      return;
    const t = getGlobalT('screens:TimeCapture');
    const title = selectOrder(store.getState(), orderId).Title || t('title');
    const choice = await choose(title, t('ended.description'), {
      discard: { text: t('ended.discard'), type: 'text', color: 'red500' },
      book: { text: t('ended.book'), type: 'contained' },
    });
    if (choice === 'book') await openForm(wosaId, isOpen());
    else await store.dispatch.time.stopTime();
  }, isOpen);
});

async function openForm(wosaId: string, isOpen: boolean) {
  if (!isOpen) {
    setSelection(wosaId);
    await store.dispatch.orders.loadOpen();
  }
  // The stack may not exist yet, so it is told what to open.
  const form = { screen: ERoute.TIME_CAPTURE_MODAL, initial: false };
  navigationRef.dispatch(CommonActions.navigate(ERoute.ORDERS_DETAILS_STACK, form));
}
