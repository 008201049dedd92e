import { Integration } from '~/core/integration';
import { isOnline } from '~/core/network';
import { showFailure } from '~/core/showFailure';
import { type RootState, store } from '~/core/store';
import { Sync } from '~/core/sync';
import { IntegrationName, MobileStatuses } from '~/schema';
import { selectOrder } from './orders';
import { selectWosa } from './workOrderSchedulingAssignment';

/** Whether this status change takes a pool order. That needs the cloud, which must agree and sends further data. */
export const selectTakesPoolOrder = (state: RootState, assignmentId: string, status: MobileStatuses) => {
  const { OrderId } = selectWosa(state, assignmentId);
  return status === MobileStatuses.IN_PROGRESS && Boolean(OrderId && selectOrder(state, OrderId).IsPoolOrder);
};

/**
 * Assigns a pool order to the user in the cloud, and downloads the records that belong to it. This can take minutes, so
 * a refusal is only shown if `isWanted` still answers true.
 */
export async function takePoolOrder(assignmentId: string, isWanted = () => true): Promise<void> {
  const { workOrderSchedulingAssignment, orders, tasks } = store.dispatch;
  const payload = { wosaId: assignmentId, email: store.getState().app.user.Email };
  await Integration.call(IntegrationName.INITIALIZE_POOL_ORDER_TRANSACTIONAL_DATA, payload).catch(
    async failure => {
      const hasConnection = await isOnline();
      // Shows the cloud's reason, such as that somebody else has taken the order.
      if (isWanted()) hasConnection ? showFailure(failure) : Sync.showOffline();
      throw failure;
    },
  );
  await Sync.download();
  await workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments();
  await orders.getOrders();
  await tasks.getTasks();
}
