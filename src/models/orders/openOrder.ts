import { logFailure } from '~/core/log';
import type { Dispatch } from '~/core/store';
import type { RecordOf } from '~/schema';

/**
 * Loads everything that belongs to an order when it is opened, and again with every reload. So each of these loads
 * always reads its pool and replaces what the store holds. A failed load doesn't stop the others.
 */
export async function loadOpenOrder(
  dispatch: Dispatch,
  { OrderId = '', TicketId = '' }: RecordOf<'WorkOrder'>,
): Promise<void> {
  // Checklists and forms need the assets. By the times, the order's button tells whether its work starts or continues, so
  // they come as early as possible.
  await settle(dispatch.timeConfirmations.getTimeConfirmations(), dispatch.assets.getWorkAssets());
  await settle(
    dispatch.productConfirmations.getProductConfirmations(),
    dispatch.comments.getComments(),
    dispatch.followUpTask.getFollowUpTasks(),
    dispatch.workOrderAttachments.getWorkOrderAttachments(),
    dispatch.attachments.getAttachments(),
    dispatch.documents.getDocuments({ container: 'WorkOrderAttachment', objectId: OrderId }),
    dispatch.checklist.getChecklists(),
    dispatch.checklistData.getChecklistData(),
    dispatch.smartForm.getOrderSmartForm(),
    dispatch.workOrderUpdate.getWorkOrderUpdate(),
    dispatch.tools.getTools(),
    dispatch.status.getPortalStatus(TicketId),
    dispatch.objectRelation.getObjectRelation(OrderId),
    dispatch.assetUpdate.getAssetUpdate(),
    dispatch.measuringDocuments.getMeasuringDocuments(),
  );
}

/** The same for an opened ticket. */
export const loadOpenTicket = (dispatch: Dispatch, ticketId: string) =>
  settle(
    dispatch.comments.getTicketComments(ticketId),
    dispatch.attachments.getObjectAttachment(ticketId),
    dispatch.status.getPortalStatus(ticketId),
  );

async function settle(...loads: unknown[]) {
  for (const load of await Promise.allSettled(loads))
    if (load.status === 'rejected') logFailure('Cannot load all that is open: ', load.reason);
}
