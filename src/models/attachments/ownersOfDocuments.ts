import { Api, whereIn } from '~/core/api';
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

/** The documents that belong to this order, and to none of the others that are still to be done. */
export async function readDocumentsOnlyFor(orderId: string) {
  const { orders, status, workOrderSchedulingAssignment } = store.getState();
  const isOpen = ({ WorkOrderSchedulingAssignmentId = '' }: RecordOf<'WorkOrderSchedulingAssignment'>) =>
    status[WorkOrderSchedulingAssignmentId]?.MobileStatus !== MobileStatuses.FINISHED;
  const open = Object.values(workOrderSchedulingAssignment.byId).filter(isOpen);
  const others = open.map(({ OrderId = '' }) => orders.byId[OrderId] ?? {});

  const containers = Object.keys(owners) as DocumentContainer[];
  const found = await Promise.all(
    containers.map(async container => {
      const needed = new Set(others.flatMap(owners[container]));
      const ids = distinct(owners[container](orders.byId[orderId] ?? {})).filter(id => !needed.has(id));
      const documents = (await Api.get(container, whereIn('ObjectId', ids))) ?? [];
      return Array.from(documents, ([, document]) => ({ container, document }));
    }),
  );
  return found.flat();
}
