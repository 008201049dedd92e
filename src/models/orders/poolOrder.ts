import { save } from '~/core/api';
import { Integration, isRefusal } from '~/core/integration';
import { isOnline } from '~/core/network';
import { orReport } from '~/core/report';
import { showFailure } from '~/core/showFailure';
import { type RootState, store } from '~/core/store';
import { Sync } from '~/core/sync';
import { IntegrationName, MobileStatuses } from '~/schema';
import { forgetAsked, tellAssigned, tellOfOrder, whileAsked } from './askedOrders';
import { forgetStatuses, keptChangeOf } from './keptStatuses';
import { selectOrder } from './orders';
import { findOwner } from './takenAway';
import { selectWosa } from './workOrderSchedulingAssignment';

/** Whether this status change takes a pool order. That needs the cloud, which must agree and sends further data. */
export const selectTakesPoolOrder = (state: RootState, assignmentId: string, status: MobileStatuses) => {
  const { OrderId } = selectWosa(state, assignmentId);
  return status === MobileStatuses.IN_PROGRESS && Boolean(OrderId && selectOrder(state, OrderId).IsPoolOrder);
};

/**
 * Assigns a pool order to the user in the cloud, and downloads the records that belong to it. This can take minutes, so
 * a refusal is only shown if `isWanted` still answers true. A user who no longer waits for the order is told that it is
 * theirs.
 */
export async function takePoolOrder(assignmentId: string, isWanted = () => true): Promise<void> {
  if (!(await isOnline())) {
    if (isWanted()) Sync.showOffline();
    throw new Error('Only the cloud can assign a pool order.');
  }
  const forgotten = await orReport(forgetStatuses(assignmentId));
  await whileAsked(assignmentId, wasAsked => take(assignmentId, isWanted, wasAsked)).catch(async failure => {
    // Somebody else has taken it, and may not keep it.
    if (isRefusal(failure)) await save(forgotten.map(keptChangeOf));
    throw failure;
  });
  if (isWanted()) await forgetAsked([assignmentId]);
  else await tellAssigned();
}

async function take(wosaId: string, isWanted: () => boolean, wasAsked: boolean) {
  const payload = { wosaId, email: store.getState().app.user.Email };
  let failure: unknown;
  try {
    await Integration.change(IntegrationName.INITIALIZE_POOL_ORDER_TRANSACTIONAL_DATA, payload);
  } catch (cause) {
    failure = cause;
  }
  // If an answer is missing, only the records tell whose the order is. A refusal can then mean that it is the user's already.
  const isRefused = isRefusal(failure) && !wasAsked;
  if (isRefused) await forgetAsked([wosaId]);
  else await download(wosaId, isWanted);
  const owner = isRefused ? 'other' : await findOwner(wosaId);
  if (!failure || owner === 'user') return;
  if (isWanted()) {
    if (owner === 'other' && !isRefusal(failure)) tellOfOrder(wosaId, 'notifications:workOrder.takenAway');
    // Shows the cloud's reason, such as that somebody else has taken the order.
    else showFailure(failure);
  }
  throw failure;
}

async function download(wosaId: string, isWanted: () => boolean) {
  const { workOrderSchedulingAssignment, orders, tasks } = store.dispatch;
  try {
    await Sync.download(false);
  } catch (failure) {
    if (isWanted()) tellOfOrder(wosaId, 'notifications:workOrder.unanswered');
    throw failure;
  }
  await workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments();
  await orders.getOrders();
  await tasks.getTasks();
}
