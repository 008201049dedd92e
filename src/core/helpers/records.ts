import { UtilsManager } from '~/platform';
import { EDataSource, type PoolName } from '~/schema';
import { Api, orThrow, type RecordIn, stampAfter } from '../api';
import { inTurns } from '../async';
import { store } from '../store';

interface Entry {
  ChangeControl?: { Source?: string; TimeStamp?: number };
  CloudStatusControl?: { SentToBackend?: string };
}

/**
 * Stores what the user has changed of a record, and answers it as it is now stored. The changes are laid over the record
 * as its pool holds it, not over the store's copy: what the office or an edit before this one has changed stays. Give a
 * function where the new value follows from the held one. `start` is the record where the pool has none yet.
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

/** One edit follows the other, so that each starts from what the last one has stored. */
const inTurn = inTurns();

/** A record with what the user has entered. It keeps what no form knows, and is stamped anew, or it is never sent. */
export const edited = <Stored extends object>(record: Stored, changes: Partial<Stored>, key: string) => ({
  ...record,
  CloudStatusControl: undefined,
  ChangeControl: stampAfter(record, key),
  ...changes,
});

const drawnIds = new Map<string, string>();

/**
 * Stores something new under an id that is drawn for it. When that fails, the next try for the same purpose gets the
 * same id, so that it overwrites what the first one has left behind.
 */
export async function underOneId<Answer>(
  purpose: string,
  write: (id: string) => Promise<Answer>,
): Promise<Answer> {
  const id = drawnIds.get(purpose) ?? (await UtilsManager.generateUUID());
  drawnIds.set(purpose, id);
  const answer = await write(id);
  drawnIds.delete(purpose);
  return answer;
}

/** The last change comes first. What has no stamp yet counts as the newest. */
export const newestFirst = <Stored extends Entry>(records: Stored[]): Stored[] =>
  records.toSorted((one, other) => changedOn(other) - changedOn(one));

const changedOn = ({ ChangeControl }: Entry) => ChangeControl?.TimeStamp ?? Number.MAX_SAFE_INTEGER;

/** Whether the back end has taken the record over, so that the device may no longer change it. */
export function isEntryDisabled(record: Entry | undefined, settingsKey?: string, isForced = false): boolean {
  if (isForced || record?.CloudStatusControl?.SentToBackend === 'X') return true;
  const settings = settingsKey ? store.getState().integrationSettings[settingsKey] : undefined;
  return record?.ChangeControl?.Source === EDataSource.CLOUD && settings?.Trigger === 'IMMEDIATE';
}
