import { type Disk, sqliteModule } from '../disk';
import { createQueue, share } from '../queue';
import { createSql, type Sql } from '../sql';
import { watchSqlite } from './crash';
import { closeFiles, FOLDER, protectFiles, reopenFiles } from './databaseFiles';
import { secretKey, spareKey } from './key';
import { isFull } from './room';

/**
 * Keeps databases in the browser's private file system, where they survive reloads. Only one page at a time can use it.
 */
export async function openBrowserDisk(): Promise<Disk> {
  const key = secretKey();
  protectFiles();
  const databases = new Map<string, Sql>();
  const nameOf = (file: string) => file.slice(1).replace(/-(wal|journal)$/, '');
  const inTurn = createQueue();
  let sqlite = await startSqlite();

  /** After a crash, starts another SQLite. Whoever uses a database keeps its object, which gets the functions of the new one. */
  async function ensureRunning() {
    if (!sqlite.hasCrashed()) return;
    await closeFiles();
    const next = await startSqlite();
    for (const [name, sql] of databases) Object.assign(sql, await next.open(name));
    sqlite = next;
  }
  const startAgain = share(() => inTurn(ensureRunning));

  return {
    open: name =>
      inTurn(async () => {
        await ensureRunning();
        const sql = databases.get(name) ?? (await sqlite.open(name));
        databases.set(name, sql);
        return sql;
      }),
    names: () => [...new Set(sqlite.pool.getFileNames().map(nameOf))],
    keepOnly(names) {
      for (const [name, sql] of databases) {
        if (names.includes(name)) continue;
        sql.close();
        databases.delete(name);
      }
      for (const file of sqlite.pool.getFileNames())
        if (!names.includes(nameOf(file))) sqlite.pool.unlink(file);
    },
    reopen: () => (sqlite.hasCrashed() ? startAgain() : reopenFiles()),
    isFull,
    secretKey: () => key,
    spareKey,
  };
}

/** A SQLite that uses the browser's files. */
async function startSqlite() {
  // Turns off SQLite's warning about another file system, which needs special headers.
  Object.assign(globalThis, { sqlite3ApiConfig: { warn: () => undefined } });
  const sqlite = await sqliteModule();
  const { watch, hasCrashed } = watchSqlite(sqlite);
  const pool = await sqlite.installOpfsSAHPoolVfs({ directory: FOLDER });
  return {
    pool,
    hasCrashed,
    async open(name: string): Promise<Sql> {
      // A database and its journal need one file each.
      await pool.reserveMinimumCapacity(pool.getFileCount() + 2);
      const sql = watch(() => createSql(new pool.OpfsSAHPoolDb(`/${name}`), sqlite, watch));
      try {
        // Larger pages store pictures faster, but each edit writes more. This must come before the journal's mode.
        sql.run('PRAGMA page_size = 8192');
        sql.run('PRAGMA locking_mode = exclusive; PRAGMA journal_mode = wal; PRAGMA synchronous = full');
        sql.run('PRAGMA cache_size = -65536; PRAGMA temp_store = memory');
      } catch (failure) {
        sql.close();
        throw failure;
      }
      return sql;
    },
  };
}
