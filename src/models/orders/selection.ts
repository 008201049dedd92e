import { logFailure } from '~/core/log';
import { store } from '~/core/store';

/** Selects an assignment and its order. Without an id nothing is selected. */
export function setSelection(assignmentId = ''): void {
  const { orders, workOrderSchedulingAssignment } = store.dispatch;
  const { byId, selectedId } = store.getState().workOrderSchedulingAssignment;
  orders.setSelectedId(byId[assignmentId]?.OrderId ?? '');
  workOrderSchedulingAssignment.setSelectedId(assignmentId);
  if (selectedId && selectedId !== assignmentId)
    orders.leave(selectedId).catch(cause => logFailure('Cannot leave an order: ', cause));
  // A download that is under way has noted only what was open before, and may remove this order.
  if (assignmentId) orders.renewNote().catch(cause => logFailure('Cannot note the opened order: ', cause));
}
