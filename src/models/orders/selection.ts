import { store } from '~/core/store';

/** Makes an assignment the open one, and its order with it. Without an id none is open any more. */
export function setSelection(assignmentId = ''): void {
  const { orders, workOrderSchedulingAssignment } = store.dispatch;
  const { byId } = store.getState().workOrderSchedulingAssignment;
  orders.setSelectedId(byId[assignmentId]?.OrderId ?? '');
  workOrderSchedulingAssignment.setSelectedId(assignmentId);
}
