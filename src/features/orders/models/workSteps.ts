import { Integration, IntegrationError } from '~/core/integration';
import { isOnline } from '~/core/network';
import { store } from '~/core/store';
import type { ESync } from '~/core/sync';
import { selectIsCurrentWorkingTime } from '~/models/orders/time';
import { selectCurrentWosa } from '~/models/orders/workOrderSchedulingAssignment';
import { selectMobileSettings } from '~/models/settings/mobileSettings';
import { IntegrationName, type MobileStatuses } from '~/schema';
import { stagedWork } from '../rules/places';
import type { Obstacle } from '../rules/startOfWork';

/** Finds out whether work on the selected order may begin. */
export async function findObstacle(): Promise<Obstacle | undefined> {
  const state = store.getState();
  if (state.time.activityType && !selectIsCurrentWorkingTime(state)) return 'otherOrder';

  const { IsSplit, GroupId, WorkOrderSchedulingAssignmentId = '' } = selectCurrentWosa(state);
  if (!IsSplit || !GroupId) return undefined;
  if (!(await isOnline())) return 'offline';
  const part = { wosaId: WorkOrderSchedulingAssignmentId, groupId: GroupId };
  return Integration.call(IntegrationName.START_SPLIT_WOSA, part).then(
    () => undefined,
    // Without a status it was no refusal: the cloud couldn't be asked.
    failure => (failure instanceof IntegrationError && failure.status ? 'taken' : 'offline'),
  );
}

export async function captureTime() {
  const { status } = store.getState().time;
  if (status) await store.dispatch.time.stopTime();
  return async () => status && startTime(status);
}

/** Stores one kind after the other. */
export async function writeStaged(): Promise<void> {
  for (const write of stagedWork.get()) await write();
}

export function changeStatus(status: MobileStatuses): Promise<void> {
  const { selectedId } = store.getState().workOrderSchedulingAssignment;
  return store.dispatch.status.changeStatus({ status, id: selectedId });
}

/** Time is captured automatically only where the settings say so. */
export async function startTime(status: MobileStatuses): Promise<void> {
  if (selectMobileSettings(store.getState(), 'AutoTimeConfirmationCreation.IsVisible') === true)
    await store.dispatch.time.startTime(status);
}

/** Sends the work and reads what has come back. Who can't reach the cloud goes on with what the device has. */
export async function syncWork(reload: ESync): Promise<void> {
  const { app, appError } = store.dispatch;
  // The sync has told the user; of a reload that failed only the mark tells.
  await app.syncApp().catch(() => undefined);
  await app.syncAppData(reload).catch(() => appError.setSyncError(true));
}
