import { isLeaving } from '~/core/account';
import { Api, type Change, isDeleted, isFromCloud, KEPT, RelevantPoolNamesArray, save } from '~/core/api';
import { inTurns } from '~/core/async';
import { dialogs } from '~/core/dialogs';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { perSession, type StoredRecord } from '~/platform';
import type { PoolName, RecordOf } from '~/schema';
import { listReturned } from '../inWork/cloudStamps';
import { columnsOf, type Entry, readNote, readRecords, type Work, writeNote } from '../inWork/noted';
import { findWork } from '../inWork/ordersInWork';
import { bringStatusesBack, keptChangeOf, layOverAgain, uncover } from './keptStatuses';
import { findOwner, isKept, isMarked, readTaken, takenChangeOf, unlistReturned } from './ordersTakenAway';

// The office can give an order to somebody else or delete it while a technician works on it. The next download then removes
// it from the device. So each download first notes the orders in work, and stores them again afterwards. These records have a
// source of their own: the cloud never gets them, and they go as soon as the technician has left the order or it comes back.

/** What the running downloads must not take away. Undefined until the start has looked for a note of the last run. */
const noted = perSession((): { work?: Work; downloads: number } => ({ downloads: 0 }));

const inTurn = inTurns();

/** Call this before each download. Others may still be under way. */
export const noteWork = (): Promise<void> =>
  inTurn(async () => {
    await takeNote();
    noted().downloads++;
  });

/**
 * Call this when an order is opened, and before records are sent. As soon as the cloud has them, a download that is under way
 * can take them away, too, or bring back what the user has deleted.
 */
export const renewNote = (): Promise<void> =>
  inTurn(async () => {
    if (noted().downloads) await takeNote();
  });

/** Call this after each download. */
export const restoreWork = (): Promise<void> =>
  inTurn(async () => {
    noted().downloads--;
    await restoreTaken();
  });

/**
 * Call this when an order is left. What the office has taken away goes at once, as with a download that brings nothing. Answers
 * whether that was so.
 */
export async function leaveTaken(id: string): Promise<boolean> {
  if (!(id in (await readTaken())) || (await findWork()).includes(id)) return false;
  await noteWork();
  await restoreWork();
  return true;
}

/** Call this before a reload. A download may be under way, or the app may have been closed during one. */
export const restoreEarlierWork = (): Promise<unknown> => inTurn(restoreTaken);

/**
 * What to store when the cloud has refused a status for good, and the app gives it up. If the order has left the device and the
 * office gives it back later, the status comes back, too.
 */
export async function toGivenUpChanges(status: RecordOf<'Status'>): Promise<Change[]> {
  const { WorkOrderSchedulingAssignmentId: id } = status;
  return !id || (await isBack(id)) ? [] : [keptChangeOf(status)];
}

/** Whether the office has given an assignment back. */
const isBack = async (id: string) => (await findOwner(id)) === 'user';

async function takeNote(): Promise<void> {
  const earlier = await restoreTaken();
  const ids = await findWork();
  const lists = await Promise.all(ids.map(id => readRecords(id, isKept)));
  // A download that is under way may have brought a status back since then. The new note can't tell that it is from this device.
  await listReturned(earlier);
  const work = Object.fromEntries(ids.map((id, index) => [id, join(earlier[id], lists[index])]));
  await dropLeft(work);
  noted().work = work;
  await writeNote(work);
}

/** The records of the last note and the present ones: another download that is under way may have removed some since. */
const join = (earlier: Entry[] = [], present: Entry[] = []) => [
  ...new Map([...earlier, ...present].map(entry => [`${entry.pool} ${entry.key}`, entry])).values(),
];

/** Stores the noted orders again that a download has taken away. Answers the note, which lasts as long as a download runs. */
async function restoreTaken(): Promise<Work> {
  const own = noted();
  own.work ??= (await readNote()) ?? {};
  await listReturned(own.work);
  // All orders are missing while their pool is being filled again.
  if (!store.getState().app.isSynced) return own.work;
  // The statuses come first, since they tell what is in work.
  const covered = Object.values(own.work)
    .flat()
    .filter(({ record }) => uncover(record));
  if (covered.length) await save(covered.map(({ key, record }) => layOverAgain(key, record)));
  const earlier = await readTaken();
  await unlistReturned();
  await bringStatusesBack(isBack);
  const all = own.work;
  if (!Object.keys(all).length) return all;
  // An order that the user has left meanwhile must not come back.
  const inWork = (await findWork()).filter(id => all[id]);
  const work = Object.fromEntries(inWork.map(id => [id, all[id] ?? []]));
  // A logout would close the message. So the next login tells.
  const canTell = !isLeaving();
  for (const [id, entries] of Object.entries(work)) {
    const listed = await readTaken();
    const taken = await findTaken(entries);
    if (!(id in listed) && !taken.includes(id)) {
      if (canTell) await tellOwner(id, entries, earlier[id]);
      continue;
    }
    const next = { ...listed };
    for (const other of [id, ...taken]) next[other] ||= canTell;
    // If the user has another part of the order, the cloud still sends it, with the user's edits in it.
    const order = entries.find(isOrder);
    const isStillThere = order && !(await isGone(order));
    const lost = entries.filter(entry => !isStillThere || entry.pool !== 'WorkOrder' || isOrder(entry));
    // Also if the order is already kept: the download has removed what was recorded there and sent since the last one.
    await save([...lost.map(restorationOf), takenChangeOf(next)]);
    if (canTell && !listed[id]) tell(entries);
  }
  own.work = own.downloads ? work : {};
  if (!own.downloads) await writeNote({});
  return own.work;
}

/** Whether it is an order itself, and not the copy of one that holds the user's edits. */
const isOrder = ({ pool, key, record }: Entry) => pool === 'WorkOrder' && key === record.OrderId;

/** Whether somebody has taken a record away. The office can also mark it as deleted. Then it is still on the device. */
async function isGone({ pool, key }: Entry): Promise<boolean> {
  const held = await Api.getOrThrow(pool, key);
  return !held || isMarked(held) || isDeleted(held);
}

/**
 * The noted assignments of an order that the download has taken away. If the user has added a task to one, it is still there, and
 * only its order or its status is missing.
 */
async function findTaken(entries: Entry[]): Promise<string[]> {
  const order = entries.find(isOrder);
  const isOrderGone = order && (await isGone(order));
  const isTaken = async (entry: Entry) => {
    if (isOrderGone || (await isGone(entry))) return true;
    const status = entries.find(({ pool, key }) => pool === 'Status' && key === entry.key);
    const held = await Api.getOrThrow('WorkOrderSchedulingAssignment', entry.key);
    return Boolean(status && held && !isFromCloud(held) && !(await Api.getOrThrow('Status', entry.key)));
  };
  const assignments = entries.filter(({ pool }) => pool === 'WorkOrderSchedulingAssignment');
  const found = assignments.map(async entry => ((await isTaken(entry)) ? entry.key : []));
  return (await Promise.all(found)).flat();
}

/** Stores a record again, unless it is still there. Of what belongs to an order, all that somebody has deleted stays deleted. */
const restorationOf = ({ pool, key, record }: Entry): Change => ({
  place: { pool, key },
  apply: held =>
    held && !(holders.includes(pool) && isDeleted(held))
      ? held
      : {
          ...record,
          // Here a status keeps the cloud's version, which comes back when the user leaves the order. The download has just
          // removed that version.
          Below: undefined,
          ChangeControl: { ...(record.ChangeControl as StoredRecord), Source: KEPT },
        },
});

/** The records without which no screen shows an order. */
const holders: PoolName[] = ['WorkOrder', 'WorkOrderSchedulingAssignment'];

/**
 * Tells the user if a part of a split order went to a colleague. It stays on the device as long as the user has another part, so
 * nothing has to be stored again. `isTold` if the user knows already: the whole order was taken away earlier, and has come back
 * with another part for the user.
 */
async function tellOwner(id: string, entries: Entry[], isTold = false): Promise<void> {
  const user = store.getState().app.user.Email;
  const own = entries.find(({ pool, key }) => pool === 'WorkOrderSchedulingAssignment' && key === id);
  if (!own || own.record.UserId !== user) return;
  const held = await Api.getOrThrow('WorkOrderSchedulingAssignment', id);
  if (!held?.UserId || held.UserId === user) return;
  if (!isTold) tell(entries);
  own.record = held as StoredRecord;
}

/** Tells the user that the order has just been taken away. */
function tell(entries: Entry[]) {
  const order = entries.find(({ pool }) => pool === 'WorkOrder')?.record as RecordOf<'WorkOrder'> | undefined;
  const t = getGlobalT();
  dialogs.showModal({
    title: order?.Title || t('screens:OrderDetails.navHeader'),
    showClose: true,
    children: t('notifications:workOrder.takenAway'),
  });
}

/**
 * Removes what is kept of orders that the user has left. If the office has given an order back, the download has brought all
 * of its records but pictures. What is still marked then has been deleted meanwhile.
 */
async function dropLeft(work: Work): Promise<void> {
  const taken = await readTaken();
  // The order of an assignment that isn't on the device is unknown. An empty id would match all records without an order.
  const toOwners = ([id, entries]: [string, Entry[]]) =>
    [id, entries.find(({ key }) => key === id)?.record.OrderId].filter(Boolean);
  const inWork = Object.entries(work);
  const withdrawn = inWork.filter(([id]) => id in taken).flatMap(toOwners);
  const withPictures = inWork.flatMap(toOwners);
  const left = RelevantPoolNamesArray.map(async (pool): Promise<Change[]> => {
    const owners = pool === 'Attachment' ? withPictures : withdrawn;
    const columns = columnsOf(pool);
    const query = { selection: 'Source = ?', selectionArgs: [KEPT], columns, deleted: true };
    const kept = columns.length ? await Api.getOrThrow(pool, query) : new Map<string, StoredRecord>();
    return (
      [...kept]
        .filter(([, record]) => !columns.some(column => owners.includes((record as StoredRecord)[column])))
        // A download may have brought it back by now.
        .map(([key]) => ({
          place: { pool, key },
          apply: held => (isMarked(held as object) ? uncover(held) : held),
        }))
    );
  });
  await save((await Promise.all(left)).flat());
}
