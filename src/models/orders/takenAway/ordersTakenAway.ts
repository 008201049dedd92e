import { Api, type Change, isDeleted, isFromCloud, isKept, KEPT, save, variableOf } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import type { RecordOf } from '~/schema';
import { findInWork } from '../inWork/ordersInWork';

/**
 * The assignments that the office has taken away while the user worked on their orders, each with whether the user has been
 * told. The kept records alone don't tell: an assignment to which the user adds a task is no longer one of them, and neither is
 * the order if the user has another assignment of it.
 */
type TakenAway = Record<string, boolean>;

const variable = () => `taken~${store.getState().app.user.Email}`;

export async function readTakenAway(): Promise<TakenAway> {
  const listed = await GlobalContext.readOrThrow<TakenAway>(variable());
  if (listed) return listed;
  // The list can be lost with a damaged database. The kept records are in another one.
  const query = { selection: 'Source = ?', selectionArgs: [KEPT] };
  const kept = await Api.getOrThrow('WorkOrderSchedulingAssignment', query);
  return Object.fromEntries([...kept.keys()].map(id => [id, true]));
}

/** The change that stores the list. Store it together with the restored records. */
export const takenAwayChangeOf = (takenAway: TakenAway): Change => variableOf(variable(), takenAway);

/** Whether the assignment is no longer the user's, and only stays until the user has left its order. */
export const isTakenAway = async ({
  WorkOrderSchedulingAssignmentId: id = '',
}: RecordOf<'WorkOrderSchedulingAssignment'>): Promise<boolean> => id in (await readTakenAway());

/** Whose the order of an assignment is: the user's, nobody's, or somebody else's. After a download, call `updateTakenAway` before. */
export async function findOwner(id: string): Promise<'user' | 'nobody' | 'other'> {
  const assignment = await Api.getOrThrow('WorkOrderSchedulingAssignment', id);
  if (!assignment || isDeleted(assignment) || (await isTakenAway(assignment))) return 'other';
  const order = await Api.getOrThrow('WorkOrder', assignment.OrderId ?? '');
  if (order?.IsPoolOrder) return 'nobody';
  return assignment.UserId === store.getState().app.user.Email ? 'user' : 'other';
}

/**
 * Takes the assignments off the list that the office has given back, and those that were removed with their order. Those in work
 * stay listed: if one is missing, it is about to be restored.
 */
export async function updateTakenAway(): Promise<void> {
  const listed = Object.entries(await readTakenAway());
  if (!listed.length) return;
  const inWork = await findInWork();
  const isStillAway = async (id: string) => {
    const assignment = await Api.getOrThrow('WorkOrderSchedulingAssignment', id);
    if (!assignment || isDeleted(assignment)) return inWork.includes(id);
    const order = await Api.getOrThrow('WorkOrder', assignment.OrderId ?? '');
    // An assignment to which the user has added a task is still the one that was taken away.
    return !order || isDeleted(order) || isKept(order) || !isFromCloud(assignment);
  };
  const found = await Promise.all(listed.map(async entry => ((await isStillAway(entry[0])) ? [entry] : [])));
  const next = found.flat();
  if (next.length < listed.length) await save([takenAwayChangeOf(Object.fromEntries(next))]);
}
