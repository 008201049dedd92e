import { DataManager, type StoredRecord } from '~/platform';
import type { PoolName } from '~/schema';
import { timeStampOf } from './stamp';

/** Where the host keeps a value: a record under its key in a pool, or a variable, which has no pool. */
export interface Place {
  pool?: PoolName;
  key: string;
  application?: string | null;
}

export const readPlace = async ({ pool, key, application = null }: Place): Promise<unknown> =>
  (await (pool
    ? DataManager.queryBusinessObject(pool, application, key)
    : DataManager.getGlobalContextData(key))) ?? undefined;

/** Stores a value, or removes the present one if there is none. */
export function writePlace({ pool, key, application = null }: Place, value: unknown): Promise<void> {
  if (pool)
    return value
      ? DataManager.insertOrUpdateBusinessObject(pool, application, key, value as StoredRecord)
      : DataManager.deleteBusinessObject(pool, application, key);
  return value === undefined
    ? DataManager.deleteGlobalContextData(key)
    : DataManager.setGlobalContextData(key, value);
}

/** Tells whether a value is still the same version. A record has a new stamp after each change. */
export const versionOf = (value: unknown): unknown =>
  value === undefined ? 'none' : (timeStampOf(value as object) ?? JSON.stringify(value));

export const isSamePlace = (one: Place, other: Place) => one.pool === other.pool && one.key === other.key;
