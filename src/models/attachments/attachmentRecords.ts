import { generatePath, getFullBase64, saveBase64ToFile } from '~/core/helpers/files';
import { edited } from '~/core/helpers/records';
import type { RootState } from '~/core/store';
import { UtilsManager } from '~/platform';
import { ImageType, type RecordOf } from '~/schema';
import { selectOrder } from '../orders/orders';
import { selectWosa } from '../orders/workOrderSchedulingAssignment';

type Attachment = RecordOf<'Attachment'>;

/** A picture with its copy in the device's cache, from which it can be shown and drawn on. */
export interface CustomAttachment extends Attachment {
  key: string;
  /** The path of the copy. */
  uri: string;
  /** It waits for its owner, a new order or ticket, to be saved. Until then it has no record. */
  isStaged?: boolean;
}

/** What is given of a new picture. Where nothing else is said, it belongs to the selected order and assignment. */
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
  /** It belongs to no assignment. */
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

/** The picture of an order belongs to that one, also while another is selected. */
function ownerOf(image: NewAttachment, state: RootState) {
  const { app, orders, workOrderSchedulingAssignment } = state;
  const ObjectType = image.ObjectType || 'WorkOrder';
  const ObjectId = image.ObjectId || orders.selectedId;
  const OrderId = ObjectType === 'WorkOrder' ? ObjectId : orders.selectedId;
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

/** An edited picture is a new one; it keeps all that the editor doesn't know. */
export function toEditedRecord(
  { key, uri, isStaged, ...record }: CustomAttachment,
  DocumentId: string,
): Attachment {
  const { Data = '', Description = '', Extension, MetaInformation } = record;
  const changes = {
    DocumentId,
    Data: getFullBase64(Data.replace(/[\r\n]/g, ''), MetaInformation?.MimeType ?? ''),
    Description: Description.replace(`.${Extension}`, ''),
  };
  return edited(record, changes, DocumentId);
}

/** On request a copy that is there already is kept, as when a picture has only been read. */
export async function copyToCache(record: Attachment, isSkipWhenExist = false): Promise<CustomAttachment> {
  const { DocumentId = '', Extension, Data = '' } = record;
  const uri = generatePath(encodeURIComponent(`${DocumentId}.${Extension}`));
  await saveBase64ToFile({ uri, base64: Data, isSkipWhenExist });
  return { ...record, uri, key: DocumentId };
}
