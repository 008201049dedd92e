import type { BOCountQuery, BOQuery, StoredRecord } from '~/platform';
import { columnValue, type PoolName, schema } from '~/schema';
import type { Sql } from '../sql';

type Conditions = Pick<BOQuery, 'poolname' | 'joins' | 'selection' | 'selectionArgs'> &
  Partial<Pick<BOQuery, 'key' | 'keys'>>;

/** What follows FROM, up to the conditions, with the values of its placeholders. */
function source({ poolname, joins, selection, selectionArgs, key, keys }: Conditions) {
  const wanted = [...(key ? [key] : []), ...(keys ?? [])];
  const conditions = [
    selection && `(${selection})`,
    (key || keys) &&
      `"${poolname}"._id IN (SELECT id FROM record WHERE pool = '${poolname}' AND key IN (${wanted.map(() => '?')}))`,
  ].filter(Boolean);
  return {
    text: [`"${poolname}"`, ...(joins ?? []), conditions.length && `WHERE ${conditions.join(' AND ')}`]
      .filter(Boolean)
      .join(' '),
    values: [...(selectionArgs ?? []), ...wanted].map(asStored),
  };
}

/** Flags stand in the tables as "true" and "false". */
const asStored = (value: unknown) =>
  typeof value === 'boolean' ? String(value) : ((value ?? null) as string | number | null);

export function count(sql: Sql, query: BOCountQuery): number {
  const { text, values } = source(query);
  return sql.first(`SELECT COUNT(*) FROM ${text}`, values)?.[0] as number;
}

/**
 * Answers records by key in the order asked for; with joins each is `{ PoolName: record, … }`, with an empty record
 * where a left join found none. First only the ids are selected, so that no record is read that isn't answered.
 */
export function select(sql: Sql, query: BOQuery): Map<string, StoredRecord> {
  const pools = [query.poolname, ...joinedPools(query.joins ?? [])];
  const pick = picker(pools, query.columns);
  const { text, values } = source(query);
  const groupBy = query.groupBy || (query.distinct && query.columns?.join(', '));
  const rows = sql.all(
    [
      `SELECT ${pools.map(pool => `"${pool}"._id`).join(', ')} FROM ${text}`,
      groupBy && `GROUP BY ${groupBy}`,
      query.having && `HAVING ${query.having}`,
      query.orderBy && `ORDER BY ${query.orderBy}`,
      query.limit && `LIMIT ${query.limit}`,
    ]
      .filter(Boolean)
      .join(' '),
    values,
  );

  const answer = new Map<string, StoredRecord>();
  for (const ids of rows) {
    const found = ids.map(id => (id === null ? undefined : sql.first(readById, [id])));
    const records = found.map((row, index) =>
      row ? pick(pools[index] as PoolName, JSON.parse(row[1] as string)) : {},
    );
    const key = found[0]?.[0] as string;
    answer.set(
      key,
      pools.length > 1
        ? Object.fromEntries(pools.map((pool, index) => [pool, records[index]]))
        : (records[0] as StoredRecord),
    );
  }
  return answer;
}

const readById = 'SELECT key, content FROM record WHERE id = ?';

const joinedPools = (joins: string[]) =>
  joins.flatMap(join => [...join.matchAll(/\bJOIN\s+"?(\w+)/gi)].map(([, pool]) => pool as PoolName));

/** Cuts a record down to the columns asked for, which may be named with their table. */
function picker(pools: PoolName[], columns: string[] | null) {
  if (!columns) return (_pool: PoolName, record: StoredRecord) => record;
  const wanted = columns.map(text => {
    const [name, table] = text.replaceAll('"', '').split('.').reverse();
    const pool = pools.find(pool => (table ? pool === table : columnOf(pool, name)));
    const column = pool && columnOf(pool, name);
    if (!column) throw new Error(`no such column: ${text}`);
    return { pool, column };
  });
  return (pool: PoolName, record: StoredRecord) =>
    Object.fromEntries(
      wanted
        .filter(entry => entry.pool === pool)
        .map(({ column }) => [column.name, columnValue(column, record)]),
    );
}

const columnOf = (pool: PoolName, name: string | undefined) =>
  schema[pool].columns.find(column => column.name === name);
