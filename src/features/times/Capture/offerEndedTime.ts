import { oneAtATime } from '~/core/async';
import { dialogs } from '~/core/dialogs';
import { logFailure } from '~/core/log';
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
export const offerEndedTime = oneAtATime(async () => {
  const { orderId, wosaId = '' } = store.getState().time;
  const isOpen = () => store.getState().workOrderSchedulingAssignment.selectedId === wosaId;
  if (!isOpen()) await dialogs.untilInLists();
  const t = getGlobalT('screens:TimeCapture');
  await new Promise<void>(resolve => {
    const choose = (act: () => Promise<unknown>) => () => {
      resolve();
      act().catch(failure => logFailure('Cannot book the time of an ended order: ', failure));
    };
    dialogs.showAlert(
      selectOrder(store.getState(), orderId).Title || t('title'),
      t('ended.description'),
      [
        {
          text: t('ended.discard'),
          type: 'text',
          color: 'red500',
          onPress: choose(store.dispatch.time.stopTime),
        },
        { text: t('ended.book'), type: 'contained', onPress: choose(() => openForm(wosaId, isOpen())) },
      ],
      false,
    );
  });
});

async function openForm(wosaId: string, isOpen: boolean) {
  if (!isOpen) {
    setSelection(wosaId);
    await store.dispatch.orders.loadOpen();
    navigationRef.navigate(ERoute.ORDERS_DETAILS_STACK);
  }
  navigationRef.navigate(ERoute.TIME_CAPTURE_MODAL);
}
