import { EDataSource } from '~/schema';
import { store } from '../store';

interface Entry {
  ChangeControl?: { Source?: string };
  CloudStatusControl?: { SentToBackend?: string };
}

/** Whether the back end has taken the record over, so that the device may no longer change it. */
export function isEntryDisabled(record: Entry | undefined, settingsKey?: string, isForced = false): boolean {
  if (isForced || record?.CloudStatusControl?.SentToBackend === 'X') return true;
  const settings = settingsKey ? store.getState().integrationSettings[settingsKey] : undefined;
  return record?.ChangeControl?.Source === EDataSource.CLOUD && settings?.Trigger === 'IMMEDIATE';
}
