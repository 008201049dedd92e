import {
  BOCountQueryBuilder,
  BOQueryBuilder,
  BOQueryUtils,
  DataManager,
  type SelectionArgument,
  type StoredRecord,
} from '~/platform';
import { isSoftDeleted, type KindName, type PoolName, type RecordOf, toDescribedForm } from '~/schema';
import { logFailure } from '../log';
import { dropSecrets } from '../secrets';
import { store } from '../store';
import { withoutLeft } from './openSave';
import { upToDate } from './upToDate';

/** A query over one pool, made of pieces of SQL. Values are bound to the "?" of `selection`, never written into it. */
export interface ApiQuery {
  key?: string;
  distinct?: boolean;
  columns?: string[];
  /** Complete join clauses, with table names from `getTableName`. */
  joins?: string[];
  selection?: string;
  selectionArgs?: SelectionArgument[];
  groupBy?: string;
  having?: string;
  orderBy?: string;
  /** A count, or an offset and a count: "200,50" */
  limit?: string;
  /** All pools of a joined query, including the queried one. Rows with a record that is marked deleted are left out. */
  relevantPoolJoins?: readonly PoolName[];
  /** Include records marked deleted. */
  deleted?: boolean;
}

export type RecordIn<Pool extends PoolName> = Pool extends KindName ? RecordOf<Pool> : StoredRecord;

/** A row of a joined query: the record of each pool under the pool's name. It is empty if a left join found none. */
export type JoinedRow<Pool extends PoolName> = { [Name in Pool]: RecordIn<Name> };

interface Read<Failed> {
  /** The record under the key, even when it is marked deleted. */
  <Pool extends PoolName>(pool: Pool, key: string): Promise<RecordIn<Pool> | undefined>;
  /** Records by their key, in the requested order. */
  <Pool extends PoolName>(
    pool: Pool,
    query?: ApiQuery & { joins?: undefined },
  ): Promise<Map<string, RecordIn<Pool>> | Failed>;
  <Pool extends PoolName, Joined extends PoolName>(
    pool: Pool,
    query: ApiQuery & { relevantPoolJoins: readonly Joined[] },
  ): Promise<Map<string, JoinedRow<Pool | Joined>> | Failed>;
  (pool: PoolName, query: ApiQuery): Promise<Map<string, StoredRecord> | Failed>;
}

/**
 * Reads records exactly as they are stored, whatever the back end has sent. For those who send or copy them, so that
 * nothing gets lost. Throws if the read fails.
 */
export const getStored = (async (pool: PoolName, query: string | ApiQuery = {}) => {
  const joined = typeof query === 'string' ? [] : (query.relevantPoolJoins ?? []);
  const answer = await upToDate([pool, ...joined], async () => {
    if (typeof query !== 'string')
      return withoutLeft(pool, await DataManager.queryBusinessObjects(buildQuery(pool, query)));
    const record = await DataManager.queryBusinessObject(pool, null, query);
    return record && withoutLeft(pool, new Map([[query, record]])).get(query);
  });
  return dropSecrets(pool, answer);
}) as Read<never>;

/**
 * Throws if the read fails. For callers that write something based on the answer: they must not take a failed read for
 * an empty pool.
 */
export const getOrThrow = (async (pool: PoolName, query: string | ApiQuery = {}) => {
  if (typeof query === 'string') {
    const record = await getStored(pool, query);
    return record && toDescribedForm(pool, record);
  }
  const found: Map<string, StoredRecord> = await getStored(pool, query);
  for (const [key, record] of found) {
    const described = query.joins?.length ? toDescribedRow(record) : toDescribedForm(pool, record);
    if (described !== record) found.set(key, described);
  }
  return found;
}) as Read<never>;

/** A row of a joined query holds a record of each pool. Where a left join found none, hosts answer null or an empty record. */
function toDescribedRow(row: StoredRecord): StoredRecord {
  let described = row;
  for (const pool in row) {
    const record = toDescribedForm(pool as PoolName, (row[pool] ?? {}) as object);
    if (record !== row[pool]) described = { ...described, [pool]: record };
  }
  return described;
}

/** Never rejects; a failed read answers undefined. */
export const get = (async (pool: PoolName, query: ApiQuery = {}) => {
  try {
    return await getOrThrow(pool, query);
  } catch (failure) {
    logFailure('ERROR IN FILTER MASTER DATA: ', failure);
    return undefined;
  }
}) as Read<undefined>;

function buildQuery(pool: PoolName, { relevantPoolJoins, deleted, selection, ...given }: ApiQuery) {
  const isFiltered = isSoftDeleted(pool) && !deleted;
  const conditions = [selection, isFiltered && notDeleted(relevantPoolJoins)].filter(Boolean);
  return {
    ...new BOQueryBuilder(pool).build(),
    ...withoutEmpty(given),
    selection: conditions.map(condition => `(${condition})`).join(' AND ') || null,
  };
}

const withoutEmpty = <Fields extends object>(fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value)) as Fields;

const notDeleted = (pools: readonly PoolName[] = []) =>
  pools.length ? generateDeleteSelection(pools) : "Deleted = '' OR Deleted IS NULL";

/**
 * Leaves out rows with a record that is marked deleted. A record that a left join didn't find doesn't count as deleted.
 */
export const generateDeleteSelection = (pools: readonly PoolName[]) =>
  pools
    .map(pool => getTableName(pool, 'Deleted'))
    .map(deleted => `(${deleted} = '' OR ${deleted} IS NULL)`)
    .join(' AND ');

/**
 * The part of a query that finds records with one of several values: `Api.get('Address', whereIn('AddressId', ids))`.
 */
export const whereIn = (column: string, values: string[]) => ({
  selection: `${column} IN (${values.map(() => '?').join(',')})`,
  selectionArgs: values,
});

/**
 * The part of a query that leaves out what belongs to tickets, or to orders. Ids are only unique within a pool, so an order and
 * a ticket can have the same one. Older records don't name the type of their owner, and stay.
 */
export const notOf = (type: 'Ticket' | 'WorkOrder') => `COALESCE(ObjectType, '') <> '${type}'`;

/** The number of matching records, including those marked deleted. Rejects when the host fails. */
export const count = (pool: PoolName, query: Pick<ApiQuery, 'selection' | 'selectionArgs' | 'joins'> = {}) =>
  DataManager.countBusinessObjects({ ...new BOCountQueryBuilder(pool).build(), ...withoutEmpty(query) });

/** The name of a pool's table, or of one of its columns, for queries with joins. */
export const getTableName = (pool: PoolName, column?: string) =>
  BOQueryUtils.createExpression(store.getState().pools[pool] ?? '', column);
