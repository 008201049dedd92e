import { Integration, IntegrationError } from '~/core/integration';
import { isOnline } from '~/core/network';
import { store } from '~/core/store';
import { selectTakesPoolOrder, takePoolOrder } from '~/models/orders/poolOrder';
import { selectIsCurrentWorkingTime, selectIsTimeAutomatic } from '~/models/orders/time';
import { selectCurrentWosa } from '~/models/orders/workOrderSchedulingAssignment';
import { type ERoute, IntegrationName, type MobileStatuses } from '~/schema';
import { stagedWork, timeCapture } from '../rules/places';
import type { Obstacle } from '../rules/startOfWork';

/** Finds out whether the work on the selected order can start. */
export async function findObstacle(): Promise<Obstacle | undefined> {
  // After a restart the stored timer may not be loaded yet.
  await store.dispatch.time.syncTime();
  const state = store.getState();
  if (state.time.activityType && !selectIsCurrentWorkingTime(state)) return 'otherOrder';

  const { IsSplit, GroupId, WorkOrderSchedulingAssignmentId = '' } = selectCurrentWosa(state);
  if (!IsSplit || !GroupId) return undefined;
  if (!(await isOnline())) return 'offline';
  const part = { wosaId: WorkOrderSchedulingAssignmentId, groupId: GroupId };
  return Integration.call(IntegrationName.START_SPLIT_WOSA, part).then(
    () => undefined,
    // Without a status the cloud has not refused the start: it could not be reached.
    failure => (failure instanceof IntegrationError && failure.status ? 'taken' : 'offline'),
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
 * Stops the timer. If there is a form to book its time, `book` opens it. It answers up to which moment the time is
 * booked, or undefined if the user goes back. Answers a function that resumes the timer.
 */
export async function captureTime(
  book: (form: typeof ERoute.TIME_CAPTURE_MODAL) => Promise<number | undefined>,
) {
  const { holdTime, resumeTime } = store.dispatch.time;
  const [form] = timeCapture.get();
  if (form && store.getState().time.timestamp) {
    const bookedUntil = await book(form);
    if (!bookedUntil) return undefined;
    await holdTime(bookedUntil);
  } else await holdTime();
  return resumeTime;
}

/** Stores the input that forms have kept. Answers false if the user wants to complete it first. */
export async function writeStaged(): Promise<boolean> {
  for (const { write } of stagedWork.get()) if ((await write()) === false) return false;
  return true;
}

export function changeStatus(status: MobileStatuses): Promise<void> {
  const { selectedId } = store.getState().workOrderSchedulingAssignment;
  return store.dispatch.status.storeStatus({ status, id: selectedId });
}

export async function startTime(status: MobileStatuses): Promise<void> {
  if (selectIsTimeAutomatic(store.getState())) await store.dispatch.time.startTime(status);
}

export async function endTime(): Promise<void> {
  if (store.getState().time.held) await store.dispatch.time.stopTime();
}
