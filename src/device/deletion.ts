/** When the disk is full, browsers delete the data of pages that they don't find important. A native host never does. */

/** Asks the browser to keep the app's data, and answers whether it does. Some browsers pass the question on to the user. */
export async function keepData(): Promise<boolean> {
  const storage = globalThis.navigator?.storage;
  return !storage?.persist || (await storage.persisted()) || storage.persist();
}

/** What is noted in a place that such a deletion leaves alone. */
export interface Note {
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
