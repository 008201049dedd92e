import { EDataSource } from '~/schema';
import { Api } from '../api';
import { store } from '../store';

interface Entry {
  ChangeControl?: { Source?: string; TimeStamp?: number };
  CloudStatusControl?: { SentToBackend?: string };
}

/**
 * A record with what the user has entered, ready to be stored under the key. It keeps what no form knows, and is
 * stamped anew: with its old stamp it would never be sent.
 */
export function edited<Stored extends Entry>(record: Stored, changes: Partial<Stored>, key: string) {
  const { CloudStatusControl, ...kept } = record;
  return { ...kept, ...changes, ChangeControl: Api.getChangeControlData(key) };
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
