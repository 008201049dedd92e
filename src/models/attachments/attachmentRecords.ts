import { generatePath, getFullBase64, saveBase64ToFile } from '~/core/helpers/files';
import type { RootState } from '~/core/store';
import { UtilsManager } from '~/platform';
import { ImageType, type RecordOf } from '~/schema';
import { selectOrder } from '../orders/orders';
import { selectWosa } from '../orders/workOrderSchedulingAssignment';

type Attachment = RecordOf<'Attachment'>;

/** A picture with a copy in the device's cache. Screens show this copy. */
export interface CustomAttachment extends Attachment {
  key: string;
  /** The path of the copy. */
  uri: string;
  /** Set until the new order or ticket of the picture is saved. Until then the picture has no record. */
  isStaged?: boolean;
}

/** The data of a new picture. By default it belongs to the selected order and assignment. */
export interface NewAttachment
  extends Pick<
    Attachment,
    | 'CheckListDataAnswerId'
    | 'Data'
    | 'Description'
    | 'DocumentId'
    | 'Extension'
    | 'MetaInformation'
    | 'ObjectId'
    | 'ObjectType'
    | 'WorkOrderSchedulingAssignmentId'
  > {
  isStaged?: boolean;
  /** The picture belongs to no assignment. */
  detached?: boolean;
}

export async function toRecord(image: NewAttachment, state: RootState): Promise<Attachment> {
  const { Data = '', Description, Extension, CheckListDataAnswerId, MetaInformation } = image;
  const { OrderId, ...owner } = ownerOf(image, state);
  return {
    ...owner,
    DocumentId: image.DocumentId || (await UtilsManager.generateUUID()),
    DocumentType: ImageType.default,
    Data: getFullBase64(Data, MetaInformation?.MimeType ?? ''),
    Description,
    Extension,
    CheckListDataAnswerId,
    MetaInformation: { ...MetaInformation, OrderId: image.isStaged ? '' : OrderId },
  };
}

/** A picture of another order doesn't get the selected assignment. */
function ownerOf(image: NewAttachment, state: RootState) {
  const { app, orders, workOrderSchedulingAssignment } = state;
  const ObjectType = image.ObjectType || 'WorkOrder';
  const ObjectId = image.ObjectId || orders.selectedId;
  const assigned = selectWosa(state, image.WorkOrderSchedulingAssignmentId ?? '').OrderId;
  const OrderId = ObjectType === 'WorkOrder' ? ObjectId : (assigned ?? orders.selectedId);
  const selectedId = OrderId === orders.selectedId ? workOrderSchedulingAssignment.selectedId : '';
  const assignmentId = image.WorkOrderSchedulingAssignmentId || selectedId;
  return {
    ObjectType,
    ObjectId,
    OrderId,
    OrganizationId:
      selectWosa(state, assignmentId).OrganizationId ||
      selectOrder(state, OrderId).OrganizationId ||
      app.user.MainOrganizationId ||
      '',
    WorkOrderSchedulingAssignmentId: image.detached ? '' : assignmentId,
  };
}

/** An edited picture is stored as a new one. It keeps the fields that the editor doesn't change. */
export function toEditedRecord(
  { key, uri, isStaged, ...record }: CustomAttachment,
  DocumentId: string,
): Attachment {
  const { Data = '', Description = '', Extension, MetaInformation } = record;
  return {
    ...record,
    DocumentId,
    Data: getFullBase64(Data.replace(/[\r\n]/g, ''), MetaInformation?.MimeType ?? ''),
    Description: Description.replace(`.${Extension}`, ''),
  };
}

/** Writes a picture into the cache. With `isSkipWhenExist` an existing copy is kept. */
export async function copyToCache(record: Attachment, isSkipWhenExist = false): Promise<CustomAttachment> {
  const { DocumentId = '', Extension, Data = '' } = record;
  const uri = generatePath(encodeURIComponent(`${DocumentId}.${Extension}`));
  await saveBase64ToFile({ uri, base64: Data, isSkipWhenExist });
  return { ...record, uri, key: DocumentId };
}
