import { Api, whereIn } from '~/core/api';
import { distinct } from '~/core/helpers/lists';
import { store } from '~/core/store';
import { MobileStatuses, type RecordOf } from '~/schema';
import type { DocumentContainer } from './documents';

/** The ids of the order itself, of its ticket and of its assets. */
const ownersOf = ({ OrderId, TicketId, AssetId, AssetLocationId, AssetList = [] }: RecordOf<'WorkOrder'>) =>
  distinct([OrderId, TicketId, AssetId, AssetLocationId, ...AssetList.map(entry => entry.AssetId)]);

/** The documents that belong to this order, and to none of the others that are still to be done. */
export async function readDocumentsOnlyFor(orderId: string) {
  const { orders, status, workOrderSchedulingAssignment } = store.getState();
  const isOpen = ({ WorkOrderSchedulingAssignmentId = '' }: RecordOf<'WorkOrderSchedulingAssignment'>) =>
    status[WorkOrderSchedulingAssignmentId]?.MobileStatus !== MobileStatuses.FINISHED;
  const open = Object.values(workOrderSchedulingAssignment.byId).filter(isOpen);
  const needed = new Set(open.flatMap(({ OrderId = '' }) => ownersOf(orders.byId[OrderId] ?? {})));
  const owners = ownersOf(orders.byId[orderId] ?? {}).filter(id => !needed.has(id));
  if (!owners.length) return [];

  const containers: DocumentContainer[] = ['WorkOrderAttachment', 'TicketAttachment', 'AssetAttachment'];
  const found = await Promise.all(
    containers.map(async container => {
      const documents = (await Api.get(container, whereIn('ObjectId', owners))) ?? [];
      return Array.from(documents, ([, document]) => ({ container, document }));
    }),
  );
  return found.flat();
}
