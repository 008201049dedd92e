import { SyncManager, SyncType } from '~/platform';
import { forgetArrivals, listArrivals } from '../api/arrived';
import { settle } from '../api/settled';
import { noteTitles } from '../api/titles';
import type { Version } from '../api/unsent';
import { onceMore } from '../async';
import { logFailure } from '../log';
import { store } from '../store';
import { noteSynced } from './synced';

/**
 * Wrap every download of records in this. Orders on which the user works stay on the device, even if the office gives them
 * to somebody else or deletes them meanwhile. Of the others the titles stay. Several downloads can run at a time.
 */
export async function keepWork<Answer>(download: () => Promise<Answer>): Promise<Answer> {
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
  const arrived = await listArrivals();
  await keepWork(() => SyncManager.startSync(syncType));
  await noteSynced();
  if (syncType !== SyncType.FullSync) return settle(arrived.filter(isUrgent));
  await settle(arrived);
  await forgetArrivals(arrived);
}

/**
 * Whether a version can't wait for the pictures of a full sync. The copy of an order that holds the user's edits hides what
 * colleagues change about the order. An assignment to which the user has added a task hides that it was given to a colleague.
 */
const isUrgent = ({ poolname, key }: Version) =>
  poolname === 'WorkOrderSchedulingAssignment' || (poolname === 'WorkOrder' && key.startsWith('_'));

/** Downloads all records but pictures, also while a sync is busy with those. */
export const downloadRecords = () => download(SyncType.DownloadBusinessObjectsOnly);

/** See the effect `bringPictures`, which has a busy flag. */
export const bringPictures = onceMore(async () => {
  try {
    await keepWork(() => SyncManager.startSync(SyncType.DownloadOnly));
    await store.dispatch.orders.loadOpen();
  } catch (failure) {
    logFailure('Cannot bring pictures: ', failure);
  }
});
