import { Api, type Change, isDeleted, isFromCloud, KEPT, save, sourceOf, variableOf } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import type { RecordOf } from '~/schema';
import { findWork } from '../inWork/ordersInWork';

/**
 * The assignments that the office has taken away while the user worked on their orders, each with whether the user has been
 * told. The marks of the records aren't enough: an added task takes the mark off the assignment, and the order has none if the
 * user has another assignment of it.
 */
type Taken = Record<string, boolean>;

const variable = () => `taken~${store.getState().app.user.Email}`;

export async function readTaken(): Promise<Taken> {
  const listed = await GlobalContext.readOrThrow<Taken>(variable());
  if (listed) return listed;
  // The list can be lost with a damaged database. The marks of the records are in another one.
  const query = { selection: 'Source = ?', selectionArgs: [KEPT] };
  const marked = await Api.getOrThrow('WorkOrderSchedulingAssignment', query);
  return Object.fromEntries([...marked.keys()].map(id => [id, true]));
}

/** The change that stores the list. Store it together with the records that keep the orders on the device. */
export const takenChangeOf = (taken: Taken): Change => variableOf(variable(), taken);

/** Whether the record is one that `restore.ts` has stored again. */
export const isMarked = (record?: object) => sourceOf(record) === KEPT;

/** Whether the assignment is no longer the user's, and only stays until the user has left its order. */
export const isKept = async ({
  WorkOrderSchedulingAssignmentId: id = '',
}: RecordOf<'WorkOrderSchedulingAssignment'>): Promise<boolean> => id in (await readTaken());

/** Whose the order of an assignment is: the user's, nobody's, or somebody else's. After a download, call `unlistReturned` before. */
export async function findOwner(id: string): Promise<'user' | 'nobody' | 'other'> {
  const assignment = await Api.getOrThrow('WorkOrderSchedulingAssignment', id);
  if (!assignment || isDeleted(assignment) || (await isKept(assignment))) return 'other';
  const order = await Api.getOrThrow('WorkOrder', assignment.OrderId ?? '');
  if (order?.IsPoolOrder) return 'nobody';
  return assignment.UserId === store.getState().app.user.Email ? 'user' : 'other';
}

/**
 * Takes the assignments off the list that a download has brought back, and those that have left the device with their order.
 * Those in work stay listed: if one is missing, it is about to be stored again.
 */
export async function unlistReturned(): Promise<void> {
  const taken = Object.entries(await readTaken());
  if (!taken.length) return;
  const inWork = await findWork();
  const isStillTaken = async (id: string) => {
    const assignment = await Api.getOrThrow('WorkOrderSchedulingAssignment', id);
    if (!assignment || isDeleted(assignment)) return inWork.includes(id);
    const order = await Api.getOrThrow('WorkOrder', assignment.OrderId ?? '');
    // An assignment to which the user has added a task is still the one that was taken away.
    return !order || isDeleted(order) || isMarked(order) || !isFromCloud(assignment);
  };
  const found = await Promise.all(taken.map(async entry => ((await isStillTaken(entry[0])) ? [entry] : [])));
  const left = found.flat();
  if (left.length < taken.length) await save([takenChangeOf(Object.fromEntries(left))]);
}
