import { DataManager, type StoredRecord } from '~/platform';
import { EDataSource, type PoolName } from '~/schema';
import { logFailure } from '../log';
import { store } from '../store';
import type { RecordIn } from './read';
import { isSoftDeleted } from './softDelete';
import { noteWrite } from './upToDate';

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
  const { ChangeControl } = (held ?? {}) as { ChangeControl?: { TimeStamp?: number } };
  const TimeStamp = Math.max(Date.now(), (ChangeControl?.TimeStamp ?? 0) + 1);
  return { ...getChangeControlData(...given), TimeStamp };
}

/**
 * Stores the whole record under its key. Answers the key, or undefined when that failed; see `orThrow`.
 *
 * A record that already has a stamp keeps it. So edit a stored record with `editRecord`, which gives it a new stamp:
 * without one the edit is never sent.
 */
export async function patch<Pool extends PoolName>(
  pool: Pool,
  record: RecordIn<Pool>,
  key = newKey(),
  applicationName: string | null = null,
  tempId = key,
): Promise<string | undefined> {
  try {
    const {
      ChangeControl = stampAfter(await DataManager.queryBusinessObject(pool, applicationName, key), tempId),
    } = record as StoredRecord;
    await DataManager.insertOrUpdateBusinessObject(pool, applicationName, key, { ...record, ChangeControl });
    noteWrite(pool);
    return key;
  } catch (failure) {
    logFailure(`Cannot insert data with key ${key} and pool ${pool} with error: `, failure);
    return undefined;
  }
}

let lastKey = 0;

/** The time in milliseconds, or one more than the last key, so that no two keys are equal. */
function newKey() {
  lastKey = Math.max(Date.now(), lastKey + 1);
  return String(lastKey);
}

/** Removes the record, or marks it deleted if the cloud has to be told. Answers whether that worked. */
export async function remove(
  pool: PoolName,
  key: string,
  applicationName: string | null = null,
): Promise<boolean> {
  try {
    if (isSoftDeleted(pool)) {
      const record = await DataManager.queryBusinessObject(pool, applicationName, key);
      const deleted = { ...record, ChangeControl: stampAfter(record, key, true) };
      if (record) await DataManager.insertOrUpdateBusinessObject(pool, applicationName, key, deleted);
    } else {
      await DataManager.deleteBusinessObject(pool, applicationName, key);
    }
    noteWrite(pool);
    return true;
  } catch (failure) {
    logFailure(`Cannot delete data with key  ${key} and pool ${pool} with error: `, failure);
    return false;
  }
}

/**
 * Turns a failed write into an error, so that the code after it can't report success:
 *
 *     await orThrow(Api.patch('Comment', comment, comment.CommentId));
 */
export async function orThrow<Answer>(written: Answer | Promise<Answer>): Promise<NonNullable<Answer>> {
  const answer = await written;
  if (!answer) throw new Error('Not stored.');
  return answer;
}
