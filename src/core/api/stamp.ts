import type { StoredRecord } from '~/platform';
import { EDataSource, formOf } from '~/schema';
import { store } from '../store';
import type { Change } from './save';
import type { Version } from './upload/unsent';

let last = 0;

/** The time in milliseconds. Of two changes within the same one the later gets the later time. */
function now() {
  const time = Date.now();
  const isSame = last >= time && last < time + 1000;
  last = isSame ? last + 1 : time;
  return last;
}

/** The stamp of a record that this device has written. The upload finds records by it. */
export const getChangeControlData = (tempId = '', deleted = false, status = '') => ({
  Deleted: deleted ? 'X' : '',
  Source: EDataSource.MOBILE,
  TempId: tempId,
  TimeStamp: now(),
  UserId: store.getState().app.user.Email ?? '',
  ...(status && { Status: status }),
});

/**
 * The stamp for a change to a stored record. It is always later than the record's old one, even if the clock was set
 * back, since the cloud ignores versions that are older than the last one from this user.
 */
export function stampAfter(held: object | undefined, ...given: Parameters<typeof getChangeControlData>) {
  const stamp = getChangeControlData(...given);
  return { ...stamp, TimeStamp: Math.max(stamp.TimeStamp, (timeStampOf(held) ?? 0) + 1) };
}

/** The time of a change to an element that was changed last at `time`. See `schema/elements.ts`. */
export const timeAfter = (time = 0) => Math.max(now(), time + 1);

const readStamp = (
  record: { ChangeControl?: { Deleted?: string; Source?: string; TimeStamp?: number } } = {},
) => record.ChangeControl;

/** Some clouds send time stamps as text, to which 1 would be appended in place of added. */
const toTime = formOf<number>('time');

/** When a record was changed last. */
export const timeStampOf = (record?: object) => toTime(readStamp(record)?.TimeStamp);

/** Whether the current user has changed the record last. */
export const isOwn = (record?: { ChangeControl?: { UserId?: string } }) =>
  record?.ChangeControl?.UserId === store.getState().app.user.Email;

/** Where a record was changed last: on this device or in the cloud. */
export const sourceOf = (record?: object) => readStamp(record)?.Source;

/**
 * The source of the records that are kept of an order which the office has taken away. They stay on this device alone, until the
 * user has left the order. See `models/orders/takenAway`.
 */
export const KEPT = 'KEPT';

export const isKept = (record?: object) => sourceOf(record) === KEPT;

/** Whether a record is as a download has brought it. */
export const isFromCloud = (record: object) =>
  [undefined, EDataSource.CLOUD, EDataSource.BACKEND].some(source => source === sourceOf(record));

/** Whether somebody has deleted a record that is still on the device. */
export const isDeleted = (record?: object) => readStamp(record)?.Deleted === 'X';

/**
 * The source of refused changes that the app has given up. They are no longer sent, and the next download brings the cloud's
 * version of the record or removes it.
 */
export const GIVEN_UP = 'OVER';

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

/** Changes the source of this version. The user may have changed the record again, which the cloud has yet to hear of. */
export const toSource = ({ poolname: pool, key, stamp }: Version, from: string, to: string): Change => ({
  place: { pool, key },
  apply: held =>
    timeStampOf(held as object) === stamp && sourceOf(held as object) === from
      ? {
          ...(held as StoredRecord),
          ChangeControl: { ...((held as StoredRecord).ChangeControl as object), Source: to },
        }
      : held,
});
