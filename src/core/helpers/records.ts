import { perSession, UtilsManager } from '~/platform';
import { EDataSource, type PoolName } from '~/schema';
import { Api, orThrow, type RecordIn, stampAfter } from '../api';
import { inTurns } from '../async';
import { store } from '../store';

interface Entry {
  ChangeControl?: { Source?: string; TimeStamp?: number };
  CloudStatusControl?: { SentToBackend?: string };
}

/**
 * Stores the user's changes to a record, and answers the new version. The changes are applied to the record in its
 * pool, not to the store's copy, which may be older: so other changes by the office or the user are kept. Pass a
 * function if a new value depends on the present one. `start` is used if the pool doesn't have the record yet.
 *
 *     const comment = await orReport(editRecord('Comment', id, { Text }, started));
 */
export const editRecord = <Pool extends PoolName>(
  pool: Pool,
  key: string,
  changes: Partial<RecordIn<Pool>> | ((held: RecordIn<Pool>) => Partial<RecordIn<Pool>>),
  start: RecordIn<Pool>,
): Promise<RecordIn<Pool>> =>
  inTurn(async () => {
    const held = (await Api.getOrThrow(pool, key)) ?? start;
    const record = edited(held, typeof changes === 'function' ? changes(held) : changes, key);
    await orThrow(Api.patch(pool, record, key));
    return record;
  });

/** Edits run one after the other, so that each starts from the result of the last. */
const inTurn = inTurns();

/** Applies changes to a record and gives it a new stamp, without which it would never be sent. */
export const edited = <Stored extends object>(record: Stored, changes: Partial<Stored>, key: string) => ({
  ...record,
  CloudStatusControl: undefined,
  ChangeControl: stampAfter(record, key),
  ...changes,
});

const drawnIds = perSession(() => new Map<string, string>());

/**
 * Stores something new under a generated id. If that fails, the next try for the same purpose uses the same id, so
 * that it overwrites what the first try has stored.
 */
export async function underOneId<Answer>(
  purpose: string,
  write: (id: string) => Promise<Answer>,
): Promise<Answer> {
  const ids = drawnIds();
  const id = ids.get(purpose) ?? (await UtilsManager.generateUUID());
  ids.set(purpose, id);
  const answer = await write(id);
  ids.delete(purpose);
  return answer;
}

/** Sorts by the last change, newest first. A record without a stamp comes before all others. */
export const newestFirst = <Stored extends Entry>(records: Stored[]): Stored[] =>
  records.toSorted((one, other) => changedOn(other) - changedOn(one));

const changedOn = ({ ChangeControl }: Entry) => ChangeControl?.TimeStamp ?? Number.MAX_SAFE_INTEGER;

/** Whether a record is locked, since the back end has already processed it. */
export function isEntryDisabled(record: Entry | undefined, settingsKey?: string, isForced = false): boolean {
  if (isForced || record?.CloudStatusControl?.SentToBackend === 'X') return true;
  const settings = settingsKey ? store.getState().integrationSettings[settingsKey] : undefined;
  return record?.ChangeControl?.Source === EDataSource.CLOUD && settings?.Trigger === 'IMMEDIATE';
}
