import { EDataSource } from '~/schema';
import { store } from '../store';

interface Entry {
  ChangeControl?: { Source?: string; TimeStamp?: number };
  CloudStatusControl?: { SentToBackend?: string };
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
