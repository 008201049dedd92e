import { createQueue } from '../queue';

/** In bytes. A start needs about as much. */
const SIZE = 1_000_000;
/** The name of the file for this. */
export const ROOM = 'room';

const inTurn = createQueue();

/** Whether a browser may mean a full disk by this failure. */
export const isOfFullDisk = (failure: unknown) =>
  failure instanceof DOMException && ['InvalidStateError', 'QuotaExceededError'].includes(failure.name);

/**
 * Whether the browser has no room for another file. It calls a full disk by many names, which also have other meanings,
 * and estimates of the free space are wrong on purpose. So this tries to write one.
 */
export const isFull = () =>
  inTurn(async () => {
    let folder: FileSystemDirectoryHandle;
    try {
      folder = await navigator.storage.getDirectory();
    } catch (failure) {
      // By any other name there is no storage at all, as in private windows of some browsers.
      return isOfFullDisk(failure);
    }
    try {
      const file = await (await folder.getFileHandle(ROOM, { create: true })).createSyncAccessHandle();
      try {
        const written = file.write(new Uint8Array(SIZE));
        file.flush();
        return written < SIZE;
      } finally {
        // The empty file stays: to create and remove files is what a browser does worst on a full disk.
        file.truncate(0);
        file.close();
      }
    } catch {
      return true;
    }
  });

/** Waits until there is room again, and a moment longer, since the browser needs it after a full disk. */
export async function untilRoom(): Promise<void> {
  do await new Promise(resolve => setTimeout(resolve, 2000));
  while (await isFull());
}
