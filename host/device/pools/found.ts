import type { StoredRecord } from '~/platform';
import type { PoolName } from '~/schema';

/** What a query found, as it travels to the app: records as JSON, so that they are parsed only once, and not by the host. */
export interface Found {
  /** The queried pool and those joined to it. */
  pools: PoolName[];
  /** Each with its key, and for each pool the record, or null where a left join found none. */
  rows: [key: string, ...records: (string | null)[]][];
}

/** Records by key; with joins each is `{ PoolName: record, … }`. */
export function toRecords({ pools, rows }: Found): Map<string, StoredRecord> {
  const parse = (record: string | null | undefined): StoredRecord => (record ? JSON.parse(record) : {});
  return new Map(
    rows.map(([key, ...records]) => [
      key,
      pools.length > 1
        ? Object.fromEntries(pools.map((name, pool) => [name, parse(records[pool])]))
        : parse(records[0]),
    ]),
  );
}
