import { type BlobEntry, type BlobKey, SyncManager } from '~/platform';
import { Api } from './api';
import { logFailure } from './log';

// Failures are only logged, and count as if there was no file.

/** Reads a file from the device, or downloads it. Answers undefined if neither has it. */
export const getOrDownloadBlob = async (key: BlobKey): Promise<BlobEntry | undefined> =>
  (await getBlob(key)) ?? (await downloadBlob(key));

export const getBlob = (key: BlobKey) => attempt('getting', key, () => Api.getBlob(key, true));

export const downloadBlob = (key: BlobKey) =>
  attempt('downloading', key, () => SyncManager.downloadBlob(key, true));

const attempt = (
  name: string,
  { containername, path }: BlobKey,
  read: () => Promise<BlobEntry | undefined>,
) =>
  read().catch(failure => {
    logFailure(`Error ${name} blob, containername: ${containername}, path: ${path} `, failure);
    return undefined;
  });
