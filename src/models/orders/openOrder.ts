import { logFailure } from '~/core/log';
import type { Dispatch } from '~/core/store';
import type { RecordOf } from '~/schema';

/**
 * Loads what belongs to an order that is opened, and loads it again with every reload. So none of these loads stops at
 * what is held: each reads its pool and then replaces that. One that fails keeps none of the others back.
 */
export async function loadOpenOrder(
  dispatch: Dispatch,
  { OrderId = '', TicketId = '', AssetLocationId = '' }: RecordOf<'WorkOrder'>,
): Promise<void> {
  // The checklists and forms ask which assets there are.
  await settle(dispatch.assets.getWorkAssets());
  await settle(
    dispatch.componentExchange?.getComponentExchange(),
    dispatch.productConfirmations?.getProductConfirmations(),
    dispatch.comments.getComments(),
    dispatch.timeConfirmations.getTimeConfirmations(),
    dispatch.followUpTask.getFollowUpTasks(),
    dispatch.workOrderAttachments.getWorkOrderAttachments(),
    dispatch.attachments.getAttachments(),
    dispatch.documents?.getDocuments({ container: 'WorkOrderAttachment', objectId: OrderId }),
    dispatch.checklist?.getChecklists(),
    dispatch.checklistData?.getChecklistData(),
    dispatch.smartForm?.getOrderSmartForm(),
    dispatch.contacts.getOrderPartners(),
    dispatch.workOrderUpdate.getWorkOrderUpdate(),
    dispatch.tools.getTools(),
    dispatch.status.getPortalStatus(TicketId),
    dispatch.objectRelation.getObjectRelation(OrderId),
    dispatch.assetUpdate?.getAssetUpdateById(AssetLocationId),
  );
}

/** The same for an open ticket. */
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
