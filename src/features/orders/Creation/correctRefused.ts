/*
 * Brings a refused order back into the creation form. Its pictures are staged under NEW_ORDER,
 * where the form looks for them, and the order itself travels as a route parameter.
 */
import { dialogs } from '~/core/dialogs';
import { store } from '~/core/store';
import { toRecord } from '~/models/attachments/attachmentRecords';
import { showPicture } from '~/models/attachments/pictureChanges';
import type { LocalWorkOrder } from '~/models/orders/creation/newOrder';
import { setSelection } from '~/models/orders/selection';
import { openBesideOrders } from '~/routing/returnToOrders';
import { ERoute } from '~/schema';
import { NEW_ORDER } from './creationValues';

/** Opens the form with everything that was entered for a refused order, and waits until it is closed. */
export async function correctRefused(order: LocalWorkOrder): Promise<void> {
  // This has to come first: cleared later, the pictures staged below would be lost as well.
  await store.dispatch.attachments.clearCacheAttachment('WorkOrder');
  const images = await Promise.all(
    order.images.map(image => toRecord({ ...image, ObjectId: NEW_ORDER, isStaged: true }, store.getState())),
  );
  for (const image of images) await showPicture(image, true);
  setSelection();
  // The converted pictures go along too, since the form compares their ids with the staged ones to
  // notice edits.
  await openBesideOrders(ERoute.WORK_ORDER_CREATION, {
    isFollowUp: !!order.relation,
    refused: { ...order, images },
  });
  await dialogs.untilInLists();
}
