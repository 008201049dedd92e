import { Pool, type PoolName, schema, storedValue } from '~/schema';
import type { Sql } from '../sql';

/** Fields that are used to join and filter pools. Each gets an index, as does the key of each table. */
const lookedUp = [
  'AssetId',
  'ObjectId',
  'OrderId',
  'ProductId',
  'SmartFormId',
  'SuperiorAssetId',
  'WorkOrderSchedulingAssignmentId',
];

/**
 * Creates the tables of all pools. All records are in one table. A pool's own table holds only the columns by which it
 * is queried, so that searching and sorting don't read whole records. Tables of an older version are created anew and
 * filled from the records.
 *
 * `unsent` is 0 for a record that the cloud has. Otherwise it is the mark of its `seenPool` from when the user began to
 * change the record, or 1 without one. `outdated` has the records that are removed unless the present download brings them
 * again, and `arrived` those that the cloud has accepted but not sent back yet.
 */
export function layTables(sql: Sql) {
  sql.transaction(() => {
    sql.run(`
      CREATE TABLE IF NOT EXISTS record (
        id INTEGER PRIMARY KEY, pool TEXT NOT NULL, key TEXT NOT NULL, content TEXT NOT NULL,
        unsent INTEGER NOT NULL, UNIQUE (pool, key)
      );
      CREATE INDEX IF NOT EXISTS unsent ON record (unsent) WHERE unsent > 0;
      CREATE TABLE IF NOT EXISTS mark (pool TEXT PRIMARY KEY, mark INTEGER NOT NULL);
      CREATE TABLE IF NOT EXISTS outdated (id INTEGER PRIMARY KEY);
      CREATE TABLE IF NOT EXISTS arrived (id INTEGER PRIMARY KEY);
    `);
    const laid = new Map(
      sql.all(
        `SELECT tbl_name, group_concat(sql, ';' ORDER BY rowid) FROM sqlite_master GROUP BY tbl_name`,
      ) as [string, string][],
    );
    for (const pool of Object.values(Pool)) {
      const table = [tableOf(pool), ...indexesOf(pool)].join(';');
      if (laid.get(pool) === table) continue;
      sql.run(`DROP TABLE IF EXISTS "${pool}"; ${table}`);
      if (!laid.has(pool)) continue;
      for (const [id, content] of sql.all('SELECT id, content FROM record WHERE pool = ?', [pool])) {
        fillRow(sql, pool, id as number, JSON.parse(content as string));
      }
    }
  });
}

/** The name of a pool's table for use in SQL. It throws if the schema has no such pool. */
export function tableName(pool: PoolName) {
  if (!Object.hasOwn(schema, pool)) throw new Error(`There is no pool "${pool}".`);
  return `"${pool}"`;
}

function tableOf(pool: PoolName) {
  const columns = schema[pool].columns.map(
    ({ name, type }) => `"${name}" ${type === 'number' ? 'NUMERIC' : 'TEXT'}`,
  );
  return `CREATE TABLE "${pool}" (${['_id INTEGER PRIMARY KEY', ...columns].join(', ')})`;
}

const indexesOf = (pool: PoolName) =>
  schema[pool].columns
    .filter(({ name }) => name === schema[pool].key || lookedUp.includes(name))
    .map(({ name }) => `CREATE INDEX "${pool}.${name}" ON "${pool}" ("${name}")`);

/** Fills a pool's table with the columns of a record. */
export function fillRow(sql: Sql, pool: PoolName, id: number, record: object) {
  const values = schema[pool].columns.map(column => storedValue(column, record));
  sql.run(`REPLACE INTO ${tableName(pool)} VALUES (?${', ?'.repeat(values.length)})`, [id, ...values]);
}
