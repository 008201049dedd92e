import { DataManager, type StoredRecord } from '~/platform';
import { EDataSource, type PoolName } from '~/schema';
import { logFailure } from '../log';
import { store } from '../store';
import { getOrThrow, type RecordIn } from './read';
import { isSoftDeleted } from './softDelete';

/** The stamp that says who wrote a record last; the upload sends what the device wrote. */
export const getChangeControlData = (tempId = '', deleted = false, status = '') => ({
  Deleted: deleted ? 'X' : '',
  Source: EDataSource.MOBILE,
  TempId: tempId,
  TimeStamp: Date.now(),
  UserId: store.getState().app.user.Email ?? '',
  ...(status && { Status: status }),
});

/**
 * Stores the record whole under its key, and answers the key, or nothing when that failed; see `orThrow`.
 *
 * A stamp that the record brings along is kept. Whoever edits a stored record stamps it anew (`edited` in
 * `core/helpers/records`), or the edit is never sent.
 */
export async function patch<Pool extends PoolName>(
  pool: Pool,
  record: RecordIn<Pool>,
  key = newKey(),
  applicationName: string | null = null,
  tempId = key,
): Promise<string | undefined> {
  const { ChangeControl = getChangeControlData(tempId) } = record as StoredRecord;
  try {
    await DataManager.insertOrUpdateBusinessObject(pool, applicationName, key, { ...record, ChangeControl });
    return key;
  } catch (failure) {
    logFailure(`Cannot insert data with key ${key} and pool ${pool} with error: `, failure);
    return undefined;
  }
}

let lastKey = 0;

/** The time in milliseconds, moved on where two records come within one. */
function newKey() {
  lastKey = Math.max(Date.now(), lastKey + 1);
  return String(lastKey);
}

/** Removes the record, or marks it deleted where the cloud is still to be told. Answers whether that worked. */
export async function remove(
  pool: PoolName,
  key: string,
  applicationName: string | null = null,
): Promise<boolean> {
  try {
    if (isSoftDeleted(pool)) {
      const record = await getOrThrow(pool, key);
      const deleted = { ...record, ChangeControl: getChangeControlData(key, true) };
      if (record) await DataManager.insertOrUpdateBusinessObject(pool, applicationName, key, deleted);
    } else {
      await DataManager.deleteBusinessObject(pool, applicationName, key);
    }
    return true;
  } catch (failure) {
    logFailure(`Cannot delete data with key  ${key} and pool ${pool} with error: `, failure);
    return false;
  }
}

/**
 * Turns a failed write into an error, so that nothing after it reports success:
 *
 *     await orThrow(Api.patch('Comment', comment, comment.CommentId));
 */
export async function orThrow<Answer>(written: Answer | Promise<Answer>): Promise<NonNullable<Answer>> {
  const answer = await written;
  if (!answer) throw new Error('Not stored.');
  return answer;
}
