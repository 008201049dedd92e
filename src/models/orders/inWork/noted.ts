import { Api, notOf, RelevantPoolNamesArray, whereIn } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { mapValues } from '~/core/helpers/lists';
import { store } from '~/core/store';
import type { StoredRecord } from '~/platform';
import { type PoolName, type RecordOf, schema } from '~/schema';

/** A record of an order in work, as it was before a download. */
export interface NotedRecord {
  pool: PoolName;
  key: string;
  record: StoredRecord;
}

/** All records of the orders in work, by assignment. */
export type Noted = Record<string, NotedRecord[]>;

const variable = (user = store.getState().app.user.Email) => `work~${user}`;

/** The note that the last run of the app has left, if it was closed during a download. */
export const readNote = (user?: string) => GlobalContext.readOrThrow<Noted>(variable(user));

/** The next start needs the note if the app is closed during the download, and so does the next login. Pictures are too large. */
export async function writeNote(noted: Noted): Promise<void> {
  const withoutPictures = mapValues(noted, entries => entries.filter(({ pool }) => pool !== 'Attachment'));
  if (Object.keys(noted).length) await GlobalContext.write(variable(), withoutPictures);
  else await GlobalContext.clear(variable());
}

/** A record can only be found by its order or assignment if its table has one of these columns. */
export const ownerColumns = ['WorkOrderSchedulingAssignmentId', 'OrderId', 'ObjectId'];

export const ownerColumnsOf = (pool: PoolName) =>
  schema[pool].columns.map(({ name }) => name).filter(name => ownerColumns.includes(name));

/** The records that belong to an assignment or its order, also the deleted ones: they must not come back. */
export async function readRecords(
  assignmentId: string,
  isTakenAway: (assignment: RecordOf<'WorkOrderSchedulingAssignment'>) => Promise<boolean>,
): Promise<NotedRecord[]> {
  const assignment = await Api.getOrThrow('WorkOrderSchedulingAssignment', assignmentId);
  if (!assignment) return [];
  const owners = [assignmentId, assignment.OrderId ?? ''];
  // Pictures take much memory, and leave the device with a later download than their order. So only those of an
  // order that was taken away before can go.
  const hasPictures = await isTakenAway(assignment);
  const pools = RelevantPoolNamesArray.filter(pool => pool !== 'Attachment' || hasPictures);
  const found = pools.map(async pool => {
    const columns = ownerColumnsOf(pool);
    if (!columns.length) return [];
    const conditions = columns.map(column => {
      const { selection, selectionArgs } = whereIn(column, owners);
      // A request can have the same id as the order.
      return {
        selection: column === 'ObjectId' ? `${selection} AND ${notOf('Ticket')}` : selection,
        selectionArgs,
      };
    });
    const records = await Api.getOrThrow(pool, {
      selection: conditions.map(({ selection }) => selection).join(' OR '),
      selectionArgs: conditions.flatMap(({ selectionArgs }) => selectionArgs),
      deleted: true,
    });
    return Array.from(records, ([key, record]) => ({ pool, key, record: record as StoredRecord }));
  });
  return (await Promise.all(found)).flat();
}
