import { type Change, changeOf } from '~/core/api';
import { type RootState, store } from '~/core/store';
import { UtilsManager } from '~/platform';
import { LinkTypes, type RecordOf } from '~/schema';
import type { NewAttachment } from '../../attachments/attachmentRecords';
import { toPictureChanges } from '../../attachments/pictureChanges';
import type { NewOrder } from './newOrder';

/** The pictures and the relation of a new order. They get their ids when they are stored. */
export interface Belongings {
  images: NewAttachment[];
  /** The relation to the order that this one follows. */
  relation?: RecordOf<'ObjectRelation'>;
}

/** Takes the data of the staged pictures, since their files are deleted when the form is closed. */
export function toBelongings(
  { images, isFollowUp, refused }: Pick<NewOrder, 'images' | 'isFollowUp' | 'refused'>,
  { orders }: RootState,
): Belongings {
  const ownImages = images.map(({ Data, Description, Extension, MetaInformation }) => ({
    Data,
    Description,
    Extension,
    MetaInformation,
  }));
  if (refused?.relation) return { images: ownImages, relation: refused.relation };
  const relation = isFollowUp &&
    orders.selectedId && {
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
  const ObjectRelationId = await UtilsManager.generateUUID();
  const complete = { ...relation, ObjectRelationId, ToObjectId: orderId };
  return [...pictures, changeOf('ObjectRelation', ObjectRelationId, complete)];
}
