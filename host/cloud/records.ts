import { type KindName, Pool, type PoolName, type RecordOf, schema, toDescribedForm } from '~/schema';

export type StoredRecord = Record<string, unknown>;
export type RecordIn<P extends PoolName> = P extends KindName ? RecordOf<P> : StoredRecord;

/** Records by the pool that holds them. */
export type Records = { [P in PoolName]?: RecordIn<P>[] };

export type RecordStore = ReturnType<typeof createRecords>;

/**
 * The back end's records. A stored record is never changed, only replaced. `get` and `list` answer records in the form
 * that their kind describes, `byKey` exactly as they were stored.
 */
export function createRecords(initial: Records, now: () => number) {
  const pools = Object.fromEntries(
    Object.values(Pool).map(pool => [pool, { records: new Map<string, StoredRecord>(), changes: 0 }]),
  ) as Record<PoolName, { records: Map<string, StoredRecord>; changes: number }>;
  let changes = 0;
  /** Who has had which order so far: each entry is the user's address with the order's id. */
  const had = new Set<string>();

  const store = {
    get<P extends PoolName>(pool: P, key: string) {
      const record = pools[pool].records.get(key);
      return record && (toDescribedForm(pool, record) as RecordIn<P>);
    },

    list: <P extends PoolName>(pool: P) =>
      Array.from(pools[pool].records.values(), record => toDescribedForm(pool, record) as RecordIn<P>),

    /** Stores a record under its own key or the given one. Where the record has no stamp, it gets the back end's. */
    put<P extends PoolName>(pool: P, record: RecordIn<P>, key = keyOf(pool, record)) {
      keep(pool, record, key, now());
    },

    remove(pool: PoolName, key: string) {
      if (pools[pool].records.delete(key)) pools[pool].changes = ++changes;
    },

    byKey: (pool: PoolName): ReadonlyMap<string, StoredRecord> => pools[pool].records,

    /** A number that grows with each change of this pool, or of any pool. */
    changes: (pool?: PoolName) => (pool ? pools[pool].changes : changes),

    /** Whether the user is on an assignment of this order, or was before the office gave it to somebody else. */
    hadOrder: (user: string, id: unknown) => Boolean(id) && had.has(`${user} ${id}`),
  };

  function keep(pool: PoolName, record: StoredRecord, key: string, TimeStamp: number) {
    const stamp = { Deleted: '', Source: 'BAC', TimeStamp, UserId: '' };
    const ChangeControl = { ...stamp, ...(record.ChangeControl as object) };
    const hasStamp = 'ChangeControl' in schema[pool].fields;
    pools[pool].records.set(key, hasStamp ? { ...record, ChangeControl } : record);
    pools[pool].changes = ++changes;
    if (pool !== Pool.WorkOrderSchedulingAssignment) return;
    const { OrderId, UserId, AdditionalUserIds = [] } = store.get(pool, key) ?? {};
    for (const user of [UserId, ...AdditionalUserIds]) had.add(`${user} ${OrderId}`);
  }

  // Reports sort bookings by the time at which they were stored. So all of these have the same, however long this takes.
  const start = now();
  for (const [pool, records] of Object.entries(initial) as [PoolName, StoredRecord[]][]) {
    for (const record of records) keep(pool, record, keyOf(pool, record), start);
  }
  return store;
}

function keyOf(pool: PoolName, record: StoredRecord): string {
  const key = record[schema[pool].key];
  if (typeof key !== 'string' || !key) throw new Error(`A ${pool} record needs its ${schema[pool].key}.`);
  return key;
}
