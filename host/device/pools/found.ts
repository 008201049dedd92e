import type { StoredRecord } from '~/platform';
import type { PoolName } from '~/schema';

/**
 * What a query found, as it travels to the app: JSON texts, so that the records are parsed only once, and not by the
 * host.
 */
export interface Found {
  /** The queried pool and those joined to it. */
  pools: PoolName[];
  keys: string;
  /** For each pool its records, with null where a left join found none. */
  records: string[];
}

/** Records by key; with joins each is `{ PoolName: record, … }`. */
export function toRecords({ pools, keys, records }: Found): Map<string, StoredRecord> {
  const lists: (StoredRecord | null)[][] = records.map(list => JSON.parse(list));
  const recordAt = (row: number, pool: number) => lists[pool]?.[row] ?? {};
  const toAnswer = (row: number) =>
    pools.length > 1
      ? Object.fromEntries(pools.map((name, pool) => [name, recordAt(row, pool)]))
      : recordAt(row, 0);
  return new Map(JSON.parse(keys).map((key: string, row: number) => [key, toAnswer(row)]));
}
