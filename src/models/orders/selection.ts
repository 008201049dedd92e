import { store } from '~/core/store';

/** Selects an assignment and its order. Without an id nothing is selected. */
export function setSelection(assignmentId = ''): void {
  const { orders, workOrderSchedulingAssignment } = store.dispatch;
  const { byId } = store.getState().workOrderSchedulingAssignment;
  orders.setSelectedId(byId[assignmentId]?.OrderId ?? '');
  workOrderSchedulingAssignment.setSelectedId(assignmentId);
}
