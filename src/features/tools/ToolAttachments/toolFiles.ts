import { changeOf, save } from '~/core/api';
import { getOrDownloadBlob, getPicture } from '~/core/blobs';
import { createBlobKey, getFullBase64 } from '~/core/helpers/files';
import type { ChosenFile } from '~/device/chooseFiles';
import { type BlobEntry, UtilsManager } from '~/platform';
import { ImageType } from '~/schema';
import type { ToolEntry } from '../models/tools';
import type { ToolDocument } from './useQueryAllAttachments';

/**
 * The file of a document. Answers nothing when neither the device nor the cloud has it. If the user waits for it, it doesn't wait for
 * others.
 */
export async function getAttachmentBlob(
  document: ToolDocument,
  isAwaited: boolean,
): Promise<Partial<BlobEntry> | undefined> {
  if (document.businessObject === 'ToolAttachment') {
    const { DocumentId = '', BlobReference } = document;
    const key = createBlobKey('ToolAttachment', DocumentId, BlobReference);
    return isAwaited ? getOrDownloadBlob(key) : getPicture(key);
  }
  const { Data, MetaInformation, Description } = document;
  return { base64Data: Data, mimeType: MetaInformation?.MimeType, filename: Description };
}

/** Stores the chosen files for the tool as one save. */
export async function addAttachment(files: ChosenFile[], { Tool }: Partial<ToolEntry>) {
  if (!Tool) return [];
  const records = await Promise.all(files.map(file => toRecord(file, Tool)));
  await save(records.map(record => changeOf('Attachment', record.DocumentId, record)));
  return records.map(record => ({ ...record, businessObject: 'Attachment' as const }));
}

const toRecord = async (file: ChosenFile, { ToolId = '', OrganizationIds }: ToolEntry['Tool']) => ({
  DocumentId: await UtilsManager.generateUUID(),
  DocumentType: ImageType.default,
  Data: getFullBase64(await file.read(), file.type),
  Description: file.name,
  Extension: file.name.includes('.') ? file.name.split('.').at(-1) : '',
  ObjectId: ToolId,
  ObjectType: 'Tool',
  OrganizationId: OrganizationIds?.[0] ?? null,
  WorkOrderSchedulingAssignmentId: null,
  MetaInformation: { MimeType: file.type, Size: String(file.size), OrderId: '' },
});
