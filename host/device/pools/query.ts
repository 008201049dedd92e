import type { SqlValue } from '@sqlite.org/sqlite-wasm';
import type { BOCountQuery, BOQuery, StoredRecord } from '~/platform';
import { columnValue, type PoolName, schema } from '~/schema';
import type { Sql } from '../sql';
import type { Found } from './found';
import { tableName } from './tables';

type Conditions = Pick<BOQuery, 'poolname' | 'joins' | 'selection' | 'selectionArgs'> &
  Partial<Pick<BOQuery, 'key' | 'keys'>>;

/** The SQL after FROM, including the conditions, and the values of its placeholders. */
function source({ poolname, joins, selection, selectionArgs, key, keys }: Conditions) {
  const table = tableName(poolname);
  const wanted = key ? [key, ...(keys ?? [])] : keys;
  const conditions = [
    selection && `(${selection})`,
    wanted &&
      `${table}._id IN (SELECT id FROM record WHERE pool = ? AND key IN (${wanted.map(() => '?').join()}))`,
  ].filter(Boolean);
  const where = conditions.length ? `WHERE ${conditions.join(' AND ')}` : '';
  return bindListsAtOnce([table, ...(joins ?? []), where].join(' '), [
    ...(selectionArgs ?? []),
    ...(wanted ? [poolname, ...wanted] : []),
  ]);
}

/**
 * Replaces the placeholders of an `IN (?, ?, …)` by one that takes a JSON list: binding thousands of values one by one
 * takes longer than the search.
 */
function bindListsAtOnce(text: string, values: SqlValue[]) {
  const bound: SqlValue[] = [];
  let next = 0;
  const changed = text.replace(/'[^']*'|\bIN\s*\(\s*\?(?:\s*,\s*\?)+\s*\)|\?/gi, part => {
    if (part.startsWith("'")) return part;
    if (part === '?') {
      bound.push(values[next++] ?? null);
      return part;
    }
    const count = part.split('?').length - 1;
    bound.push(JSON.stringify(values.slice(next, next + count)));
    next += count;
    return 'IN (SELECT value FROM json_each(?))';
  });
  // Surplus values are bound, too, so that the database reports them.
  return { text: changed, values: [...bound, ...values.slice(next)] };
}

export function count(sql: Sql, query: BOCountQuery): number {
  const { text, values } = source(query);
  return sql.first(`SELECT COUNT(*) FROM ${text}`, values)?.[0] as number;
}

/**
 * Finds records in the requested order. Rows that are equal in that order are sorted by id, so that pages never overlap.
 * Filtering and sorting use only the pools' tables, and only the records of the answer are read.
 */
export function select(sql: Sql, query: BOQuery): Found {
  const pools = [query.poolname, ...joinedPools(query.joins ?? [])];
  const cut = query.columns ? cutter(pools, query.columns) : undefined;
  const { text, values } = source(query);
  const groupBy = query.groupBy || (query.distinct && query.columns?.join(', '));
  const found = [
    `SELECT ${pools.map((pool, index) => `"${pool}"._id AS id${index}`).join(', ')} FROM ${text}`,
    groupBy && `GROUP BY ${groupBy}`,
    query.having && `HAVING ${query.having}`,
    `ORDER BY ${query.orderBy ? `${query.orderBy}, ` : ''}id0`,
    // Without a limit of its own the inner query would lose its order.
    `LIMIT ${query.limit || -1}`,
  ];
  const contents = pools.map(
    (_, index) => `LEFT JOIN record AS record${index} ON record${index}.id = id${index}`,
  );
  const columns = ['record0.key', ...pools.map((_, index) => `record${index}.content`)];
  const rows = sql.all(
    `SELECT ${columns.join(', ')} FROM (${found.filter(Boolean).join(' ')}) ${contents.join(' ')}`,
    values,
    cut,
  ) as Found['rows'];
  return { pools, rows };
}

const joinedPools = (joins: string[]) =>
  joins.flatMap(join => [...join.matchAll(/\bJOIN\s+"?(\w+)/gi)].map(([, pool]) => pool as PoolName));

/** Reduces a pool's records to the requested columns. Their names may include the table. */
function cutter(pools: PoolName[], columns: string[]) {
  const wanted = columns.map(text => {
    const [name, table] = text.replaceAll('"', '').split('.').reverse();
    const pool = pools.findIndex(pool => (!table || pool === table) && columnOf(pool, name));
    const column = columnOf(pools[pool], name);
    if (!column) throw new Error(`no such column: ${text}`);
    return { pool, column };
  });
  return ([key = null, ...contents]: SqlValue[]): SqlValue[] => [
    key,
    ...contents.map((content, pool) => {
      if (typeof content !== 'string') return content;
      const record: StoredRecord = JSON.parse(content);
      const cut = wanted.filter(entry => entry.pool === pool);
      return JSON.stringify(
        Object.fromEntries(cut.map(({ column }) => [column.name, columnValue(column, record)])),
      );
    }),
  ];
}

const columnOf = (pool: PoolName | undefined, name: string | undefined) =>
  pool && schema[pool].columns.find(column => column.name === name);
