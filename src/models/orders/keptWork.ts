import { Api, type Change, RelevantPoolNamesArray, save, whereIn } from '~/core/api';
import { inTurns } from '~/core/async';
import { dialogs } from '~/core/dialogs';
import { GlobalContext } from '~/core/globalContext';
import { distinct, mapValues } from '~/core/helpers/lists';
import { store } from '~/core/store';
import { getGlobalT } from '~/i18n';
import { perSession, type StoredRecord } from '~/platform';
import { MobileStatuses, type PoolName, type RecordOf, schema } from '~/schema';
import { readTimer } from './storedTimer';
import { isActivity } from './time';

/**
 * The office can give an order to somebody else or delete it while a technician works on it. The next download then
 * removes it from the device. So each download first notes the orders in work, and stores them again afterwards. These
 * records have a source of their own: the cloud never gets them, and they go as soon as the technician has left the order.
 */
const KEPT = 'KEPT';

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

const isKeptRecord = (record?: StoredRecord | RecordOf<'Status'>) =>
  (record?.ChangeControl as { Source?: string } | undefined)?.Source === KEPT;

/** Whether the order is no longer the user's, and only stays until the user has left it. */
export const isKept = (assignment: RecordOf<'WorkOrderSchedulingAssignment'>) => isKeptRecord(assignment);

/** The stamp with which a change of a kept order stays on the device. */
export const keptStamp = (id: string, stamp: RecordOf<'Status'>['ChangeControl']) => ({
  ...(stamp ?? Api.getChangeControlData(id)),
  Source: KEPT,
});

const inTurn = inTurns();

/** Call this before each download. Others may still be under way. */
export const noteWork = (): Promise<void> =>
  inTurn(async () => {
    const earlier = await restoreTaken();
    const ids = await findWork();
    await dropLeft(ids);
    const lists = await Promise.all(ids.map(id => readRecords(id)));
    const work = Object.fromEntries(ids.map((id, index) => [id, join(earlier[id], lists[index])]));
    const own = noted();
    own.work = work;
    own.downloads++;
    if (!ids.length) return;
    // Without this note the order would only be lost if the app is closed during the download. Pictures are too large.
    const withoutPictures = mapValues(work, entries => entries.filter(({ pool }) => pool !== 'Attachment'));
    await GlobalContext.write(variable(), withoutPictures);
  });

/** While another download runs, it may have taken some of the records away again. */
const join = (earlier: Entry[] = [], present: Entry[] = []) => [
  ...new Map([...earlier, ...present].map(entry => [`${entry.pool} ${entry.key}`, entry])).values(),
];

/** Call this after each download. */
export const restoreWork = (): Promise<void> =>
  inTurn(async () => {
    noted().downloads--;
    await restoreTaken();
  });

/** Call this before a reload. A download may be under way, or the app may have been closed during one. */
export const restoreEarlierWork = (): Promise<unknown> => inTurn(restoreTaken);

/** Stores the noted orders again that a download has taken away. Answers the note, which lasts as long as a download runs. */
async function restoreTaken(): Promise<Work> {
  const own = noted();
  own.work ??= (await GlobalContext.readOrThrow<Work>(variable())) ?? {};
  const { work } = own;
  const ids = Object.keys(work);
  if (!ids.length) return work;
  const found = await Api.getOrThrow(
    'WorkOrderSchedulingAssignment',
    whereIn('WorkOrderSchedulingAssignmentId', ids),
  );
  // Of an order that is already kept, the download removes what was sent since. It is the user's again if the cloud has
  // brought its assignment.
  const lost = ids.filter(id => work[id]?.length && (!found.has(id) || isKeptRecord(found.get(id))));
  const news = lost.filter(id => !found.has(id) && !work[id]?.some(({ record }) => isKeptRecord(record)));
  await save(lost.flatMap(id => (work[id] ?? []).map(restorationOf)));
  for (const id of news) tell(work[id] ?? []);
  if (own.downloads) return work;
  own.work = {};
  await GlobalContext.clear(variable());
  return own.work;
}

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

/** The assignments on which the user works: the open one, that of the timer, and those whose work the user has begun. */
async function findWork(): Promise<string[]> {
  const { app, workOrderSchedulingAssignment } = store.getState();
  const { selectedId } = workOrderSchedulingAssignment;
  const timer = await readTimer();
  const statuses = await Api.getOrThrow('Status', {
    selection: 'UserId = ? OR StatusId = ?',
    selectionArgs: [app.user.Email ?? '', selectedId],
  });
  const begun = [...statuses.values()].filter(
    ({ ObjectType, MobileStatus, ChangeControl }) =>
      ObjectType === 'WorkOrderSchedulingAssignment' &&
      isActivity(MobileStatus) &&
      ChangeControl?.UserId === app.user.Email,
  );
  // An open order that the user has finished or given back is left.
  const { MobileStatus = MobileStatuses.OPEN } = statuses.get(selectedId) ?? {};
  const isLeft = MobileStatus === MobileStatuses.FINISHED || MobileStatus === MobileStatuses.REJECTED;
  return distinct([isLeft ? '' : selectedId, timer?.wosaId, ...begun.map(({ ObjectId }) => ObjectId)]);
}

/** A record can only be found by its order or assignment if its table has one of these columns. */
export const ownerColumns = ['WorkOrderSchedulingAssignmentId', 'OrderId', 'ObjectId'];

/** The records that belong to an assignment or its order. */
async function readRecords(assignmentId: string): Promise<Entry[]> {
  const assignment = await Api.getOrThrow('WorkOrderSchedulingAssignment', assignmentId);
  if (!assignment) return [];
  const owners = [assignmentId, assignment.OrderId ?? ''];
  // Pictures take much memory, and leave the device with a later download than their order. So only those of kept orders can
  // go.
  const pools = RelevantPoolNamesArray.filter(pool => pool !== 'Attachment' || isKept(assignment));
  const found = pools.map(async pool => {
    const columns = schema[pool].columns.map(({ name }) => name).filter(name => ownerColumns.includes(name));
    if (!columns.length) return [];
    const conditions = columns.map(column => whereIn(column, owners));
    const records = await Api.getOrThrow(pool, {
      selection: conditions.map(({ selection }) => selection).join(' OR '),
      selectionArgs: conditions.flatMap(({ selectionArgs }) => selectionArgs),
    });
    return Array.from(records, ([key, record]) => ({ pool, key, record: record as StoredRecord }));
  });
  return (await Promise.all(found)).flat();
}

/** Removes the kept orders that the user has left. What wasn't sent yet stays until then. */
async function dropLeft(inWork: string[]): Promise<void> {
  const kept = await Api.getOrThrow('WorkOrderSchedulingAssignment', {
    selection: 'Source = ?',
    selectionArgs: [KEPT],
  });
  const left = [...kept.keys()].filter(id => !inWork.includes(id));
  const entries = (await Promise.all(left.map(id => readRecords(id)))).flat();
  await save(
    entries
      .filter(({ record }) => isKeptRecord(record))
      .map(({ pool, key }) => ({ place: { pool, key }, apply: () => undefined })),
  );
}
