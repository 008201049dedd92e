import type { StoredRecord } from '~/platform';
import { isSoftDeleted, joinRecords, toDescribedForm, type WrittenPool } from '~/schema';
import { inTurns } from '../async';
import { logFailure } from '../log';
import { type Edit, Overtaken, storeEdits, undoSave } from './openSave';
import { isSamePlace, isVersion, type Place, readPlace, versionOf, writePlace } from './places';
import type { RecordIn } from './read';
import { edited, stampAfter } from './stamp';
import { noteWrite } from './writes';

/** One change of a save. `changeOf`, `removalOf` and `variableOf` make them. */
export interface Change {
  place: Place;
  /** Answers the new version of the present one. Undefined removes it, and the present one leaves it as it is. */
  apply: (held: unknown) => unknown;
  /** Shows the new version in the store. A save calls it when everything is stored. */
  show?: (stored: never) => unknown;
}

/**
 * Stores several changes as one save: either all of them are on the device afterwards, or none is and this rejects. That
 * also holds if the app is closed at any moment.
 *
 *     await orReport(
 *       save([changeOf('FollowUpTask', id, { Text }, started), removalOf('Attachment', pictureId)]),
 *     );
 */
export async function save(changes: Change[]): Promise<true> {
  const edits = await inTurn(() => write(changes));
  const shown = changes.map(async ({ place, show }) =>
    show?.(edits.find(edit => isSamePlace(edit.place, place))?.next as never),
  );
  for (const result of await Promise.allSettled(shown))
    if (result.status === 'rejected') logFailure('Cannot show what was stored: ', result.reason);
  return true;
}

/** Saves run one after the other, so that each starts from the result of the last. */
const inTurn = inTurns();

async function write(changes: Change[]): Promise<Edit[]> {
  await undoSave();
  const edits = await apply(changes);
  const changed = edits.filter(({ held, next }) => next !== held);
  try {
    // A single write needs no preparation: it is stored or it isn't.
    if (changed.length > 1) await storeEdits(changed);
    else for (const edit of changed) await storeSingle(edit);
  } catch (cause) {
    // The office's version is newer, so the changes are applied to that one.
    if (cause instanceof Overtaken) return write(changes);
    throw new Error('Not stored.', { cause });
  }
  for (const { place } of changed) noteWrite(place.pool ?? place.key);
  return edits;
}

/** Some failures come when the value is already on the disk. If the user heard of one, a second try would store it twice. */
async function storeSingle({ place, next }: Edit): Promise<void> {
  try {
    await writePlace(place, next);
  } catch (failure) {
    if (!isVersion(await readPlace(place), versionOf(place, next))) throw failure;
  }
}

/** Applies the changes to the present versions. */
async function apply(changes: Change[]): Promise<Edit[]> {
  const edits: Edit[] = [];
  for (const { place } of changes)
    if (!edits.some(edit => isSamePlace(edit.place, place)))
      edits.push({ place, held: undefined, next: undefined });
  await Promise.all(
    edits.map(async edit => {
      edit.held = edit.next = await readPlace(edit.place);
    }),
  );
  // A save can change the same record more than once.
  for (const { place, apply } of changes)
    for (const edit of edits) if (isSamePlace(edit.place, place)) edit.next = apply(edit.next);
  return edits;
}

/**
 * Changes a record. The changes are applied to the present version in the pool, not to the store's copy, which may be
 * older: so other changes by the office or the user are kept, and so is everything that the app can't read. Pass a
 * function if a new value depends on the present one.
 * `start` is used if the pool doesn't have the record yet.
 */
export const changeOf = <Pool extends WrittenPool>(
  pool: Pool,
  key: string,
  changes: Partial<RecordIn<Pool>> | ((held: RecordIn<Pool>) => Partial<RecordIn<Pool>>),
  start: RecordIn<Pool> = {} as RecordIn<Pool>,
  show?: (stored: RecordIn<Pool>) => unknown,
): Change => ({
  place: { pool, key },
  apply(present) {
    // Elements without a time of their own keep that of the record, which gets a new one.
    const held = joinRecords(pool, [(present ?? start) as RecordIn<Pool>]) as RecordIn<Pool>;
    const given = typeof changes === 'function' ? changes(toDescribedForm(pool, held)) : changes;
    // What is never sent keeps the cloud's stamp. So the host doesn't take it for unsent, and the next download replaces it.
    return isSoftDeleted(pool) ? edited(held, given, key) : { ...held, ...given };
  },
  show: show && (stored => show(toDescribedForm(pool, stored))),
});

/**
 * Stores the user's changes to a single record, and answers the new version. `changeOf` describes what the arguments
 * mean.
 *
 *     const comment = await orReport(editRecord('Comment', id, { Text }, started));
 */
export async function editRecord<Pool extends WrittenPool>(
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

/**
 * Removes a record, or marks it deleted if the cloud has to be told. `start` is the record if only the cloud has it: then
 * it is stored as deleted, too.
 */
export const removalOf = <Pool extends WrittenPool>(
  pool: Pool,
  key: string,
  show?: () => unknown,
  start?: RecordIn<Pool>,
): Change => ({
  place: { pool, key },
  apply(present) {
    const held = (present ?? start) as StoredRecord | undefined;
    return held && isSoftDeleted(pool) ? { ...held, ChangeControl: stampAfter(held, key, true) } : undefined;
  },
  show,
});

/** Changes a variable of the host. Undefined removes it. Pass a function if the new value depends on the present one. */
export const variableOf = <Value>(
  key: string,
  value: Value | ((held: Value | undefined) => Value),
  show?: () => unknown,
): Change => ({
  place: { key },
  apply: held => (value instanceof Function ? value(held as Value | undefined) : value),
  show,
});
