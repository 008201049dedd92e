import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { latestOnly } from '~/core/async';
import { getFileKind, getFullBase64 } from '~/core/helpers/files';
import { logFailure } from '~/core/log';
import { type RootState, store } from '~/core/store';
import type { IconName } from '~/headless/Glyph';
import { ownColour } from '~/headless/ownColour';
import { type TextKey, useTranslation } from '~/i18n';
import { deleteDocumentFile, getDocumentFile, isOnDevice } from '~/models/attachments/documentFiles';
import type { DocumentContainer, StoredDocument } from '~/models/attachments/documents';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { Card } from '../Card';
import { Icon } from '../Icon';
import { Spinner } from '../Spinner';
import { Text } from '../Text';
import { theme } from '../theme';
import { useProgress } from '../useProgress';

interface DocumentRowProps {
  /** Missing for documents from the history. */
  container?: DocumentContainer;
  document: StoredDocument;
  icon?: IconName;
  /** The screen that stays beside the document on a tablet. By default the list of documents. */
  move?: ERoute;
}

/** Only the document that was pressed last is shown. */
const startOpening = latestOnly();

/** A document with a mark whether it is on the device. A press opens it, and fetches it if need be. */
export function DocumentRow({ container, document, icon = 'file-document-outline', move }: DocumentRowProps) {
  const { t } = useTranslation();
  const { navigate, isFocused, getState } = useNavigation();
  const { DocumentId = '', Description = '', MetaInformation } = document;
  const extension = MetaInformation?.Extension ?? '';
  const isShown = useSelector(({ documents }: RootState) => documents.selectedId === DocumentId);
  const [isHere, setHere] = useState(false);
  const [isFetching, setFetching] = useState(false);
  const [error, setError] = useState<TextKey>();
  const progress = useProgress(isFetching);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a row stays with its document
  useEffect(() => {
    isOnDevice(container, document).then(setHere, () => undefined);
  }, [DocumentId]);

  /** Answers why the document can't be shown. */
  async function open(): Promise<TextKey | undefined> {
    const kind = getFileKind(extension, MetaInformation?.MimeType);
    if (kind === 'other') return 'screens:Documents.errors.notSupported';
    // Only fetching needs a connection.
    const isAvailable = await isOnDevice(container, document);
    if (!isAvailable && !store.getState().app.hasInternet) return 'screens:Documents.errors.noConnection';
    const isLatest = startOpening();
    const content = await getDocumentFile(container, document);
    if (!content) return 'screens:Documents.errors.notFound';
    setHere(true);
    // The user may have gone elsewhere meanwhile. On a tablet another document can be open beside the list.
    const isViewerOpen = getState().routes.at(-1)?.name === ERoute.DOCUMENT_VIEWER;
    if (!isLatest() || !(isFocused() || isViewerOpen)) return undefined;
    navigate(ERoute.DOCUMENT_VIEWER, {
      documentId: DocumentId,
      source: getFullBase64(content, MetaInformation?.MimeType ?? ''),
      extension: kind,
      onUnreadable: forget,
      ...(move && { move }),
    });
    return undefined;
  }

  /** A file may have arrived incomplete. The next press fetches it again. */
  function forget() {
    // Without a connection it can't be replaced.
    if (!store.getState().app.hasInternet) return;
    deleteDocumentFile(container, document).then(
      () => setHere(false),
      failure => logFailure('Cannot delete an unreadable document: ', failure),
    );
  }

  async function press() {
    if (isShown || isFetching) return;
    setError(undefined);
    setFetching(true);
    try {
      setError(await open());
    } catch (failure) {
      logFailure('Cannot fetch a document: ', failure);
      setError('screens:Documents.errors.notFound');
    } finally {
      setFetching(false);
    }
  }
  return (
    <View>
      <Card
        type="navigation"
        icon={icon}
        title={[Description, extension].filter(Boolean).join('.')}
        focused={isShown}
        onPress={press}
        Right={<Mark isFetching={isFetching} hasFailed={!!error} isHere={isHere} />}
      >
        {/* Beside the title there is too little room on a phone. */}
        {!!error && (
          <Text type="body1" color="red500">
            {t(error)}
          </Text>
        )}
      </Card>
      {progress > 0 && <View {...ownColour} style={[styles.progress, { width: `${progress}%` }]} />}
    </View>
  );
}

function Mark({ isFetching, hasFailed, isHere }: Record<'isFetching' | 'hasFailed' | 'isHere', boolean>) {
  if (isFetching) return <Spinner />;
  if (hasFailed) return <Icon name="alert-circle" color="red500" />;
  return isHere ? <Icon name="cloud-check" color="main" /> : <Icon name="cloud-download" color="grey500" />;
}

const styles = StyleSheet.create({
  progress: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    borderRadius: 4,
    backgroundColor: theme.colors.main,
    opacity: 0.2,
    pointerEvents: 'none',
  },
});
