import { SyncType } from '~/platform';
import { createQueue } from './queue';

interface Steps {
  bundles: () => Promise<unknown>;
  /** The first time without pictures. */
  records: () => Promise<unknown>;
  /** The pictures, if they weren't among the records. */
  pictures: () => Promise<unknown>;
}

/** The steps of each kind of sync. The host only downloads; the app itself uploads records. */
const stepsOf: Record<SyncType, (keyof Steps)[]> = {
  [SyncType.EmptySync]: [],
  [SyncType.FullSync]: ['bundles', 'records', 'pictures'],
  [SyncType.UploadOnly]: [],
  [SyncType.DownloadOnly]: ['bundles', 'records', 'pictures'],
  [SyncType.DownloadBundlesOnly]: ['bundles'],
  [SyncType.DownloadBusinessObjectsOnly]: ['records'],
  [SyncType.UploadQueueEntriesOnly]: [],
};

/** A sync that is requested while another runs starts after it. All who wait for the same kind share one run. */
export function createSync(steps: Steps) {
  const inTurn = createQueue();
  const waiting = new Map<SyncType, Promise<void>>();

  return (syncType: SyncType): Promise<void> => {
    const run =
      waiting.get(syncType) ??
      inTurn(async () => {
        waiting.delete(syncType);
        for (const step of stepsOf[syncType]) await steps[step]();
      });
    waiting.set(syncType, run);
    return run;
  };
}
