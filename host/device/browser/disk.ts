import { createSecretKey, type Disk, sqliteModule } from '../disk';
import { createSql, type Sql } from '../sql';
import { FOLDER, protectFiles, reopenFiles } from './databaseFiles';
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
  const pool = await sqlite.installOpfsSAHPoolVfs({ directory: FOLDER });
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
    reopen: reopenFiles,
    isFull,
    secretKey: () => key,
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
