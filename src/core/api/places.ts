import { DataManager, type StoredRecord } from '~/platform';
import { isSoftDeleted, type PoolName } from '~/schema';
import { isSame } from '../helpers/isSame';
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

/**
 * What tells the versions of a value apart. A record that is sent gets a new stamp with each change. Stock keeps the cloud's stamp,
 * and variables have none: their version is the whole value as JSON.
 */
export const versionOf = ({ pool }: Place, value: unknown): unknown =>
  value === undefined
    ? 'none'
    : (pool && isSoftDeleted(pool) && timeStampOf(value as object)) || JSON.stringify(value);

/** Whether a value is still the version that `versionOf` has answered, in this run of the app or in an earlier one. */
export function isVersion(value: unknown, version: unknown): boolean {
  if (value === undefined) return version === 'none';
  if (timeStampOf(value as object) === version) return true;
  return typeof version === 'string' && isSameText(JSON.stringify(value), version);
}

/** Compares JSON texts. The host may answer the fields of an object in another order than the app has stored them. */
const isSameText = (one: string, other: string) =>
  one === other || ([one, other].every(hasFields) && isSame(JSON.parse(one), JSON.parse(other)));

const hasFields = (text: string) => /^[[{]/.test(text);

export const isSamePlace = (one: Place, other: Place) => one.pool === other.pool && one.key === other.key;

/** The record's pool and key as one text. The host's variables list records by it. */
export const toRecordId = ({ poolname, key }: { poolname: PoolName; key: string }) => `${poolname} ${key}`;

export function fromRecordId(id: string) {
  const [poolname, ...key] = id.split(' ');
  return { poolname: poolname as PoolName, key: key.join(' ') };
}
