import { type Change, changeOf } from '~/core/api';
import { type RootState, store } from '~/core/store';
import { UtilsManager } from '~/platform';
import { LinkTypes, type RecordOf } from '~/schema';
import type { NewAttachment } from '../attachments/attachmentRecords';
import { toPictureChanges } from '../attachments/pictureChanges';

/** The pictures and the relation of a new order. Their ids are fixed while the order waits to be created in the cloud. */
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

/** The changes that store the belongings of an order. */
export async function toBelongingChanges(
  { images, relation }: Belongings,
  orderId: string,
  assignmentId = '',
): Promise<Change[]> {
  const owner = { ObjectId: orderId, WorkOrderSchedulingAssignmentId: assignmentId };
  const pictures = await toPictureChanges(
    images.map(image => ({ ...image, ...owner })),
    store.getState(),
  );
  if (!relation) return pictures;
  const complete = { ...relation, ToObjectId: orderId };
  return [...pictures, changeOf('ObjectRelation', relation.ObjectRelationId, complete)];
}
