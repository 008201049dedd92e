/*
 * Shows one document, whose content and kind come with the route. The PDF view and the picture
 * report to the same two handlers, and their result decides whether a spinner, the document or a
 * message is seen. Whoever opened the screen learns the outcome through `onReadable` and
 * `onUnreadable`. While the screen is open, the document is the selected one in the store.
 */
import { useEffect, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { Button, Row, Text } from '~/components';
import { Spinner } from '~/components/Spinner';
import { theme } from '~/components/theme';
import { followLink } from '~/core/followLink';
import { getContentType } from '~/core/helpers/files';
import { store } from '~/core/store';
import { needsPassword, PdfView } from '~/device/pdf/PdfView';
import { type TextKey, useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';

/**
 * The PDF view gets a scale within these limits, whatever the state holds: 3.5 is passed on as 3.
 */
const MIN_SCALE = 1;
const MAX_SCALE = 3;

/** Pictures that only Safari can show. */
const rarePictures = ['heic', 'tiff'];

/** A document: the pages of a PDF file, or else a picture. Nothing else is ever shown, whatever a file may hold. */
export function DocumentViewerScreen() {
  const { t } = useTranslation();
  const { goBack } = useNavigation();
  const { documentId = '', source, extension, onReadable, onUnreadable } = useRouteParams('DOCUMENT_VIEWER');
  const isPdf = extension === 'pdf';
  const [scale, setScale] = useState(1);
  // Undefined while loading, then either 'shown' or the key of the message to display.
  const [result, setResult] = useState<'shown' | TextKey>();
  const { setSelectedId } = store.dispatch.documents;
  // The cleanup also runs when the id changes, before the next one is selected. `void` drops the
  // result of the dispatch, because an effect's cleanup should return nothing.
  useEffect(() => {
    setSelectedId(documentId);
    return () => void setSelectedId('');
  }, [documentId, setSelectedId]);

  const handlers = {
    onLoad() {
      setResult('shown');
      onReadable?.();
    },
    // A PDF file with a password gives the "not supported" text and leaves `onUnreadable`
    // uncalled. An undisplayable HEIC picture gives the same text but does call it. Any other
    // failure gives the general text and calls it too.
    onError(failure: unknown) {
      const isLocked = needsPassword(failure);
      // The kind is taken from the content itself, not from the `extension` parameter, which may
      // say something else.
      const isUnknown = isLocked || rarePictures.includes(getContentType(source).extension);
      setResult(isUnknown ? 'screens:Documents.errors.notSupported' : 'screens:Error.description');
      // A file with a password isn't damaged. To fetch it again wouldn't help, and an older copy would pass for the new one.
      if (!isLocked) onUnreadable?.();
    },
  };
  return (
    <View style={[styles.screen, isPdf && styles.pages]}>
      {isPdf ? (
        <PdfView
          source={source}
          scale={Math.min(Math.max(scale, MIN_SCALE), MAX_SCALE)}
          onLink={address => followLink(address)}
          {...handlers}
        />
      ) : (
        <Image
          source={{ uri: source }}
          resizeMode="contain"
          accessibilityLabel={t('screens:Document.navHeader')}
          style={StyleSheet.absoluteFill}
          {...handlers}
        />
      )}
      {!result && <Spinner size="large" />}
      {result && result !== 'shown' && <Text align="center">{t(result)}</Text>}
      <Row style={styles.buttons}>
        {isPdf && (
          <>
            <Zoom label="-" onPress={() => scale >= MIN_SCALE && setScale(scale - 0.5)} />
            <Zoom label="+" onPress={() => scale <= MAX_SCALE && setScale(scale + 0.5)} />
          </>
        )}
        <Button type="text" icon="close" color="main" aria-label={t('commons:close')} onPress={goBack} />
      </Row>
    </View>
  );
}

const Zoom = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Button label={label} onPress={onPress} titleProps={{ style: styles.bold }} style={styles.zoom} />
);

/**
 * The buttons are positioned absolutely, so they lie over the document and take no room from it.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'center', overflow: 'hidden' },
  pages: { backgroundColor: theme.colors.grey300 },
  buttons: { position: 'absolute', top: 10, right: 10, gap: 16 },
  zoom: { width: 36, height: 36, paddingHorizontal: 0 },
  bold: { fontWeight: 'bold' },
});
