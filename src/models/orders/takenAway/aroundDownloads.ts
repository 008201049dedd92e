import { Api, type Change, isKept, KEPT, save } from '~/core/api';
import { inTurns } from '~/core/async';
import { store } from '~/core/store';
import { perSession, type StoredRecord } from '~/platform';
import { RelevantPoolNamesArray } from '~/schema';
import { learnStamps } from '../inWork/cloudStamps';
import {
  type Noted,
  type NotedRecord,
  ownerColumnsOf,
  readNote,
  readRecords,
  writeNote,
} from '../inWork/noted';
import { findInWork } from '../inWork/ordersInWork';
import { uncover } from './keptStatuses';
import { isTakenAway, readTakenAway } from './ordersTakenAway';
import { restore } from './restore';

/** The records in work before the running downloads. Undefined until the start has looked for a note of the last run. */
const current = perSession((): { noted?: Noted; downloads: number } => ({ downloads: 0 }));

const inTurn = inTurns();

/**
 * Call this before each download. Others may still be under way. It also removes what is kept of orders that the user has left.
 */
export const noteWork = (): Promise<void> =>
  inTurn(async () => {
    await takeNote();
    current().downloads++;
  });

/**
 * Call this when an order is opened, and before records are sent. As soon as the cloud has them, a download that is under way
 * can remove them, too, or bring back what the user has deleted.
 */
export const renewNote = (): Promise<void> =>
  inTurn(async () => {
    if (current().downloads) await takeNote();
  });

/** Call this after each download. */
export const restoreWork = (): Promise<void> =>
  inTurn(async () => {
    current().downloads--;
    await restoreNoted();
  });

/** Call this before a reload. A download may be under way, or the app may have been closed during one. */
export const restoreEarlierWork = (): Promise<unknown> => inTurn(restoreNoted);

/** Call this when the user leaves an order. If the office has taken it away, it goes at once. Answers whether that was so. */
export async function leaveOrder(id: string): Promise<boolean> {
  if (!(id in (await readTakenAway())) || (await findInWork()).includes(id)) return false;
  await removeLeft();
  return true;
}

/** Removes what is kept of orders that the user has left. Every download does that, so this is like one that brings nothing. */
async function removeLeft(): Promise<void> {
  await noteWork();
  await restoreWork();
}

/** Restores what a download has removed. Answers the noted records, which are only needed as long as a download runs. */
async function restoreNoted(): Promise<Noted> {
  const own = current();
  own.noted ??= (await readNote()) ?? {};
  await learnStamps(own.noted);
  // All orders are missing while their pool is being filled again.
  if (!store.getState().app.isSynced) return own.noted;
  const isEmpty = !Object.keys(own.noted).length;
  const inWork = await restore(own.noted);
  own.noted = own.downloads ? inWork : {};
  if (!own.downloads && !isEmpty) await writeNote({});
  return own.noted;
}

/** Notes the orders in work. What is kept of any other is removed, since the user has left it. */
async function takeNote(): Promise<void> {
  const earlier = await restoreNoted();
  const ids = await findInWork();
  const lists = await Promise.all(ids.map(id => readRecords(id, isTakenAway)));
  // A download that is under way may have brought a status back since then. The new note can't tell that it is from this device.
  await learnStamps(earlier);
  const noted = Object.fromEntries(ids.map((id, index) => [id, join(earlier[id], lists[index])]));
  await removeOthers(noted);
  current().noted = noted;
  await writeNote(noted);
}

/** The records of the last note and the present ones: another download that is under way may have removed some since. */
const join = (earlier: NotedRecord[] = [], present: NotedRecord[] = []) => [
  ...new Map([...earlier, ...present].map(entry => [`${entry.pool} ${entry.key}`, entry])).values(),
];

/**
 * Removes what is kept of all orders but those in work. If the office has given one of these back, the download has brought all of
 * its records but pictures. What is still kept then has been deleted meanwhile.
 */
async function removeOthers(noted: Noted): Promise<void> {
  const takenAway = await readTakenAway();
  // The order of an assignment that isn't on the device is unknown. An empty id would match all records without an order.
  const toIds = ([id, entries]: [string, NotedRecord[]]) =>
    [id, entries.find(({ key }) => key === id)?.record.OrderId].filter(Boolean);
  const inWork = Object.entries(noted);
  const idsInWork = inWork.flatMap(toIds);
  const idsTakenAway = inWork.filter(([id]) => id in takenAway).flatMap(toIds);
  const removals = RelevantPoolNamesArray.map(async (pool): Promise<Change[]> => {
    const ids = pool === 'Attachment' ? idsInWork : idsTakenAway;
    const columns = ownerColumnsOf(pool);
    const query = { selection: 'Source = ?', selectionArgs: [KEPT], columns, deleted: true };
    const kept = columns.length ? await Api.getOrThrow(pool, query) : new Map<string, StoredRecord>();
    return (
      [...kept]
        .filter(([, record]) => !columns.some(column => ids.includes((record as StoredRecord)[column])))
        // A download may have brought it back by now.
        .map(([key]) => ({
          place: { pool, key },
          apply: held => (isKept(held as object) ? uncover(held) : held),
        }))
    );
  });
  await save((await Promise.all(removals)).flat());
}
