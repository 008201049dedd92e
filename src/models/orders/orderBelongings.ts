import { Api } from '~/core/api';
import { orReport } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { UtilsManager } from '~/platform';
import { LinkTypes, type RecordOf } from '~/schema';
import type { NewAttachment } from '../attachments/attachmentRecords';

/** What comes with a new order. All ids are fixed before the first try to store it, so that another doubles nothing. */
export interface Belongings {
  images: (NewAttachment & { DocumentId: string })[];
  /** Leads here from the order that this one follows. */
  relation?: RecordOf<'ObjectRelation'> & { ObjectRelationId: string };
}

/** The pictures are taken without their staged copies, which go when the form is closed. */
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
