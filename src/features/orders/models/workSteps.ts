import { type Change, save } from '~/core/api';
import { Integration, isRefusal } from '~/core/integration';
import { isOnline } from '~/core/network';
import { orReport } from '~/core/report';
import { store } from '~/core/store';
import { begunChangeOf, hasBegun } from '~/models/orders/inWork/ordersInWork';
import { timerChangeOf } from '~/models/orders/inWork/storedTimer';
import {
  selectHasTimeToBook,
  selectIsCurrentWorkingTime,
  selectIsTimeAutomatic,
} from '~/models/orders/inWork/time';
import { selectTakesPoolOrder, takePoolOrder } from '~/models/orders/poolOrder';
import { selectCurrentWosa, selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { IntegrationName, MobileStatuses } from '~/schema';
import type { Obstacle } from '../rules/startOfWork';

/** Finds out whether the work on the selected order can start. */
export async function findObstacle(): Promise<Obstacle | undefined> {
  // After a restart the stored timer may not be loaded yet.
  await store.dispatch.time.syncTime();
  const state = store.getState();
  if (state.time.activityType && !selectIsCurrentWorkingTime(state))
    return state.time.endedAt ? 'unbooked' : 'otherOrder';

  const assignment = selectCurrentWosa(state);
  const { IsSplit, GroupId, WorkOrderSchedulingAssignmentId = '' } = assignment;
  if (!IsSplit || !GroupId) return undefined;
  // After a restart, users have to get back to what they are doing, also without a connection, and if the office has given
  // their part to a colleague meanwhile.
  const isMeasured = selectIsCurrentWorkingTime(state) && !state.time.endedAt;
  if (isMeasured || (await hasBegun(WorkOrderSchedulingAssignmentId).catch(() => false))) return undefined;
  if (!(await isOnline())) return 'offline';
  const part = { wosaId: WorkOrderSchedulingAssignmentId, groupId: GroupId };
  return Integration.call(IntegrationName.START_SPLIT_WOSA, part).then(
    () => undefined,
    // Otherwise the cloud could not be reached, or was overloaded.
    failure => (isRefusal(failure) ? 'taken' : 'offline'),
  );
}

/** Assigns a pool order to the user in the cloud before the work begins. After that all its data may be new. */
export async function takeOrder(status: MobileStatuses, isWanted?: () => boolean): Promise<void> {
  const { selectedId } = store.getState().workOrderSchedulingAssignment;
  if (!selectTakesPoolOrder(store.getState(), selectedId, status)) return;
  await takePoolOrder(selectedId, isWanted);
  await store.dispatch.orders.loadOpen();
}

/**
 * Stops the timer once its time is booked: `book` lets the user do so, and answers whether it is done. If the user goes
 * back instead, this answers undefined, otherwise a function that resumes the timer.
 */
export async function captureTime(book: () => Promise<boolean | undefined>) {
  const { holdTime, resumeTime } = store.dispatch.time;
  if (selectHasTimeToBook(store.getState()) && !(await book())) return undefined;
  // Of a timer that has ended elsewhere, more time may be left. The app is already asking for it.
  if (store.getState().time.endedAt) return undefined;
  await holdTime();
  return resumeTime;
}

export function changeStatus(status: MobileStatuses, more?: Change[]): Promise<void> {
  const { selectedId } = store.getState().workOrderSchedulingAssignment;
  return store.dispatch.status.storeStatus({ status, id: selectedId, more });
}

export async function startTime(status: MobileStatuses): Promise<void> {
  const state = store.getState();
  if (selectIsTimeAutomatic(state)) {
    await store.dispatch.time.startTime(status);
    return;
  }
  // Without a timer only the list tells that the order is in work. A leader who has paused as a co-worker before isn't
  // on it, though the order has kept its status.
  const { selectedId } = state.workOrderSchedulingAssignment;
  const at = state.status[selectedId]?.ChangeControl?.TimeStamp;
  if (selectWosaLeader(state)) await orReport(save([await orReport(begunChangeOf(selectedId, status, at))]));
}

export async function endTime(more: Change[]): Promise<void> {
  const { time, workOrderSchedulingAssignment } = store.getState();
  const timer = time.interrupted ? [await orReport(timerChangeOf())] : [];
  // The order is on the list of begun ones if the user led it when the work began.
  const begun = await orReport(
    begunChangeOf(workOrderSchedulingAssignment.selectedId, MobileStatuses.PAUSED),
  );
  await orReport(save([...timer, begun, ...more]));
}
