import { DataManager, perSession, type StoredRecord } from '~/platform';
import { EDataSource, type PoolName } from '~/schema';
import { oneAtATime } from '../async';
import { logFailure } from '../log';
import { store } from '../store';
import { isVersion, type Place, readPlace, versionOf, writePlace } from './places';
import { timeStampOf, toSource } from './stamp';
import { readAccepted } from './upload/accepted';
import type { Version } from './upload/unsent';
import { noteWrite } from './writes';

/**
 * What a save is about to change at one place. The notes of all its places are stored together before the first of its
 * writes, and removed after the last. If the app is closed in between, the next start finds them and undoes the save.
 */
interface Note extends Place {
  /** The version that the save stores. If somebody has changed the value since, it stays. */
  version: unknown;
  /** The earlier value: of a record only the fields that the save changes. Undefined if there was none. */
  earlier?: unknown;
  /** The names of all fields of the earlier record. */
  fields?: string[];
}

/** A value before and after a save. */
export interface Edit {
  place: Place;
  held: unknown;
  next: unknown;
}

const current = perSession(
  (): {
    /** Ends with the save that is being written. */
    running?: Promise<unknown>;
    /** The notes of a save that has failed and could not be undone yet. */
    left: Note[];
    /** The user whose last save has been looked for since the start of the app. */
    user?: string;
  } => ({ left: [] }),
);

/** The host's variable with a user's notes. They wait for this user, also if somebody else logs in first. */
const toVariable = (user: string) => `save~${user}`;

const getUser = () => store.getState().app.user.Email ?? '';

/** Thrown if a download has brought another version of a record since it was read. */
export class Overtaken extends Error {}

/** Stores all edits or none of them. If this rejects, nothing has changed. */
export async function storeEdits(edits: Edit[]): Promise<void> {
  const own = current();
  const run = write(edits);
  own.running = run.catch(() => undefined);
  try {
    await run;
  } finally {
    own.running = undefined;
  }
}

async function write(given: Edit[]): Promise<void> {
  // New records come first: if one of them doesn't fit on the disk, no earlier version has to be stored again.
  const edits = given.toSorted((one, other) => Number(Boolean(one.held)) - Number(Boolean(other.held)));
  const variable = toVariable(getUser());
  const notes = edits.map(toNote);
  try {
    await DataManager.setGlobalContextData(variable, notes);
    for (const edit of edits) {
      if (await isOvertaken(edit)) throw new Overtaken();
      await writePlace(edit.place, edit.next);
    }
    await DataManager.deleteGlobalContextData(variable);
  } catch (failure) {
    current().left = notes;
    await undoSave().catch(cause => logFailure('Cannot undo a save: ', cause));
    throw failure;
  }
}

/** New records can't be overtaken, and no download changes a variable. */
const isOvertaken = async ({ place, held }: Edit) =>
  Boolean(place.pool && held) && !isVersion(await readPlace(place), versionOf(place, held));

function toNote({ place, held, next }: Edit): Note {
  const note = { ...place, version: versionOf(place, next) };
  if (!place.pool || !held || !next) return { ...note, earlier: held };
  // Pictures are large, and most edits of their records don't change them.
  const changed = Object.entries(held).filter(([name, value]) => value !== (next as StoredRecord)[name]);
  return { ...note, earlier: Object.fromEntries(changed), fields: Object.keys(held) };
}

/**
 * Undoes the save that has failed, or during which the app was closed. Nothing else may be stored or synced before.
 * Rejects if that isn't possible now; the next call tries again.
 */
export const undoSave: () => Promise<void> = oneAtATime(async () => {
  const own = current();
  const user = getUser();
  if (!user) return;
  if (own.user !== user) {
    own.left = ((await DataManager.getGlobalContextData(toVariable(user))) ?? []) as Note[];
    own.user = user;
  }
  if (!own.left.length) return;
  const isAccepted = await readAccepted();
  for (const note of own.left) {
    const present = await readPlace(note);
    if (!isVersion(present, note.version)) continue;
    const earlier = toEarlier(note, present);
    // These calls go to the host directly: `Api.delete` would tell the cloud about records that it never had.
    await writePlace(note, toAccepted(note, earlier, isAccepted));
  }
  await DataManager.deleteGlobalContextData(toVariable(user));
  const places = own.left;
  own.left = [];
  for (const { pool, key } of places) noteWrite(pool ?? key);
});

export const isSaving = () => Boolean(current().running);

/** Waits until the pools hold no half of a save. */
export async function untilSaved(): Promise<void> {
  while (current().running) await current().running;
  await undoSave().catch(cause => logFailure('Cannot undo a save: ', cause));
}

/** What was found in a pool, without the versions of a save that could not be undone yet. */
export function withoutLeft(pool: PoolName, found: Map<string, StoredRecord>) {
  for (const note of current().left) {
    if (note.pool !== pool) continue;
    const record = found.get(note.key);
    if (!record || !isVersion(record, note.version)) continue;
    const earlier = toEarlier(note, record);
    if (earlier) found.set(note.key, earlier as StoredRecord);
    else found.delete(note.key);
  }
  return found;
}

function toEarlier({ earlier, fields }: Note, present: unknown): unknown {
  if (!fields) return earlier;
  const record = { ...(present as StoredRecord), ...(earlier as StoredRecord) };
  return Object.fromEntries(fields.map(name => [name, record[name]]));
}

/**
 * If the cloud has accepted the record, this makes it the back end's. As one of the device it would be stored as unsent again, and
 * keep the cloud's next version from the device.
 */
function toAccepted(
  { pool: poolname, key }: Place,
  record: unknown,
  isAccepted: (version: Version) => boolean,
): unknown {
  const version = poolname && { poolname, key, stamp: timeStampOf(record as object) };
  if (!version || !isAccepted(version)) return record;
  return toSource(version, EDataSource.MOBILE, EDataSource.BACKEND).apply(record);
}
