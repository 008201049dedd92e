import { isLeaving } from '~/core/account';
import { Api, type Change, isDeleted, isFromCloud, isKept, KEPT, save } from '~/core/api';
import { dialogs } from '~/core/dialogs';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import type { StoredRecord } from '~/platform';
import type { PoolName, RecordOf } from '~/schema';
import type { Noted, NotedRecord } from '../inWork/noted';
import { findInWork } from '../inWork/ordersInWork';
import { applyKeptStatuses, layOverAgain, uncover } from './keptStatuses';
import { readTakenAway, takenAwayChangeOf, updateTakenAway } from './ordersTakenAway';

/**
 * Restores the noted orders that a download has removed, and tells the user. Answers the records of those that are still in
 * work.
 */
export async function restore(noted: Noted): Promise<Noted> {
  // The statuses come first, since they tell what is in work.
  const covered = Object.values(noted)
    .flat()
    .filter(({ record }) => uncover(record));
  if (covered.length) await save(covered.map(({ key, record }) => layOverAgain(key, record)));
  const earlier = await readTakenAway();
  await updateTakenAway();
  await applyKeptStatuses();
  if (!Object.keys(noted).length) return noted;
  // An order that the user has left meanwhile must not be restored.
  const ids = (await findInWork()).filter(id => noted[id]);
  const inWork = Object.fromEntries(ids.map(id => [id, noted[id] ?? []]));
  // A logout would close the message. So the next login tells.
  const canTell = !isLeaving();
  for (const [id, entries] of Object.entries(inWork)) {
    const listed = await readTakenAway();
    const takenAway = await findTakenAway(entries);
    if (!(id in listed) && !takenAway.includes(id)) {
      if (canTell) await tellOwner(id, entries, earlier[id]);
      continue;
    }
    const next = { ...listed };
    for (const other of [id, ...takenAway]) next[other] ||= canTell;
    // If the user has another part of the order, the cloud still sends it, with the user's edits in it.
    const order = entries.find(isOrder);
    const isStillThere = order && !(await isGone(order));
    const lost = entries.filter(entry => !isStillThere || entry.pool !== 'WorkOrder' || isOrder(entry));
    // Also if this isn't the first time: the download has removed what was recorded there and sent since the last one.
    await save([...lost.map(restorationOf), takenAwayChangeOf(next)]);
    if (canTell && !listed[id]) tell(entries);
  }
  return inWork;
}

/** Whether it is an order itself, and not the copy of one that holds the user's edits. */
const isOrder = ({ pool, key, record }: NotedRecord) => pool === 'WorkOrder' && key === record.OrderId;

/** Whether a record was taken away. If the office has deleted it, it can still be on the device. */
async function isGone({ pool, key }: NotedRecord): Promise<boolean> {
  const held = await Api.getOrThrow(pool, key);
  return !held || isKept(held) || isDeleted(held);
}

/**
 * The noted assignments of an order that the download has taken away. If the user has added a task to one, it is still there, and
 * only its order or its status is missing.
 */
async function findTakenAway(entries: NotedRecord[]): Promise<string[]> {
  const order = entries.find(isOrder);
  const isOrderGone = order && (await isGone(order));
  const isTakenAway = async (entry: NotedRecord) => {
    if (isOrderGone || (await isGone(entry))) return true;
    const status = entries.find(({ pool, key }) => pool === 'Status' && key === entry.key);
    const held = await Api.getOrThrow('WorkOrderSchedulingAssignment', entry.key);
    return Boolean(status && held && !isFromCloud(held) && !(await Api.getOrThrow('Status', entry.key)));
  };
  const assignments = entries.filter(({ pool }) => pool === 'WorkOrderSchedulingAssignment');
  const found = assignments.map(async entry => ((await isTakenAway(entry)) ? entry.key : []));
  return (await Promise.all(found)).flat();
}

/** Restores a record, unless it is still there. Of what belongs to an order, all that somebody has deleted stays deleted. */
const restorationOf = ({ pool, key, record }: NotedRecord): Change => ({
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
 * nothing has to be restored. `isTold` if the user knows already: the whole order was taken away earlier, and was given back with
 * another part for the user.
 */
async function tellOwner(id: string, entries: NotedRecord[], isTold = false): Promise<void> {
  const user = store.getState().app.user.Email;
  const own = entries.find(({ pool, key }) => pool === 'WorkOrderSchedulingAssignment' && key === id);
  if (!own || own.record.UserId !== user) return;
  const held = await Api.getOrThrow('WorkOrderSchedulingAssignment', id);
  if (!held?.UserId || held.UserId === user) return;
  if (!isTold) tell(entries);
  own.record = held as StoredRecord;
}

/** Tells the user that the order has just been taken away. */
function tell(entries: NotedRecord[]) {
  const order = entries.find(({ pool }) => pool === 'WorkOrder')?.record as RecordOf<'WorkOrder'> | undefined;
  const t = getGlobalT();
  dialogs.showModal({
    title: order?.Title || t('screens:OrderDetails.navHeader'),
    showClose: true,
    children: t('notifications:workOrder.takenAway'),
  });
}
