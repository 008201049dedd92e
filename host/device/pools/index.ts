import type { BOCountQuery, BOQuery, StoredRecord } from '~/platform';
import { EDataSource, Pool, type PoolName, schema } from '~/schema';
import { type ChangeMarks, type ChangePage, seenPool } from '../../protocol';
import { salvage } from '../damage';
import { Failure } from '../failure';
import type { Sql } from '../sql';
import { count, select } from './query';
import { fillRow, layTables, tableName } from './tables';

export type Pools = ReturnType<typeof createPools>;

/** A record as the app uploads it: `data` is the record as JSON text. */
export interface Upload {
  poolname: PoolName;
  key: string;
  data: string;
}

/** One user's records. Downloads never replace or remove a record that the cloud hasn't accepted yet. */
export function createPools(sql: Sql) {
  layTables(sql);

  const find = (pool: PoolName, key: string) =>
    sql.first('SELECT id, unsent FROM record WHERE pool = ? AND key = ?', [pool, key]) as
      | [id: number, unsent: number]
      | undefined;

  const markOf = (pool: PoolName) =>
    (sql.first('SELECT mark FROM mark WHERE pool = ?', [pool])?.[0] ?? 1) as number;

  /** Updates the record with this id, or inserts a new one without an id. */
  function put(pool: PoolName, key: string, record: StoredRecord, unsent: number, id?: number) {
    const values = [JSON.stringify(record), unsent];
    if (id) sql.run('UPDATE record SET content = ?, unsent = ? WHERE id = ?', [...values, id]);
    const insert = 'INSERT INTO record (content, unsent, pool, key) VALUES (?, ?, ?, ?)';
    fillRow(sql, pool, id ?? sql.insert(insert, [...values, pool, key]), record);
  }

  function remove(pool: PoolName, id: number) {
    sql.run('DELETE FROM record WHERE id = ?', [id]);
    sql.run(`DELETE FROM ${tableName(pool)} WHERE _id = ?`, [id]);
    sql.run('DELETE FROM outdated WHERE id = ?', [id]);
  }

  /** Removes all records but unsent ones. The next download fetches these pools from their beginning. */
  function reset(pools: PoolName[]) {
    for (const pool of pools) {
      sql.run(
        `DELETE FROM ${tableName(pool)} WHERE _id IN (SELECT id FROM record WHERE pool = ? AND unsent = 0)`,
        [pool],
      );
      sql.run('DELETE FROM record WHERE pool = ? AND unsent = 0', [pool]);
      sql.run('DELETE FROM mark WHERE pool = ?', [pool]);
    }
    sql.run('DELETE FROM outdated WHERE id NOT IN (SELECT id FROM record)', []);
  }

  function read(pool: PoolName, key: string): StoredRecord | undefined {
    const row = sql.first('SELECT content FROM record WHERE pool = ? AND key = ?', [pool, key]);
    return row && JSON.parse(row[0] as string);
  }

  return {
    read,
    select: (query: BOQuery) => select(sql, query),
    count: (query: BOCountQuery) => count(sql, query),

    /** Stores a record that the app has written. Stock is never uploaded, so the cloud's version may replace it. */
    write(pool: PoolName, key: string, record: StoredRecord) {
      const { Source } = (record.ChangeControl ?? {}) as { Source?: string };
      const isUnsent = Source === EDataSource.MOBILE && pool !== Pool.ProductStock;
      sql.transaction(() => {
        const [id, unsent] = find(pool, key) ?? [];
        put(pool, key, record, isUnsent ? unsent || markOf(seenPool(pool)) : 0, id);
      });
    },
    delete(pool: PoolName, key: string) {
      const held = find(pool, key);
      if (held) sql.transaction(() => remove(pool, held[0]));
    },

    /**
     * Takes over the unsent records that can still be read in a damaged database. If its index has let one be stored twice,
     * the newest version counts, as a change of what the user saw before the first.
     */
    rescue(damaged: Sql) {
      for (const row of salvage(damaged, 'record', 'pool, key, content, unsent', 'unsent > 0')) {
        const [pool, key, content, unsent] = row as [PoolName, string, string, number];
        const record = Object.hasOwn(schema, pool) && readRecord(content);
        if (!record) continue;
        const [id, mark = unsent] = find(pool, key) ?? [];
        sql.transaction(() => put(pool, key, record, Math.min(mark, unsent), id));
      }
    },

    /** Whether there are records that the cloud hasn't accepted yet. */
    hasUnsent: () => sql.first('SELECT 1 FROM record WHERE unsent > 0 LIMIT 1') !== undefined,

    /** Uploads with the mark that tells the cloud which version of the record the user has changed. */
    dated: (uploads: Upload[]) =>
      uploads.map(upload => ({ ...upload, since: find(upload.poolname, upload.key)?.[1] })),

    /** Marks records as sent that the cloud has accepted. A record that was changed since the upload remains unsent. */
    accept(uploads: Upload[]) {
      sql.transaction(() => {
        for (const { poolname, key, data } of uploads) {
          const sent = 'pool = ? AND key = ? AND content = ?';
          sql.run(`UPDATE record SET unsent = 0 WHERE ${sent}`, [poolname, key, data]);
          sql.run(`REPLACE INTO arrived SELECT id FROM record WHERE ${sent}`, [poolname, key, data]);
        }
      });
    },

    /**
     * Whether the cloud has accepted this version since the last complete download, and needn't get it again. The app repeats a
     * change to an asset if an earlier one has arrived after it.
     */
    isAccepted: ({ poolname, key, data }: Upload) =>
      poolname !== Pool.AssetUpdate &&
      sql.first(
        `SELECT 1 FROM record JOIN arrived USING (id)
         WHERE pool = ? AND key = ? AND content = ? AND unsent = 0`,
        [poolname, key, data],
      ) !== undefined,

    /** The time stamps of pictures that the cloud has accepted, by key, until it sends their records back. */
    sentPictures(): Record<string, number> {
      const pictures = `record JOIN ${tableName(Pool.Attachment)} ON _id = id`;
      const sent = sql.all(`SELECT key, TimeStamp FROM ${pictures} WHERE unsent = 0 AND Source = ?`, [
        EDataSource.MOBILE,
      ]);
      return Object.fromEntries(sent);
    },

    /** Up to which change each pool has been downloaded. */
    marks: () => Object.fromEntries(sql.all('SELECT pool, mark FROM mark')) as ChangeMarks,

    /**
     * Stores a page of the cloud's changes. After the cloud has started anew, it sends whole pools again. Until all of
     * their pages are here, the old records stay: without the user's own record nobody could open the app. The page is
     * either one of pictures or one of all other records.
     */
    follow({ changes, next, restarted, more }: ChangePage, pictures = false) {
      // While pictures arrive page by page, all other records can be downloaded completely.
      const inPage = `pool ${pictures ? '=' : '<>'} '${Pool.Attachment}'`;
      sql.transaction(() => {
        for (const pool of restarted)
          sql.run('REPLACE INTO outdated SELECT id FROM record WHERE pool = ? AND unsent = 0', [pool]);
        const hasOutdated = Boolean(sql.first('SELECT 1 FROM outdated LIMIT 1'));
        for (const { pool, key, record, isSent } of changes) {
          checkId(pool, key);
          checkId(pool, record?.[schema[pool].key]);
          const [id, unsent] = find(pool, key) ?? [];
          if (hasOutdated && id) sql.run('DELETE FROM outdated WHERE id = ?', [id]);
          if (unsent) continue;
          if (record) put(pool, key, isSent ? { ...record, Data: read(pool, key)?.Data } : record, 0, id);
          else if (id) remove(pool, id);
        }
        for (const [pool, mark] of Object.entries(next)) {
          sql.run('REPLACE INTO mark VALUES (?, ?)', [pool, mark]);
        }
        if (more) return;
        // What was accepted has come back by now, or the app no longer sends it.
        sql.run(`DELETE FROM arrived WHERE id IN (SELECT id FROM record WHERE ${inPage})`, []);
        if (!hasOutdated) return;
        const left = `SELECT pool, id FROM record WHERE ${inPage} AND unsent = 0 AND id IN (SELECT id FROM outdated)`;
        for (const [pool, id] of sql.all(left)) remove(pool as PoolName, id as number);
        sql.run(`DELETE FROM outdated WHERE id IN (SELECT id FROM record WHERE ${inPage})`, []);
      });
    },
    reset: (pools: PoolName[]) => sql.transaction(() => reset(pools)),

    /** Removes everything, including unsent work. Only for users who ask for exactly that. */
    clear() {
      sql.transaction(() => {
        for (const pool of Object.values(Pool)) sql.run(`DELETE FROM ${tableName(pool)}`);
        sql.run('DELETE FROM record; DELETE FROM mark; DELETE FROM outdated; DELETE FROM arrived');
      });
    },
  };
}

/**
 * JavaScript rounds larger numbers, so two records could become one. All other ids in a record are those of further records, and
 * are checked with these.
 */
function checkId(pool: PoolName, id: unknown) {
  if (typeof id !== 'number' || Math.abs(id) <= Number.MAX_SAFE_INTEGER) return;
  throw new Failure(
    0,
    `The cloud must send the ids of ${pool} as text, since they are too large for numbers.`,
  );
}

/** A record of a damaged database; undefined if its text is no record any more. */
function readRecord(content: string): StoredRecord | undefined {
  try {
    return JSON.parse(content);
  } catch {
    return undefined;
  }
}
