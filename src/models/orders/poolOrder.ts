import { Integration } from '~/core/integration';
import { showFailure } from '~/core/showFailure';
import { type RootState, store } from '~/core/store';
import { Sync } from '~/core/sync';
import { IntegrationName, MobileStatuses } from '~/schema';
import { selectOrder } from './orders';
import { selectWosa } from './workOrderSchedulingAssignment';

/** Work on a pool order begins with the consent of the cloud, and with data that only this brings to the device. */
export const selectIsForTheTaking = (state: RootState, assignmentId: string, status: MobileStatuses) => {
  const { OrderId } = selectWosa(state, assignmentId);
  return status === MobileStatuses.IN_PROGRESS && Boolean(OrderId && selectOrder(state, OrderId).IsPoolOrder);
};

/**
 * Has the cloud give a pool order to the user, and fetches what belongs to it. That can take minutes: a refusal is shown
 * only to who still wants to know.
 */
export async function takePoolOrder(assignmentId: string, isWanted = () => true): Promise<void> {
  const { workOrderSchedulingAssignment, orders, tasks } = store.dispatch;
  const payload = { wosaId: assignmentId, email: store.getState().app.user.Email };
  await Integration.call(IntegrationName.INITIALIZE_POOL_ORDER_TRANSACTIONAL_DATA, payload).catch(failure => {
    // The cloud's own words: somebody else may have been faster.
    if (isWanted()) showFailure(failure);
    throw failure;
  });
  await Sync.download();
  await workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments();
  await orders.getOrders();
  await tasks.getTasks();
}
