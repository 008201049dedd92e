import { Api, type Change, KEPT, RelevantPoolNamesArray, save, sourceOf, whereIn } from '~/core/api';
import { inTurns } from '~/core/async';
import { dialogs } from '~/core/dialogs';
import { GlobalContext } from '~/core/globalContext';
import { mapValues } from '~/core/helpers/lists';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { perSession, type StoredRecord } from '~/platform';
import { type PoolName, type RecordOf, schema } from '~/schema';
import { bringStatusesBack } from './keptStatuses';
import { findWork } from './ordersInWork';

// The office can give an order to somebody else or delete it while a technician works on it. The next download then removes
// it from the device. So each download first notes the orders in work, and stores them again afterwards. These records have a
// source of their own: the cloud never gets them, and they go as soon as the technician has left the order or it comes back.

interface Entry {
  pool: PoolName;
  key: string;
  record: StoredRecord;
}

/** All records of the orders in work, by assignment. */
type Work = Record<string, Entry[]>;

/** What the running downloads must not take away. Undefined until the start has looked for a note of the last run. */
const noted = perSession((): { work?: Work; downloads: number } => ({ downloads: 0 }));

const variable = () => `work~${store.getState().app.user.Email}`;

const isKeptRecord = (record?: object) => sourceOf(record) === KEPT;

/**
 * Whether the order is no longer the user's, and only stays until the user has left it. An added task takes the mark off the
 * assignment, which has to be sent, but not off its order.
 */
export const isKept = async (assignment: RecordOf<'WorkOrderSchedulingAssignment'>): Promise<boolean> =>
  isKeptRecord(assignment) || isKeptRecord(await Api.getOrThrow('WorkOrder', assignment.OrderId ?? ''));

/**
 * The stamp with which a status of a kept order stays on the device. Tasks get the one of their assignment, which is later than
 * the last status even if the device's clock is slow.
 */
export const keptStamp = (TempId: string, stamp: RecordOf<'Status'>['ChangeControl']) => ({
  ...stamp,
  TempId,
  Source: KEPT,
});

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

/** Call this before a reload. A download may be under way, or the app may have been closed during one. */
export const restoreEarlierWork = (): Promise<unknown> => inTurn(restoreTaken);

async function takeNote(): Promise<void> {
  const earlier = await restoreTaken();
  const ids = await findWork();
  const lists = await Promise.all(ids.map(id => readRecords(id)));
  const work = Object.fromEntries(ids.map((id, index) => [id, join(earlier[id], lists[index])]));
  await dropLeft(work);
  noted().work = work;
  // Without this note the order would only be lost if the app is closed during the download. Pictures are too large.
  const withoutPictures = mapValues(work, entries => entries.filter(({ pool }) => pool !== 'Attachment'));
  if (ids.length) await GlobalContext.write(variable(), withoutPictures);
  else await GlobalContext.clear(variable());
}

/** While another download runs, it may have taken some of the records away again. */
const join = (earlier: Entry[] = [], present: Entry[] = []) => [
  ...new Map([...earlier, ...present].map(entry => [`${entry.pool} ${entry.key}`, entry])).values(),
];

/** Stores the noted orders again that a download has taken away. Answers the note, which lasts as long as a download runs. */
async function restoreTaken(): Promise<Work> {
  await bringStatusesBack(isBack);
  const own = noted();
  own.work ??= (await GlobalContext.readOrThrow<Work>(variable())) ?? {};
  const all = own.work;
  if (!Object.keys(all).length) return all;
  // An order that the user has left meanwhile must not come back.
  const inWork = (await findWork()).filter(id => all[id]);
  const work = Object.fromEntries(inWork.map(id => [id, all[id] ?? []]));
  for (const [id, entries] of Object.entries(work)) {
    const state = await findState(id, entries);
    // Of an order that is already kept, the download removes what was sent since.
    if (state !== 'own') await save(entries.map(restorationOf));
    if (state === 'taken') tell(entries);
  }
  own.work = own.downloads ? work : {};
  if (!own.downloads) await GlobalContext.clear(variable());
  return own.work;
}

/** Whether the office has given a withdrawn order back. */
async function isBack(assignmentId: string): Promise<boolean> {
  const assignment = await Api.getOrThrow('WorkOrderSchedulingAssignment', assignmentId);
  const order = assignment && (await Api.getOrThrow('WorkOrder', assignment.OrderId ?? ''));
  return Boolean(order) && ![assignment, order].some(isKeptRecord);
}

/**
 * Whether a noted order is still the user's, has just been taken away, or is already kept. If the user has added a task, the
 * download leaves the assignment there and only removes the order.
 */
async function findState(id: string, entries: Entry[]): Promise<'own' | 'taken' | 'kept'> {
  const { isSynced } = store.getState().app;
  const owners = entries.filter(({ pool, key, record }) =>
    // All orders are missing while their pool is being filled again.
    pool === 'WorkOrder'
      ? isSynced && key === record.OrderId
      : pool === 'WorkOrderSchedulingAssignment' && key === id,
  );
  const found = await Promise.all(owners.map(({ pool, key }) => Api.getOrThrow(pool, key)));
  if (found.some(isKeptRecord)) return 'kept';
  if (found.every(Boolean)) return 'own';
  return isWithdrawn(entries) ? 'kept' : 'taken';
}

/** Whether the order was already kept when these records were noted. Its pictures can still be marked after it has come back. */
const isWithdrawn = (entries: Entry[]) =>
  entries.some(
    ({ pool, record }) =>
      (pool === 'WorkOrder' || pool === 'WorkOrderSchedulingAssignment') && isKeptRecord(record),
  );

/** Stores a record again, unless it is still there. */
const restorationOf = ({ pool, key, record }: Entry): Change => ({
  place: { pool, key },
  apply: held =>
    held ?? { ...record, ChangeControl: { ...(record.ChangeControl as StoredRecord), Source: KEPT } },
});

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

/** A record can only be found by its order or assignment if its table has one of these columns. */
export const ownerColumns = ['WorkOrderSchedulingAssignmentId', 'OrderId', 'ObjectId'];

const columnsOf = (pool: PoolName) =>
  schema[pool].columns.map(({ name }) => name).filter(name => ownerColumns.includes(name));

/** The records that belong to an assignment or its order, also the deleted ones: they must not come back. */
async function readRecords(assignmentId: string): Promise<Entry[]> {
  const assignment = await Api.getOrThrow('WorkOrderSchedulingAssignment', assignmentId);
  if (!assignment) return [];
  const owners = [assignmentId, assignment.OrderId ?? ''];
  // Pictures take much memory, and leave the device with a later download than their order. So only those of kept orders can
  // go.
  const hasPictures = await isKept(assignment);
  const pools = RelevantPoolNamesArray.filter(pool => pool !== 'Attachment' || hasPictures);
  const found = pools.map(async pool => {
    const columns = columnsOf(pool);
    if (!columns.length) return [];
    const conditions = columns.map(column => whereIn(column, owners));
    const records = await Api.getOrThrow(pool, {
      selection: conditions.map(({ selection }) => selection).join(' OR '),
      selectionArgs: conditions.flatMap(({ selectionArgs }) => selectionArgs),
      deleted: true,
    });
    return Array.from(records, ([key, record]) => ({ pool, key, record: record as StoredRecord }));
  });
  return (await Promise.all(found)).flat();
}

/**
 * Removes what is kept of orders that the user has left. If the office has given an order back, the download has brought all
 * of its records but pictures. What is still marked then has been deleted meanwhile.
 */
async function dropLeft(work: Work): Promise<void> {
  const toOwners = ([id, entries]: [string, Entry[]]) => [
    id,
    entries.find(({ key }) => key === id)?.record.OrderId,
  ];
  const inWork = Object.entries(work);
  const withdrawn = inWork.filter(([, entries]) => !entries.length || isWithdrawn(entries)).flatMap(toOwners);
  const withPictures = inWork.flatMap(toOwners);
  const left = RelevantPoolNamesArray.map(async (pool): Promise<Change[]> => {
    const owners = pool === 'Attachment' ? withPictures : withdrawn;
    const columns = columnsOf(pool);
    const query = { selection: 'Source = ?', selectionArgs: [KEPT], columns, deleted: true };
    const kept = columns.length ? await Api.getOrThrow(pool, query) : new Map<string, StoredRecord>();
    return [...kept]
      .filter(([, record]) => !columns.some(column => owners.includes((record as StoredRecord)[column])))
      .map(([key]) => ({ place: { pool, key }, apply: () => undefined }));
  });
  await save((await Promise.all(left)).flat());
}
