/*
 * Fills the store with the records around the selected order in two rounds: the assets alone, then
 * the rest side by side. Rejected loads are logged instead of passed on, so whoever waits goes on
 * with what did arrive.
 */
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';

/** Loads what belongs to the selected order. A load that fails keeps none of the others back. */
export async function loadOrder(): Promise<void> {
  const { dispatch } = store;
  // The ids are read before the first wait, so the calls that take one stay with this order even
  // if the selection changes meanwhile.
  const { OrderId = '', TicketId = '', AssetLocationId = '' } = selectOrder(store.getState());
  dispatch.checklist?.reset();
  // The checklists and forms ask which assets there are.
  await settle(dispatch.assets.getWorkAssets());
  // A model that isn't there gives undefined, which counts as a finished load.
  await settle(
    dispatch.componentExchange?.getComponentExchange(),
    dispatch.productConfirmations?.getProductConfirmations(),
    dispatch.comments.getComments(),
    dispatch.timeConfirmations?.getTimeConfirmations(),
    dispatch.followUpTask.getFollowUpTasks(),
    dispatch.workOrderAttachments.getWorkOrderAttachments(),
    dispatch.attachments.getAttachments(),
    dispatch.documents?.getDocuments({ container: 'WorkOrderAttachment', objectId: OrderId }),
    dispatch.checklist?.getChecklists(),
    dispatch.checklistData?.getChecklistData(),
    dispatch.smartForm?.getOrderSmartForm(),
    dispatch.contacts.getOrderPartners(),
    dispatch.workOrderUpdate.getWorkOrderUpdate(),
    dispatch.tools?.getTools(),
    dispatch.status.getPortalStatus(TicketId),
    dispatch.objectRelation.getObjectRelation(OrderId),
    dispatch.assetUpdate?.getAssetUpdateById(AssetLocationId),
  );
}

/**
 * The loads are already running when they get here; this waits for the last of them, then logs the
 * failures.
 */
async function settle(...loads: unknown[]) {
  for (const load of await Promise.allSettled(loads))
    if (load.status === 'rejected') logFailure('Cannot load all of the order: ', load.reason);
}
