import { removeDownloads } from '~/device/account';
import { type BlobKey, DataManager } from '~/platform';
import type { PoolName } from '~/schema';
import { isLeaving } from '../account';
import { logFailure } from '../log';
import { store } from '../store';
import { count, generateDeleteSelection, get, getOrThrow, getTableName } from './read';
import { getChangeControlData } from './stamp';
import { uploadRecords } from './upload/upload';
import { patch, remove } from './write';

export { undoSave } from './openSave';
export { type ApiQuery, getStored, type JoinedRow, notOf, whereIn } from './read';
export { type Change, changeOf, editRecord, removalOf, save, variableOf } from './save';
export {
  edited,
  isDeleted,
  isFromCloud,
  isKept,
  isOwn,
  KEPT,
  sourceOf,
  stampAfter,
  timeAfter,
} from './stamp';
export { readAccepted } from './upload/accepted';
export { forgetRefused, readRefusalTest } from './upload/refused';
export { readTitles, type Titles } from './upload/titles';
export { isUploaded, type Upload, untilPieceIsSent, uploadRecords } from './upload/upload';
export { upToDate } from './upToDate';
export { orThrow } from './write';
export { watchWrites } from './writes';

/**
 * Reads and writes the records on the device. These functions never reject: a failed read answers undefined, and a
 * write says whether it worked. `getOrThrow` and `orThrow` throw instead.
 */
export const Api = {
  get,
  getOrThrow,
  count,
  patch,
  delete: remove,
  getChangeControlData,
  getTableName,
  generateDeleteSelection,

  /**
   * Answers whether the cloud has accepted all records. Those that it hasn't are sent again with the next upload. With
   * `syncNewAssignments` this also downloads the orders, and then shows them.
   */
  async uploadBosToCloud(pools?: readonly PoolName[], syncNewAssignments = false): Promise<boolean> {
    const upload = await uploadRecords(pools, syncNewAssignments).catch(() => undefined);
    if (upload?.hasOver) void replaceRefused();
    else if (syncNewAssignments) void showOrders();
    return upload?.worked ?? false;
  },

  /** The name of the pool's SQL table. */
  getDatabaseTable: (pool: PoolName, applicationName?: string) =>
    DataManager.getBusinessObjectTablename(pool, applicationName).catch(failure => {
      throw new Error(String(failure));
    }),

  /** The blob, if the device has it. `SyncManager.downloadBlob` fetches it from the cloud. */
  getBlob: (key: BlobKey, asBase64: boolean) => DataManager.getBlob(key, asBase64),
  deleteBlob: (key: BlobKey) => DataManager.deleteBlob(key),

  /** Removes the downloads of all users. Unsent records stay. */
  clearApplication: removeDownloads,
};

const showOrders = () =>
  store.dispatch.app.syncAppData('ORDER').catch(failure => logFailure('Cannot reload the orders: ', failure));

/** Syncs to replace what the cloud has refused for good by the office's version, and shows that. Nobody waits for this. */
async function replaceRefused(): Promise<void> {
  // The upload has already removed orders that are somebody else's now, and the sync can take long.
  if (!isLeaving()) await showOrders();
  // The sync has told the user about its failure.
  await store.dispatch.app.syncApp().catch(() => undefined);
  await showOrders();
}
