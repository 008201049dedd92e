import { Api, orThrow } from '~/core/api';
import { getOrDownloadBlob } from '~/core/blobs';
import { createBlobKey, getFullBase64 } from '~/core/helpers/files';
import { underOneId } from '~/core/helpers/records';
import type { ChosenFile } from '~/device/chooseFiles';
import type { BlobEntry } from '~/platform';
import { ImageType } from '~/schema';
import type { ToolEntry } from '../models/tools';
import type { ToolDocument } from './useQueryAllAttachments';

/** The file of a document. Answers nothing when neither the device nor the cloud has it. */
export async function getAttachmentBlob(document: ToolDocument): Promise<Partial<BlobEntry> | undefined> {
  if (document.businessObject === 'ToolAttachment') {
    const { DocumentId = '', BlobReference } = document;
    return getOrDownloadBlob(createBlobKey('ToolAttachment', DocumentId, BlobReference));
  }
  const { Data, MetaInformation, Description } = document;
  return { base64Data: Data, mimeType: MetaInformation?.MimeType, filename: Description };
}

/** Stores the chosen files for the tool. If one of them fails, the others are stored before this rejects. */
export async function addAttachment(files: ChosenFile[], { Tool }: Partial<ToolEntry>) {
  if (!Tool) return [];
  const stored = await Promise.allSettled(
    files.map((file, index) =>
      underOneId(`file ${index} for ${Tool.ToolId}: ${file.name}, ${file.size}`, id => store(file, id, Tool)),
    ),
  );
  return stored.map(result => {
    if (result.status === 'rejected') throw result.reason;
    return result.value;
  });
}

async function store(
  file: ChosenFile,
  DocumentId: string,
  { ToolId = '', OrganizationIds }: ToolEntry['Tool'],
) {
  const { name, type, size } = file;
  const record = {
    DocumentId,
    DocumentType: ImageType.default,
    Data: getFullBase64(await file.read(), type),
    Description: name,
    Extension: name.includes('.') ? name.split('.').at(-1) : '',
    ObjectId: ToolId,
    ObjectType: 'Tool',
    OrganizationId: OrganizationIds?.[0] ?? null,
    WorkOrderSchedulingAssignmentId: null,
    MetaInformation: { MimeType: type, Size: String(size), OrderId: '' },
  };
  await orThrow(Api.patch('Attachment', record, DocumentId));
  return { ...record, businessObject: 'Attachment' as const };
}
