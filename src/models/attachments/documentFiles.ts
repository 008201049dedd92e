import { Api } from '~/core/api';
import { getOrDownloadBlob } from '~/core/blobs';
import { buildChunkedBase64, createBlobKey, generatePath, saveBase64ToFile } from '~/core/helpers/files';
import { Integration } from '~/core/integration';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import { deleteFile, fileExists, readFile } from '~/device/files';
import { IntegrationName } from '~/schema';
import { selectMobileSettings } from '../settings/mobileSettings';
import type { DocumentContainer, StoredDocument } from './documents';

/**
 * Where the files of documents come from: the cloud's blob store or, if the settings don't name that for a container, the
 * office's own system. Documents from the history belong to no container and always come from there.
 */
const isInBlobStore = (container?: DocumentContainer): container is DocumentContainer =>
  Boolean(container && selectMobileSettings(store.getState(), container)?.HasBlobStorage);

const toKey = (container: DocumentContainer, { DocumentId = '', BlobReference }: StoredDocument) =>
  createBlobKey(container, DocumentId, BlobReference);

/** The copy of a file that came from the office's own system. */
const toPath = ({ DocumentId = '', ObjectId = '' }: StoredDocument) =>
  generatePath('documents', encodeURIComponent(ObjectId), encodeURIComponent(DocumentId));

/** Whether a document can be opened without a connection. */
export async function isOnDevice(
  container: DocumentContainer | undefined,
  document: StoredDocument,
): Promise<boolean> {
  if (!isInBlobStore(container)) return fileExists(toPath(document));
  return Boolean(await Api.getBlob(toKey(container, document), false));
}

/** The file of a document as base64 text, from the device or else from the cloud. Undefined if neither has it. */
export async function getDocumentFile(
  container: DocumentContainer | undefined,
  document: StoredDocument,
): Promise<string | undefined> {
  if (isInBlobStore(container))
    return (await getOrDownloadBlob(toKey(container, document)))?.base64Data ?? undefined;
  const uri = toPath(document);
  const kept = await readFile(uri);
  if (kept) return kept;
  const base64 = await fetchFile(document);
  if (base64) await saveBase64ToFile({ uri, base64 });
  return base64;
}

async function fetchFile({ DocumentType: type, DocumentId: id }: StoredDocument) {
  const answer = await Integration.call<{ base64Chunked?: string[]; base64?: string }>(
    IntegrationName.FETCH_DOCUMENT,
    { type, id },
  );
  const content = answer.base64Chunked ? buildChunkedBase64(answer.base64Chunked) : answer.base64;
  if (!content) logFailure('Error while calling fetch-document\n\n', JSON.stringify(answer));
  return content || undefined;
}

export async function deleteDocumentFile(
  container: DocumentContainer | undefined,
  document: StoredDocument,
): Promise<void> {
  await deleteFile(toPath(document));
  if (container) await Api.deleteBlob(toKey(container, document));
}
