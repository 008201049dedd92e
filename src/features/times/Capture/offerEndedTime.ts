import { CommonActions } from '@react-navigation/native';
import { readTitles, type Titles } from '~/core/api';
import { oneAtATime, until } from '~/core/async';
import { dateTime } from '~/core/dateTime';
import { generateKey, getNumberedTitle } from '~/core/labels';
import { askInTurn, choose } from '~/core/questions';
import { report } from '~/core/report';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { setSelection } from '~/models/orders/selection';
import { selectActivityType } from '~/models/types/activityTypes';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute, TimeConfirmationField } from '~/schema';
import { writeTimes } from '../models/writeTimes';
import { toDayKey } from '../rules/days';
import { isCounted } from '../rules/entry';

/**
 * The order of the user's timer has ended elsewhere. This asks whether to book its time, as soon as the user works on no
 * other order.
 */
export const offerEndedTime = oneAtATime(async () => {
  // The order may have left the device, and the next sync forgets its title.
  const titles = await readTitles();
  return askInTurn(async () => {
    // A reload asks again while the user is already booking the time.
    await untilFormIsClosed();
    for (let end = readEnd(); end; end = readEnd()) {
      const choice = await askWhetherToBook(titles);
      // Meanwhile a sync may have brought the booking from another device, and another part is left.
      if (readEnd() !== end) continue;
      if (choice === 'discard') await store.dispatch.time.discardOffered();
      else if (isOnDevice()) return openForm();
      else await bookAsMeasured();
    }
  }, isOpen);
});

const readEnd = () => store.getState().time.endedAt;

const untilFormIsClosed = () =>
  until(
    listener => navigationRef.addListener('state', listener),
    () =>
      !navigationRef.isReady() ||
      navigationRef.getCurrentRoute()?.name !== ERoute.TIME_CAPTURE_MODAL ||
      undefined,
  );

function askWhetherToBook(titles: Titles) {
  const state = store.getState();
  const { externalId, orderId = '', timestamp, endedAt } = state.time;
  const t = getGlobalT('screens:TimeCapture');
  const end = dateTime(endedAt);
  const isSameDay = toDayKey(timestamp) === toDayKey(endedAt);
  const span = `${dateTime(timestamp).toDateTimeFormat()} - ${isSameDay ? end.toTimeFormat() : end.toDateTimeFormat()}`;
  const order = state.orders.byId[orderId];
  return choose(
    (order ? getNumberedTitle(orderId, order) : titles[orderId]) || generateKey(externalId || orderId),
    `${t('ended.description')}\n${span}`,
    {
      discard: { text: t('ended.discard'), type: 'text', color: 'red500' },
      book: { text: t('ended.book'), type: 'contained' },
    },
  );
}

/** Whether the timer's order is open. */
function isOpen() {
  const { time, workOrderSchedulingAssignment } = store.getState();
  return workOrderSchedulingAssignment.selectedId === time.wosaId;
}

/** Whether the timer's order is still there. The office may have taken it away while the user was logged out. */
function isOnDevice() {
  const { orders, time, workOrderSchedulingAssignment } = store.getState();
  return Boolean(orders.byId[time.orderId ?? ''] && workOrderSchedulingAssignment.byId[time.wosaId ?? '']);
}

/** The form needs an order. Without one the user can still correct the time in "My times". */
async function bookAsMeasured() {
  const state = store.getState();
  const { activityType = '', orderId, wosaId, timestamp = 0, endedAt } = state.time;
  const activity = selectActivityType(state, orderId, activityType);
  // The timer has measured no kilometres, so these stay empty until the user enters them there.
  const Type = activity && isCounted(activity) ? activity.Type : TimeConfirmationField.TIME_FIELD_RANGE;
  const entry = { ActivityType: activityType, Type, Date: timestamp };
  await writeTimes(
    { ...entry, StartDate: timestamp, EndDate: endedAt, capturedUntil: endedAt },
    { OrderId: orderId, WorkOrderSchedulingAssignmentId: wosaId },
  );
  report('info', 'notifications:time.added');
}

async function openForm() {
  if (!isOpen()) {
    setSelection(store.getState().time.wosaId);
    await store.dispatch.orders.loadOpen();
  }
  // The stack may not exist yet, so it is told what to open.
  const form = { screen: ERoute.TIME_CAPTURE_MODAL, initial: false };
  navigationRef.dispatch(CommonActions.navigate(ERoute.ORDERS_DETAILS_STACK, form));
}
