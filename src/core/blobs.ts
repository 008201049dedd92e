import { type BlobEntry, type BlobKey, perSession, SyncManager } from '~/platform';
import { Api } from './api';
import { logFailure } from './log';

// Failures are only logged, and count as if there was no file.

/** Reads a file from the device, or downloads it while the user waits. Answers undefined if neither has it. */
export const getOrDownloadBlob = async (key: BlobKey): Promise<BlobEntry | undefined> =>
  (await getBlob(key)) ?? (await attempt('downloading', key, () => SyncManager.downloadBlob(key, true)));

/** The same for a picture without which the user goes on working. */
export const getPicture = async (key: BlobKey): Promise<BlobEntry | undefined> =>
  (await getBlob(key)) ?? (await attempt('downloading', key, () => downloadBeside(key)));

export const getBlob = (key: BlobKey) => attempt('getting', key, () => Api.getBlob(key, true));

/** The files that are on their way beside the work. */
const beside = perSession(() => new Map<string, Promise<BlobEntry | undefined>>());

/** How many seconds such a file may take to begin. Its answer may be lost, and others wait for it. */
const PATIENCE = 90;

/**
 * Downloads a file for which the user doesn't wait. The time tells that to the host, which lets others go first. Each sync asks for
 * what is missing, also if that is already on its way. So all who ask for a file share its download.
 */
export function downloadBeside(key: BlobKey): Promise<BlobEntry | undefined> {
  const open = beside();
  const id = JSON.stringify(key);
  const download =
    open.get(id) ??
    SyncManager.downloadBlob(key, true, { syncReadTimeoutInSeconds: PATIENCE }).finally(() =>
      open.delete(id),
    );
  open.set(id, download);
  return download;
}

/** After how many failures in a row the cloud is left alone. Each further sync tries one file, and goes on if that arrives. */
const MOST_FAILURES = 3;

/**
 * Makes a function that brings the files that aren't here yet, one after the other: on a slow line, many at once would hold up the
 * orders. Those that have failed come last, so that they hold up no others.
 */
export function oneByOne(isHere: (id: string) => unknown, bring: (id: string) => Promise<unknown>) {
  const queue = perSession(() => ({
    waiting: new Set<string>(),
    failed: new Set<string>(),
    failures: 0,
    isBusy: false,
  }));
  return async (ids: string[]): Promise<void> => {
    const own = queue();
    for (const id of ids) own.waiting.add(id);
    // The file under way was asked for earlier, and may fail although the cloud is well again.
    own.failures = Math.min(own.failures, MOST_FAILURES - (own.isBusy ? 2 : 1));
    if (own.isBusy) return;
    own.isBusy = true;
    const findNext = () => {
      const waiting = [...own.waiting];
      const untried = waiting.filter(id => !own.failed.has(id));
      // After a failure, chance decides. Otherwise each start of the app would fail with the same files, and bring no others.
      const place = own.failures ? Math.floor(Math.random() * untried.length) : 0;
      return untried[place] ?? waiting[0];
    };
    for (let id = findNext(); id && own.failures < MOST_FAILURES; id = findNext()) {
      own.waiting.delete(id);
      if (await isHere(id)) continue;
      try {
        await bring(id);
        own.failures = 0;
        own.failed.delete(id);
      } catch (failure) {
        logFailure(`Error downloading the file of ${id}: `, failure);
        own.failures++;
        own.failed.add(id);
      }
    }
    own.isBusy = false;
  };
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
