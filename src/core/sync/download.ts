import { SyncManager, SyncType } from '~/platform';
import { noteTitles } from '../api/titles';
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
  await keepWork(() => SyncManager.startSync(syncType));
  await noteSynced();
}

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
