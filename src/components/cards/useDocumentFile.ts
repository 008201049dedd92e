import { CommonActions } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { Api } from '~/core/api';
import { latestOnly } from '~/core/async';
import { getFileKind, getFullBase64 } from '~/core/helpers/files';
import { logFailure } from '~/core/log';
import { store } from '~/core/store';
import type { TextKey } from '~/i18n';
import { dropOlder, dropUnreadable } from '~/models/attachments/documentCopies';
import { getDocumentFile, isOnDevice } from '~/models/attachments/documentFiles';
import type { DocumentContainer, StoredDocument } from '~/models/attachments/documents';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';

/** Only the document that was pressed last is shown. */
const startOpening = latestOnly();

const logDropFailure = (failure: unknown) => logFailure('Cannot delete a copy of a document: ', failure);

/** Whether the file of a document is on the device, and a function that opens it, and fetches it if need be. */
export function useDocumentFile(container: DocumentContainer, document: StoredDocument, move?: ERoute) {
  const { dispatch, navigate, isFocused, getState } = useNavigation();
  const { DocumentId = '' } = document;
  const [isHere, setHere] = useState(false);
  const [isFetching, setFetching] = useState(false);
  const [error, setError] = useState<TextKey>();
  const look = (record = document) => isOnDevice(container, record).then(setHere, () => undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a row stays with its document
  useEffect(() => void look(), [DocumentId]);

  /** Answers why the document can't be shown. */
  async function show(): Promise<TextKey | undefined> {
    // A sync may have changed the record since the list was loaded. Records of the history aren't on the device.
    const record = (await Api.get(container, DocumentId)) ?? document;
    const { Extension, MimeType = '' } = record.MetaInformation ?? {};
    if (getFileKind(Extension, MimeType) === 'other') return 'screens:Documents.errors.notSupported';
    // Only fetching needs a connection.
    const isAvailable = await isOnDevice(container, record);
    if (!isAvailable && !store.getState().app.hasInternet) return 'screens:Documents.errors.noConnection';

    const toParams = (content: string) => ({
      documentId: DocumentId,
      source: getFullBase64(content, MimeType),
      // An older copy can be of another kind than the record tells by now.
      extension: getFileKind(Extension, MimeType, content),
      onReadable: () => void dropOlder(container, record, content).catch(logDropFailure),
      onUnreadable: () => void dropUnreadable(container, record, content).then(replace).catch(logDropFailure),
      ...(move && { move }),
    });
    /** Shows another copy in the open viewer. */
    async function replace(content?: string) {
      const viewer = getState().routes.findLast(({ name }) => name === ERoute.DOCUMENT_VIEWER);
      if (content && viewer && isLatest())
        dispatch({ ...CommonActions.setParams(toParams(content)), source: viewer.key });
      await look(record);
    }

    const isLatest = startOpening();
    const content = await getDocumentFile(container, record, replace);
    if (!content) return 'screens:Documents.errors.notFound';
    // The user may have gone elsewhere meanwhile. On a tablet another document can be open beside the list.
    const isViewerOpen = getState().routes.at(-1)?.name === ERoute.DOCUMENT_VIEWER;
    // Nothing may be awaited before this: a newer file could arrive meanwhile, and needs the viewer.
    if (isLatest() && (isFocused() || isViewerOpen)) navigate(ERoute.DOCUMENT_VIEWER, toParams(content));
    // A full disk has no room for a copy.
    await look(record);
    return undefined;
  }

  async function open() {
    if (isFetching) return;
    setError(undefined);
    setFetching(true);
    try {
      setError(await show());
    } catch (failure) {
      logFailure('Cannot fetch a document: ', failure);
      setError('screens:Documents.errors.notFound');
    } finally {
      setFetching(false);
    }
  }
  return { isHere, isFetching, error, open };
}
