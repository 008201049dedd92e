import { Api } from '~/core/api';
import { inTime } from '~/core/async';
import { buildChunkedBase64 } from '~/core/helpers/files';
import { Integration } from '~/core/integration';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import { readFile } from '~/device/files';
import { perSession, SyncManager } from '~/platform';
import { IntegrationName } from '~/schema';
import {
  deleteCopies,
  dropOlder,
  findCopies,
  isInBlobStore,
  keepCopy,
  readCopy,
  toKey,
  toPath,
} from './documentCopies';
import type { DocumentContainer, StoredDocument } from './documents';
import { findOwnersOnlyOf } from './ownersOfDocuments';

/** How many seconds a user who has an older copy waits for the new file. */
const PATIENCE = 5;

/** Whether a document can be opened without a connection. */
export async function isOnDevice(container: DocumentContainer, document: StoredDocument): Promise<boolean> {
  if ((await findCopies(container, document)).length) return true;
  return isInBlobStore(container) && Boolean(await Api.getBlob(toKey(container, document), false));
}

/**
 * The file of a document as base64 text, from the device or else from the cloud. Undefined if neither has it. If the office has
 * changed the record since, the file is fetched anew. The older copy opens if that fails or takes too long, and `onNewer` gets
 * a file that arrives later.
 */
export async function getDocumentFile(
  container: DocumentContainer,
  document: StoredDocument,
  onNewer?: (content: string) => void,
): Promise<string | undefined> {
  const path = toPath(container, document);
  const newest = await readFile(path);
  if (newest) return newest;
  const older = await readCopy(container, document);
  // An answer may have been lost, so who has nothing to read asks anew with each press.
  if (!older) return fetchAndKeep(container, document);
  if (!store.getState().app.hasInternet) return older;
  // Further downloads would share the line with the one that is under way, and on a slow line none would arrive.
  const [underWay] = Array.from(fetches()).findLast(([, target]) => target === path) ?? [];
  const fetching = underWay ?? fetchAndKeep(container, document);
  const tellLater = () =>
    fetching
      .then(content =>
        content === older ? dropOlder(container, document, older) : content && onNewer?.(content),
      )
      .catch(failure => logFailure('Cannot fetch a changed document: ', failure));
  try {
    // Who joins a download has already waited.
    return (await inTime(underWay ? 0 : PATIENCE, fetching, tellLater)) ?? older;
  } catch (failure) {
    logFailure('Cannot fetch a changed document: ', failure);
    return older;
  }
}

/** The files that are on their way, with the paths of their copies. */
const fetches = perSession(() => new Map<Promise<string | undefined>, string>());

function fetchAndKeep(container: DocumentContainer, document: StoredDocument) {
  const open = fetches();
  async function run() {
    // Copies have no line breaks, and this is compared with them.
    const content = (await fetchFile(container, document))?.replace(/\s/g, '');
    if (content) await keepCopy(container, document, content);
    return content || undefined;
  }
  const fetching = run().finally(() => open.delete(fetching));
  open.set(fetching, toPath(container, document));
  return fetching;
}

async function fetchFile(container: DocumentContainer, document: StoredDocument) {
  if (isInBlobStore(container))
    return (await SyncManager.downloadBlob(toKey(container, document), true))?.base64Data;
  const { DocumentType: type, DocumentId: id } = document;
  const answer = await Integration.call<{ base64Chunked?: string[]; base64?: string }>(
    IntegrationName.FETCH_DOCUMENT,
    { type, id },
  );
  const content = answer.base64Chunked ? buildChunkedBase64(answer.base64Chunked) : answer.base64;
  if (!content) logFailure('Error while calling fetch-document\n\n', JSON.stringify(answer));
  return content;
}

/** Deletes the files that only a finished order has needed. */
export async function deleteDocumentFiles(orderId: string): Promise<void> {
  const owners = findOwnersOnlyOf(orderId);
  const clear = async () => {
    for (const { container, ids } of owners) await deleteCopies(container, ids);
  };
  await clear();
  // Files of the order may still be on their way.
  if (fetches().size) await Promise.allSettled(fetches().keys()).then(clear);
}
