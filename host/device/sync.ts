import { SyncType } from '~/platform';
import { createQueue } from './queue';

/** Each step gets what `begin` has answered at the start of its sync. */
interface Steps<Start> {
  bundles: (start: Start) => Promise<unknown>;
  /** All records but pictures. */
  records: (start: Start) => Promise<unknown>;
  pictures: (start: Start) => Promise<unknown>;
}

/** The steps of each kind of sync. The host only downloads; the app itself uploads records. */
const stepsOf: Record<SyncType, (keyof Steps<unknown>)[]> = {
  [SyncType.EmptySync]: [],
  [SyncType.FullSync]: ['bundles', 'records', 'pictures'],
  [SyncType.UploadOnly]: [],
  [SyncType.DownloadOnly]: ['bundles', 'records', 'pictures'],
  [SyncType.DownloadBundlesOnly]: ['bundles'],
  [SyncType.DownloadBusinessObjectsOnly]: ['records'],
  [SyncType.UploadQueueEntriesOnly]: [],
};

/**
 * Several syncs can run at a time. A step only waits for the same step of another, so orders never wait for pictures. Bundles
 * wait for nothing: the sync of the start-up bundle may still be under way when the app begins its own.
 */
export function createSync<Start>({ bundles, records, pictures }: Steps<Start>, begin: () => Start) {
  const steps = { bundles, records: share(records), pictures: share(pictures) };
  return async (syncType: SyncType): Promise<void> => {
    const start = begin();
    for (const step of stepsOf[syncType]) await steps[step](start);
  };
}

/**
 * A step that is requested during its run starts once more after it. All who wait for that share it, and it gets the start
 * of the first of them.
 */
function share<Start>(step: (start: Start) => Promise<unknown>) {
  const inTurn = createQueue();
  let next: Promise<unknown> | undefined;
  return (start: Start) => {
    next ??= inTurn(() => {
      next = undefined;
      return step(start);
    });
    return next;
  };
}
