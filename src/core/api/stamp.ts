import { EDataSource } from '~/schema';
import { store } from '../store';

/** The stamp of a record that this device has written. The upload finds records by it. */
export const getChangeControlData = (tempId = '', deleted = false, status = '') => ({
  Deleted: deleted ? 'X' : '',
  Source: EDataSource.MOBILE,
  TempId: tempId,
  TimeStamp: Date.now(),
  UserId: store.getState().app.user.Email ?? '',
  ...(status && { Status: status }),
});

/**
 * The stamp for a change to a stored record. It is always later than the record's old one, even if the clock was set
 * back, since the cloud ignores versions that are older than the last one from this user.
 */
export function stampAfter(held: object | undefined, ...given: Parameters<typeof getChangeControlData>) {
  const TimeStamp = Math.max(Date.now(), (timeStampOf(held) ?? 0) + 1);
  return { ...getChangeControlData(...given), TimeStamp };
}

const readStamp = (record: { ChangeControl?: { Source?: string; TimeStamp?: number } } = {}) =>
  record.ChangeControl;

/** When a record was changed last. */
export const timeStampOf = (record?: object) => readStamp(record)?.TimeStamp;

/** Where a record was changed last: on this device or in the cloud. */
export const sourceOf = (record?: object) => readStamp(record)?.Source;

/**
 * Applies changes to a record. Unless they contain a stamp, the record gets a new one, without which it would never be
 * sent.
 */
export const edited = <Stored extends object>(record: Stored, changes: Partial<Stored>, key: string) => ({
  ...record,
  CloudStatusControl: undefined,
  ...changes,
  ChangeControl: readStamp(changes) ?? stampAfter(record, key),
});
