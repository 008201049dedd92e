import { perSession, UtilsManager } from '~/platform';
import { EDataSource, type PoolName } from '~/schema';
import { changeOf, type RecordIn, save } from '../api';
import { store } from '../store';

interface Entry {
  ChangeControl?: { Source?: string; TimeStamp?: number };
  CloudStatusControl?: { SentToBackend?: string };
}

/**
 * Stores the user's changes to a single record, and answers the new version. `changeOf` describes what the arguments
 * mean.
 *
 *     const comment = await orReport(editRecord('Comment', id, { Text }, started));
 */
export async function editRecord<Pool extends PoolName>(
  ...[pool, key, changes, start]: Parameters<typeof changeOf<Pool>>
): Promise<RecordIn<Pool>> {
  let stored = start as RecordIn<Pool>;
  await save([
    changeOf(pool, key, changes, start, record => {
      stored = record;
    }),
  ]);
  return stored;
}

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
