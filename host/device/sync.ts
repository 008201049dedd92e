import { SyncType } from '~/platform';
import { createQueue } from './queue';

interface Steps {
  bundles: () => Promise<unknown>;
  /** All records but pictures. */
  records: () => Promise<unknown>;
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

/** Several syncs can run at a time. A step only waits for the same step of another, so orders never wait for pictures. */
export function createSync({ bundles, records, pictures }: Steps) {
  const steps = { bundles: share(bundles), records: share(records), pictures: share(pictures) };
  return async (syncType: SyncType): Promise<void> => {
    for (const step of stepsOf[syncType]) await steps[step]();
  };
}

/** A step that is requested during its run starts once more after it. All who wait for that share it. */
function share(step: () => Promise<unknown>) {
  const inTurn = createQueue();
  let next: Promise<unknown> | undefined;
  return () => {
    next ??= inTurn(() => {
      next = undefined;
      return step();
    });
    return next;
  };
}
