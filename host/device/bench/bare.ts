/*
 * Does the benchmark's jobs with plain SQL on one SQLite file in the browser's private file
 * system, as the measure for the host. All jobs share the variable database, which the job open
 * replaces by an empty one with tables and indexes, so it has to run before the others. Writes go
 * through put, and reads parse the stored JSON again, so that they end with records, too.
 */
import sqlite, { type BindableValue, type PreparedStatement } from '@sqlite.org/sqlite-wasm';
import { edits, serve } from './work';

/** What the records are looked up by. */
const fields = ['OrderId', 'AssetId', 'Title'];
const pools = ['WorkOrder', 'WorkOrderSchedulingAssignment', 'WorkOrderTask', 'Status', 'Address', 'Asset'];

/** Puts a record into its table, as anybody would who starts with SQLite. */
function put(statement: PreparedStatement, key: string, record: Record<string, unknown>) {
  // A field that the record lacks becomes NULL. The first of the edits has no AssetId, so its
  // values are order-0, null and Edited 0.
  const values = fields.map(field => record[field] ?? null);
  statement.bind([key, JSON.stringify(record), ...values] as BindableValue[]).stepReset();
}

const parsed = (rows: unknown[][]) => rows.map(row => row.map(text => JSON.parse(text as string)));

serve(async nextPage => {
  const module = await sqlite();
  const disk = await module.installOpfsSAHPoolVfs({ directory: '/bare' });
  let database = open();

  function open() {
    const opened = new disk.OpfsSAHPoolDb('/records');
    // Exclusive locking has to come first: only with it can SQLite keep a write-ahead log without
    // shared memory.
    opened.exec('PRAGMA locking_mode = exclusive; PRAGMA journal_mode = wal; PRAGMA synchronous = full');
    return opened;
  }
  const insertInto = (pool: string) => database.prepare(`REPLACE INTO "${pool}" VALUES (?, ?, ?, ?, ?)`);

  return {
    async open() {
      database.close();
      disk.unlink('/records');
      database = open();
      for (const pool of pools) {
        database.exec(`CREATE TABLE "${pool}" (key TEXT PRIMARY KEY, content TEXT, ${fields.join()})`);
        for (const field of fields) database.exec(`CREATE INDEX "${pool}.${field}" ON "${pool}" (${field})`);
      }
    },
    async store() {
      const statements = new Map(pools.map(pool => [pool, insertInto(pool)]));
      for (let more = true; more; ) {
        const page = nextPage();
        // Each page is one transaction: 20,500 records in pages of 1,000 take 21 commits.
        database.exec('BEGIN');
        for (const { pool, key, record } of page.changes) {
          put(statements.get(pool) as PreparedStatement, key, record ?? {});
        }
        database.exec('COMMIT');
        more = page.more;
      }
      for (const statement of statements.values()) statement.finalize();
    },
    search: async text =>
      parsed(
        database.selectArrays('SELECT content FROM Asset WHERE Title LIKE ? ORDER BY Title LIMIT 100', [
          `%${text}%`,
        ]),
      ),
    async edit() {
      const statement = insertInto('WorkOrder');
      // Without a transaction around them, these are 500 commits.
      for (const order of edits) put(statement, order.OrderId, order);
      statement.finalize();
    },
    read: async () =>
      parsed(
        database.selectArrays(`
        SELECT part.content, "WorkOrder".content, "Status".content FROM WorkOrderSchedulingAssignment AS part
        JOIN "WorkOrder" ON "WorkOrder".OrderId = part.OrderId
        JOIN "Status" ON "Status".OrderId = part.OrderId LIMIT 2000`),
      ),
  };
});
