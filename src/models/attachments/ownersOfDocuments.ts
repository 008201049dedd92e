import { distinct } from '~/core/helpers/lists';
import { store } from '~/core/store';
import { MobileStatuses, type RecordOf } from '~/schema';
import type { DocumentContainer } from './documents';

type Order = RecordOf<'WorkOrder'>;

/** The ids of the order itself, of its ticket and of its assets, by the pools with their documents. */
const owners: Record<DocumentContainer, (order: Order) => (string | undefined)[]> = {
  WorkOrderAttachment: ({ OrderId }) => [OrderId],
  TicketAttachment: ({ TicketId }) => [TicketId],
  AssetAttachment: ({ AssetId, AssetLocationId, AssetList = [] }) => [
    AssetId,
    AssetLocationId,
    ...AssetList.map(entry => entry.AssetId),
  ],
};

/** Whose documents only this order needs, and none of the others that are still to be done. */
export function findOwnersOnlyOf(orderId: string) {
  const { orders, status, workOrderSchedulingAssignment } = store.getState();
  const isOpen = ({ WorkOrderSchedulingAssignmentId = '' }: RecordOf<'WorkOrderSchedulingAssignment'>) =>
    status[WorkOrderSchedulingAssignmentId]?.MobileStatus !== MobileStatuses.FINISHED;
  const open = Object.values(workOrderSchedulingAssignment.byId).filter(isOpen);
  const others = open.map(({ OrderId = '' }) => orders.byId[OrderId] ?? {});

  const containers = Object.keys(owners) as DocumentContainer[];
  return containers.map(container => {
    const needed = new Set(others.flatMap(owners[container]));
    const ids = distinct(owners[container](orders.byId[orderId] ?? {})).filter(id => !needed.has(id));
    return { container, ids };
  });
}
