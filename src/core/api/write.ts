import type { StoredRecord } from '~/platform';
import type { WrittenPool } from '~/schema';
import { logFailure } from '../log';
import type { RecordIn } from './read';
import { removalOf, save } from './save';
import { stampAfter } from './stamp';

/**
 * Stores the whole record under its key. Answers the key, or undefined when that failed; see `orThrow`.
 *
 * A record that already has a stamp keeps it. So edit a stored record with `editRecord`, which gives it a new stamp:
 * without one the edit is never sent.
 */
export async function patch<Pool extends WrittenPool>(
  pool: Pool,
  record: RecordIn<Pool>,
  key = newKey(),
  application: string | null = null,
  tempId = key,
): Promise<string | undefined> {
  const { ChangeControl } = record as StoredRecord;
  const apply = (held: unknown) => ({
    ...record,
    ChangeControl: ChangeControl ?? stampAfter(held as StoredRecord, tempId),
  });
  try {
    await save([{ place: { pool, key, application }, apply }]);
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
  pool: WrittenPool,
  key: string,
  application: string | null = null,
): Promise<boolean> {
  try {
    await save([{ ...removalOf(pool, key), place: { pool, key, application } }]);
    return true;
  } catch (failure) {
    logFailure(`Cannot delete data with key  ${key} and pool ${pool} with error: `, failure);
    return false;
  }
}

/**
 * Turns a failed write into an error, so that the code after it can't report success:
 *
 *     await orThrow(GlobalContext.write('email', email));
 */
export async function orThrow<Answer>(written: Answer | Promise<Answer>): Promise<NonNullable<Answer>> {
  const answer = await written;
  if (!answer) throw new Error('Not stored.');
  return answer;
}
