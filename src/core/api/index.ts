import { removeDownloads } from '~/device/account';
import { type BlobKey, DataManager } from '~/platform';
import type { PoolName } from '~/schema';
import { count, generateDeleteSelection, get, getOrThrow, getTableName } from './read';
import { uploadRecords } from './upload';
import { getChangeControlData, patch, remove } from './write';

export { type ApiQuery, type JoinedRow, type RecordIn, whereIn } from './read';
export { readRefusalTest } from './refused';
export { RelevantPoolNamesArray } from './softDelete';
export { isUploaded, type Upload, uploadRecords } from './upload';
export { upToDate, watchWrites } from './upToDate';
export { orThrow, stampAfter } from './write';

/**
 * The way to the records on the device. Reads and writes never reject: a read that failed answers nothing, and a write
 * says whether it worked. Where that isn't enough, `getOrThrow` and `orThrow` throw.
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

  /** Answers whether all that was to be sent is in the cloud. What wasn't goes up with the next upload. */
  uploadBosToCloud: (pools?: readonly PoolName[], syncNewAssignments?: boolean): Promise<boolean> =>
    uploadRecords(pools, syncNewAssignments).then(
      ({ worked }) => worked,
      () => false,
    ),

  /** The name of the pool's SQL table. */
  getDatabaseTable: (pool: PoolName, applicationName?: string) =>
    DataManager.getBusinessObjectTablename(pool, applicationName).catch(failure => {
      throw new Error(String(failure));
    }),

  /** The blob if the device has it; `SyncManager.downloadBlob` fetches one that it lacks. */
  getBlob: (key: BlobKey, asBase64: boolean) => DataManager.getBlob(key, asBase64),
  deleteBlob: (key: BlobKey) => DataManager.deleteBlob(key),

  /** Removes what the device has downloaded, of all users; what it hasn't sent yet stays. */
  clearApplication: removeDownloads,
};
