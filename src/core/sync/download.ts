import { SyncManager, SyncType } from '~/platform';
import { forgetAccepted, listAccepted } from '../api/upload/accepted';
import { settle } from '../api/upload/settled';
import { noteTitles } from '../api/upload/titles';
import type { Version } from '../api/upload/unsent';
import { onceMore } from '../async';
import { logFailure } from '../log';
import { store } from '../store';
import { noteSynced } from './synced';

/**
 * Wrap every download of records in this. Orders in work stay on the device, even if the office takes them away meanwhile. Of the
 * others the titles stay. Several downloads can run at a time.
 */
export async function restoreWorkAfter<Answer>(download: () => Promise<Answer>): Promise<Answer> {
  const { noteWork, restoreWork } = store.dispatch.orders;
  await noteWork();
  await noteTitles().catch(cause => logFailure('Cannot note the titles of orders: ', cause));
  try {
    return await download();
  } finally {
    await restoreWork();
  }
}

/** Runs a sync of the host that brings all records. Only its end counts as the last update that the menu shows. */
export async function download(syncType: SyncType): Promise<void> {
  const accepted = await bring(syncType);
  await noteSynced();
  if (syncType === SyncType.FullSync) await forgetAccepted(accepted);
}

/** Answers the versions that the cloud had accepted before. */
async function bring(syncType: SyncType): Promise<Version[]> {
  const accepted = await listAccepted();
  await restoreWorkAfter(() => SyncManager.startSync(syncType));
  await settle(syncType === SyncType.FullSync ? accepted : findUrgent(accepted));
  return accepted;
}

/**
 * The versions that can't wait for the next full sync. The copy of an order that holds the user's edits hides what colleagues
 * change about the order. An assignment to which the user has added a task hides that it was given to a colleague, unless the
 * whole order is new. All others stay the device's, since some clouds show what they have accepted a moment late. Otherwise the
 * next download would remove it.
 */
function findUrgent(accepted: Version[]): Version[] {
  const { byId } = store.getState().workOrderSchedulingAssignment;
  const orders = accepted.flatMap(({ poolname, key }) => (poolname === 'WorkOrder' ? key : []));
  return accepted.filter(({ poolname, key }) =>
    poolname === 'WorkOrder'
      ? key.startsWith('_')
      : poolname === 'WorkOrderSchedulingAssignment' && !orders.includes(byId[key]?.OrderId ?? ''),
  );
}

/** Downloads all records but pictures, also while a sync is busy with those. */
export const downloadRecords = () => download(SyncType.DownloadBusinessObjectsOnly);

/** See the effect `bringPictures`, which has a busy flag. */
export const bringPictures = onceMore(async () => {
  try {
    await bring(SyncType.DownloadOnly);
    await store.dispatch.orders.loadOpen();
  } catch (failure) {
    logFailure('Cannot bring pictures: ', failure);
  }
});
