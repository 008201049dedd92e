import { createSecretKey, type Disk, sqliteModule } from '../disk';
import { createSql, type Sql } from '../sql';
import { isFull } from './room';

/**
 * Keeps databases in the browser's private file system, where they survive reloads. Only one page at a time can use it.
 */
export async function openBrowserDisk(): Promise<Disk> {
  const key = secretKey();
  // Turns off SQLite's warning about another file system, which needs special headers.
  Object.assign(globalThis, { sqlite3ApiConfig: { warn: () => undefined } });
  const sqlite = await sqliteModule();
  protectFiles();
  const pool = await sqlite.installOpfsSAHPoolVfs({ directory: '/device' });
  const databases = new Map<string, Sql>();
  const nameOf = (file: string) => file.slice(1).replace(/-(wal|journal)$/, '');
  return {
    async open(name) {
      const open = databases.get(name);
      if (open) return open;
      // A database and its journal need one file each.
      await pool.reserveMinimumCapacity(pool.getFileCount() + 2);
      const sql = createSql(new pool.OpfsSAHPoolDb(`/${name}`), sqlite);
      try {
        // Larger pages store pictures faster, but each edit writes more. This must come before the journal's mode.
        sql.run('PRAGMA page_size = 8192');
        sql.run('PRAGMA locking_mode = exclusive; PRAGMA journal_mode = wal; PRAGMA synchronous = full');
        sql.run('PRAGMA cache_size = -65536; PRAGMA temp_store = memory');
      } catch (failure) {
        sql.close();
        throw failure;
      }
      databases.set(name, sql);
      return sql;
    },
    names: () => [...new Set(pool.getFileNames().map(nameOf))],
    keepOnly(names) {
      for (const [name, sql] of databases) {
        if (names.includes(name)) continue;
        sql.close();
        databases.delete(name);
      }
      for (const file of pool.getFileNames()) if (!names.includes(nameOf(file))) pool.unlink(file);
    },
    isFull,
    secretKey: () => key,
  };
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
function protectFiles() {
  const { createSyncAccessHandle: open } = FileSystemFileHandle.prototype;
  FileSystemFileHandle.prototype.createSyncAccessHandle = async function () {
    const start = Date.now();
    for (;;) {
      try {
        return await open.call(this);
      } catch (failure) {
        const wait = failure instanceof DOMException ? (patience[failure.name] ?? 0) : 0;
        if (Date.now() - start >= wait) throw failure;
        await new Promise(resolve => setTimeout(resolve, 50));
      }
    }
  };
  const { removeEntry } = FileSystemDirectoryHandle.prototype;
  FileSystemDirectoryHandle.prototype.removeEntry = async function (name, options) {
    if (options?.recursive) throw new Error('The files of the device must not be deleted.');
    await removeEntry.call(this, name);
  };
}

/** The key is kept in IndexedDB, which can store a key without revealing it. */
async function secretKey(): Promise<CryptoKey> {
  const opening = indexedDB.open('device');
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys');
  const database = await done(opening);
  const keys = () => database.transaction('keys', 'readwrite').objectStore('keys');
  const kept = await done<CryptoKey | undefined>(keys().get('secret'));
  if (kept) return kept;
  const key = await createSecretKey();
  await done(keys().put(key, 'secret'));
  return key;
}

const done = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
