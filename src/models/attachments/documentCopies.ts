import { Api, whereIn } from '~/core/api';
import { createBlobKey, generatePath, saveBase64ToFile } from '~/core/helpers/files';
import { store } from '~/core/store';
import { deleteFile, fileExists, listFiles, readFile } from '~/device/files';
import { selectMobileSettings } from '../settings/mobileSettings';
import type { DocumentContainer, StoredDocument } from './documents';

// The device keeps a copy of each document that was opened. When the office changes the record, its file may be another one. So
// the name of a copy contains the time stamp of the record: both are stored at once, and the older copy stays until the new one
// could be shown. All contents are base64 text.

/** Whether the cloud's blob store has the files of a container. All others come from the office's own system. */
export const isInBlobStore = (container: DocumentContainer) =>
  Boolean(selectMobileSettings(store.getState(), container)?.HasBlobStorage);

export const toKey = (container: DocumentContainer, { DocumentId = '', BlobReference }: StoredDocument) =>
  createBlobKey(container, DocumentId, BlobReference);

/** The folder with the copies for an order, a ticket or an asset. */
const toFolder = (ownerId: string) => generatePath('documents', encodeURIComponent(ownerId), '');

/** The first part of a copy's name. It is all of the name if nobody knows to which version of the record the file belongs. */
const toStart = ({ DocumentId = '', ObjectId = '' }: StoredDocument) =>
  toFolder(ObjectId) + encodeURIComponent(DocumentId);

/** The path of the copy that belongs to this version of the record. */
export const toPath = (container: DocumentContainer, document: StoredDocument) =>
  `${toStart(document)}@${container}@${document.ChangeControl?.TimeStamp ?? 0}`;

const stampOf = (path: string) => Number(path.split('@')[2] ?? -1);

/** The paths of a document's copies, the newest first. */
export async function findCopies(container: DocumentContainer, document: StoredDocument): Promise<string[]> {
  const start = toStart(document);
  return (await listFiles(start))
    .filter(path => path === start || path.startsWith(`${start}@${container}@`))
    .sort((one, other) => stampOf(other) - stampOf(one));
}

/** The newest copy on the device. */
export async function readCopy(
  container: DocumentContainer,
  document: StoredDocument,
): Promise<string | undefined> {
  const [path] = await findCopies(container, document);
  if (path) return readFile(path);
  if (!isInBlobStore(container)) return undefined;
  // A download leaves the file in the host's blob store. If no copy could be stored after it, or the app was closed before, the
  // file is only there, and the next download would replace it.
  const { base64Data } = (await Api.getBlob(toKey(container, document), true)) ?? {};
  if (base64Data) await keepCopy(container, document, base64Data, toStart(document));
  return base64Data ?? undefined;
}

/** A failure is only logged, since the user sees the file in any case. */
export async function keepCopy(
  container: DocumentContainer,
  document: StoredDocument,
  base64: string,
  uri = toPath(container, document),
): Promise<void> {
  await saveBase64ToFile({ uri, base64 });
  // A download also leaves the file in the host's blob store.
  if (isInBlobStore(container) && (await fileExists(uri))) await Api.deleteBlob(toKey(container, document));
}

/** Call this when a file could be shown. If it is the newest one, nobody needs the other copies any more. */
export async function dropOlder(
  container: DocumentContainer,
  document: StoredDocument,
  shown: string,
): Promise<void> {
  const newest = toPath(container, document);
  if ((await readFile(newest)) !== shown) return;
  for (const path of await findCopies(container, document)) if (path !== newest) await deleteFile(path);
}

/**
 * Call this when a file can't be shown. It may have arrived incomplete, and the next press fetches it again. Answers another copy
 * to show in its place, if there is one.
 */
export async function dropUnreadable(
  container: DocumentContainer,
  document: StoredDocument,
  shown: string,
): Promise<string | undefined> {
  const paths = await findCopies(container, document);
  const copies = await Promise.all(paths.map(async path => ({ path, content: await readFile(path) })));
  const other = copies.find(({ content }) => content !== shown)?.content;
  // Without a connection it couldn't be replaced.
  if (store.getState().app.hasInternet)
    for (const { path, content } of copies) if (content === shown) await deleteFile(path);
  return other;
}

/** Deletes all copies for these orders, tickets or assets, also of documents that the office has removed since. */
export async function deleteCopies(container: DocumentContainer, ownerIds: string[]): Promise<void> {
  // An order and a ticket can have the same id. A name without a container doesn't tell to which of them the copy belongs.
  for (const id of ownerIds)
    for (const path of await listFiles(toFolder(id)))
      if (!path.includes('@') || path.includes(`@${container}@`)) await deleteFile(path);
  // Some may only be in the host's blob store.
  const documents = await Api.get(container, whereIn('ObjectId', ownerIds));
  for (const document of documents?.values() ?? []) await Api.deleteBlob(toKey(container, document));
}
