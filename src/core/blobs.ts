import { type BlobEntry, type BlobKey, SyncManager } from '~/platform';
import { Api } from './api';
import { logFailure } from './log';

/** Reads a file from the device, or downloads it. Answers undefined if neither has it. Failures are only logged. */
export async function getOrDownloadBlob(key: BlobKey): Promise<BlobEntry | undefined> {
  return (
    (await attempt('getting', key, () => Api.getBlob(key, true))) ??
    (await attempt('downloading', key, () => SyncManager.downloadBlob(key, true)))
  );
}

const attempt = (
  name: string,
  { containername, path }: BlobKey,
  read: () => Promise<BlobEntry | undefined>,
) =>
  read().catch(failure => {
    logFailure(`Error ${name} blob, containername: ${containername}, path: ${path} `, failure);
    return undefined;
  });
