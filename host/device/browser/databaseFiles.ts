import { ROOM } from './room';

type Handle = FileSystemSyncAccessHandle;

/** The folder of the databases. */
export const FOLDER = 'device';
/** SQLite keeps the files in this folder of it. */
const INNER_FOLDER = '.opaque';

/** SQLite's open files by their names. */
const files = new Map<string, ReturnType<typeof createFile>>();

/**
 * Stands for an open file. When the device needs memory, Safari closes the files of a page that lives on. Then each use fails, as
 * with a defective disk, until the file has a new handle.
 */
function createFile(name: string, handle: Handle) {
  let size = handle.getSize();
  const file = {
    handle,
    isOpen() {
      try {
        size = file.handle.getSize();
        return true;
      } catch {
        return false;
      }
    },
    /** SQLite can't take a failure here. It gets the last size, and its next step fails. */
    getSize() {
      file.isOpen();
      return size;
    },
    read: (...given: Parameters<Handle['read']>) => file.handle.read(...given),
    write: (...given: Parameters<Handle['write']>) => file.handle.write(...given),
    truncate: (size: number) => file.handle.truncate(size),
    flush: () => file.handle.flush(),
    close() {
      files.delete(name);
      file.handle.close();
    },
  };
  files.set(name, file);
  return file;
}

/** Gives the file its new handle. SQLite opens it for the first time, or goes on with it. */
function takeHandle(name: string, handle: Handle) {
  const file = files.get(name);
  return file ? Object.assign(file, { handle }) : createFile(name, handle);
}

let reopening: Promise<void> | undefined;

/** Whether all files were open when they were last asked, and none has been opened since. */
let wereOpen = false;

/**
 * Opens the files again that the browser has closed. Answers undefined if there are none. It mostly asks only one, since the
 * browser closes all of them, and in Firefox it takes longer to ask each than to answer a call. But it can close them again while
 * they are being opened.
 */
export function reopenFiles() {
  const asked = [...files.values()].slice(0, wereOpen ? 1 : undefined);
  wereOpen = asked.every(file => file.isOpen());
  if (wereOpen) return reopening;
  reopening ??= reopenAll().finally(() => {
    reopening = undefined;
  });
  return reopening;
}

async function reopenAll() {
  const folder = await openFolder();
  for (const [name, file] of files)
    if (!file.isOpen()) await (await folder.getFileHandle(name)).createSyncAccessHandle();
}

/** Takes the files from a SQLite that has crashed, so that the next one can open them. */
export async function closeFiles() {
  await reopening?.catch(() => undefined);
  for (const file of files.values()) file.close();
}

/** Safari closes the folders as well, so this begins at the first. */
async function openFolder() {
  let folder = await navigator.storage.getDirectory();
  for (const name of [FOLDER, INNER_FOLDER]) folder = await folder.getDirectoryHandle(name);
  return folder;
}

/**
 * What browsers call the failure to open a file that the last page still has, and how long this can be waited for in
 * milliseconds. Safari's name comes second. It can also mean that the disk is full, which the user should soon hear.
 */
const patience: Record<string, number> = { NoModificationAllowedError: 20_000, InvalidStateError: 5000 };

/**
 * If SQLite can't open one of its files at the start, it deletes all of them, with the user's unsent records. This can
 * happen right after a reload, while the browser is still closing the files of the old page. So wait for that, and never
 * let SQLite delete the folder.
 */
export function protectFiles() {
  const { createSyncAccessHandle: open } = FileSystemFileHandle.prototype;
  FileSystemFileHandle.prototype.createSyncAccessHandle = async function () {
    const start = Date.now();
    for (;;) {
      try {
        const handle = await open.call(this);
        // After each failure the host opens the file ROOM. So all files are asked then, too.
        wereOpen = false;
        return this.name === ROOM ? handle : takeHandle(this.name, handle);
      } catch (failure) {
        const wait = failure instanceof DOMException ? (patience[failure.name] ?? 0) : 0;
        if (Date.now() - start >= wait) throw failure;
        await new Promise(resolve => setTimeout(resolve, 50));
      }
    }
  };
  const { getFileHandle, removeEntry } = FileSystemDirectoryHandle.prototype;
  // SQLite goes on using its folder, which Safari closes with the files.
  FileSystemDirectoryHandle.prototype.getFileHandle = async function (...given) {
    return getFileHandle.apply(this.name === INNER_FOLDER ? await openFolder() : this, given);
  };
  FileSystemDirectoryHandle.prototype.removeEntry = async function (name, options) {
    if (options?.recursive) throw new Error('The files of the device must not be deleted.');
    await removeEntry.call(this, name);
  };
}
