/** When the disk is full, browsers delete the data of pages that they don't find important. A native host never does. */

/** Whether the browser keeps the app's data. */
export async function isDataKept(): Promise<boolean> {
  const storage = globalThis.navigator?.storage;
  return !storage?.persist || storage.persisted();
}

/**
 * Asks the browser to keep the app's data. Some browsers pass the question on to the user, and this ends only when the user
 * has answered.
 */
export async function askToKeepData(): Promise<void> {
  if (!(await isDataKept())) await navigator.storage.persist();
}

/** What is noted in a place that such a deletion leaves alone. */
interface Note {
  /** The id of the device, which is a new one after a deletion. */
  device: string;
  /** The users who had unsent work. */
  unsent: string[];
}

const KEY = 'unsent';

export function readNote(): Note | undefined {
  try {
    return JSON.parse(localStorage.getItem(KEY) ?? '') as Note;
  } catch {
    return undefined;
  }
}

export function writeNote(note?: Note): void {
  try {
    if (note) localStorage.setItem(KEY, JSON.stringify(note));
    else localStorage.removeItem(KEY);
  } catch {
    // Some browsers refuse this in private windows. Then a deletion can't be told.
  }
}
