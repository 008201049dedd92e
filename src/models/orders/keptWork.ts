import { Api, type Change, RelevantPoolNamesArray, save, variableOf, whereIn } from '~/core/api';
import { oneAtATime } from '~/core/async';
import { dialogs } from '~/core/dialogs';
import { GlobalContext } from '~/core/globalContext';
import { distinct } from '~/core/helpers/lists';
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

/** With the pictures, which are too large to be stored with each download. Undefined until the start has looked for a note. */
const noted = perSession((): { work?: Work } => ({}));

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

/** Stores the orders again that an earlier run of the app has noted, if it was closed during a download. */
export const restoreEarlierWork = oneAtATime(async (): Promise<void> => {
  if (noted().work) return;
  await restoreWork();
  noted().work ??= {};
});

/** Call this before each download. */
export async function noteWork(): Promise<void> {
  await restoreEarlierWork();
  const ids = await findWork();
  await dropLeft(ids);
  const lists = await Promise.all(ids.map(readRecords));
  const work = Object.fromEntries(ids.map((id, index) => [id, lists[index] ?? []]));
  noted().work = work;
  if (!ids.length) return;
  const withoutPictures = Object.entries(work).map(([id, entries]) => [
    id,
    entries.filter(({ pool }) => pool !== 'Attachment'),
  ]);
  // Without this note the order would only be lost if the app is closed during the download.
  await GlobalContext.write(variable(), Object.fromEntries(withoutPictures));
}

/** Call this after each download. */
export async function restoreWork(): Promise<void> {
  const work = noted().work ?? (await GlobalContext.readOrThrow<Work>(variable())) ?? {};
  const ids = Object.keys(work);
  if (!ids.length) return;
  const found = await Api.getOrThrow(
    'WorkOrderSchedulingAssignment',
    whereIn('WorkOrderSchedulingAssignmentId', ids),
  );
  // Of an order that is already kept, the download removes what was sent since. It is the user's again if the cloud has
  // brought its assignment.
  const lost = ids.filter(id => work[id]?.length && (!found.has(id) || isKeptRecord(found.get(id))));
  if (lost.length)
    await save([...lost.flatMap(id => (work[id] ?? []).map(keep)), variableOf(variable(), undefined)]);
  else await GlobalContext.clear(variable());
  noted().work = {};
  for (const id of lost) tell(work[id] ?? []);
}

/** Stores a record again, unless the download has brought it. */
const keep = ({ pool, key, record }: Entry): Change => ({
  place: { pool, key },
  apply: held =>
    held ?? { ...record, ChangeControl: { ...(record.ChangeControl as StoredRecord), Source: KEPT } },
});

/** Tells the user once, when the order has just been taken away. */
function tell(entries: Entry[]) {
  if (entries.some(({ record }) => isKeptRecord(record))) return;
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

const ownerColumns = ['WorkOrderSchedulingAssignmentId', 'OrderId', 'ObjectId'];

/** The records that belong to an assignment or its order. */
async function readRecords(assignmentId: string): Promise<Entry[]> {
  const assignment = await Api.getOrThrow('WorkOrderSchedulingAssignment', assignmentId);
  if (!assignment) return [];
  const owners = [assignmentId, assignment.OrderId ?? ''];
  const found = RelevantPoolNamesArray.map(async pool => {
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
  const entries = (await Promise.all(left.map(readRecords))).flat();
  await save(
    entries
      .filter(({ record }) => isKeptRecord(record))
      .map(({ pool, key }) => ({ place: { pool, key }, apply: () => undefined })),
  );
}
