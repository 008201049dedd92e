import { Api } from '~/core/api';
import { orReport } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { UtilsManager } from '~/platform';
import { LinkTypes, type RecordOf } from '~/schema';
import type { NewAttachment } from '../attachments/attachmentRecords';

/**
 * The pictures and the relation of a new order. Their ids are fixed before the first try to store them, so that a
 * second try creates no duplicates.
 */
export interface Belongings {
  images: (NewAttachment & { DocumentId: string })[];
  /** The relation to the order that this one follows. */
  relation?: RecordOf<'ObjectRelation'> & { ObjectRelationId: string };
}

/** Takes the data of the staged pictures, since their files are deleted when the form is closed. */
export async function toBelongings(
  { images, isFollowUp }: { images: NewAttachment[]; isFollowUp?: boolean },
  { orders }: RootState,
): Promise<Belongings> {
  const ownImages = await Promise.all(
    images.map(async ({ Data, Description, Extension, MetaInformation }) => ({
      Data,
      Description,
      Extension,
      MetaInformation,
      DocumentId: await UtilsManager.generateUUID(),
    })),
  );
  const relation = isFollowUp &&
    orders.selectedId && {
      ObjectRelationId: await UtilsManager.generateUUID(),
      FromObjectId: orders.selectedId,
      FromObjectType: 'WorkOrder',
      LinkType: LinkTypes.FOLLOW_UP,
      ToObjectType: 'WorkOrder',
    };
  return { images: ownImages, ...(relation && { relation }) };
}

export async function storeBelongings(
  { images, relation }: Belongings,
  orderId: string,
  assignmentId = '',
): Promise<void> {
  const owner = { ObjectId: orderId, WorkOrderSchedulingAssignmentId: assignmentId };
  await store.dispatch.attachments.addAttachments(images.map(image => ({ ...image, ...owner })));
  if (!relation) return;
  const complete = { ...relation, ToObjectId: orderId };
  await orReport(Api.patch('ObjectRelation', complete, relation.ObjectRelationId));
}
