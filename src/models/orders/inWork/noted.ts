import { Api, notOf, whereIn } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { mapValues } from '~/core/helpers/lists';
import { store } from '~/core/store';
import type { StoredRecord } from '~/platform';
import { type PoolName, type RecordOf, RelevantPoolNamesArray, schema } from '~/schema';

/** A record of an order in work, as it was before a download. */
export interface NotedRecord {
  pool: PoolName;
  key: string;
  record: StoredRecord;
}

/** All records of the orders in work, by assignment. */
export type Noted = Record<string, NotedRecord[]>;

const variable = (user = store.getState().app.user.Email) => `work~${user}`;

/** The note of the last run of the app, if that was closed during a download. */
export const readNote = (user?: string) => GlobalContext.readOrThrow<Noted>(variable(user));

/** If the app is closed during a download, the next start needs the note, and so does the next login. Pictures are too large. */
export function writeNote(noted: Noted): Promise<boolean> {
  const withoutPictures = mapValues(noted, entries => entries.filter(({ pool }) => pool !== 'Attachment'));
  return Object.keys(noted).length
    ? GlobalContext.write(variable(), withoutPictures)
    : GlobalContext.clear(variable());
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
  // Pictures take much memory, and go with a later download than their order. So they are only noted once that was taken away.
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
