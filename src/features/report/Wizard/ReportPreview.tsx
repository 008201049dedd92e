/*
 * Draws the report file from the store, with zoom buttons, a spinner or a failure message,
 * depending on the file, the running generation and what the viewer reports back. A retry only
 * starts the generation; the new file then arrives through the selector, like one that another
 * step of the wizard has asked for.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button, Row, Text } from '~/components';
import { Spinner } from '~/components/Spinner';
import { theme } from '~/components/theme';
import { type RootState, store } from '~/core/store';
import { PdfView } from '~/device/pdf/PdfView';
import { useDimensions } from '~/hooks/useDimensions';
import { useTranslation } from '~/i18n';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';

interface Props {
  /** The height of the header, the steps and the buttons around the preview, which stay in sight. */
  around: number;
}

/** The pages of the report. An older version stays visible while a new one is created. */
export function ReportPreview({ around }: Props) {
  const { t } = useTranslation('screens:Error');
  const { height } = useDimensions();
  const { reportType } = useRouteParams(ERoute.SIGNATURE);
  const file = useSelector(({ signature }: RootState) => signature.serviceReportBase64);
  const isBusy = useSelector(({ loading }: RootState) => loading.effects.signature.generateServiceReport);
  // Moves in steps of 0.5 between 0.5 and 2: from 1, two presses of + reach 2 and a third changes
  // nothing.
  const [scale, setScale] = useState(1);
  // Holds the file that failed instead of a flag, so a different file is tried without a reset.
  // Empty means that none has failed.
  const [unreadable, setUnreadable] = useState('');
  // Is never set back, so once a file has been drawn, a newer one replaces it without a spinner on
  // top.
  const [isDrawn, setDrawn] = useState(false);
  const isShown = Boolean(file) && file !== unreadable;

  function retry() {
    // The generator may return the very same file, which would stay hidden if it still equalled
    // the failed one.
    setUnreadable('');
    store.dispatch.signature.generateServiceReport({ reportType });
  }
  // With 430 around it in a window 700 high, only 270 would be left, so the preview takes its
  // minimum of 300.
  return (
    <View style={[styles.pages, { height: Math.max(height - around, 300) }]}>
      {isShown && (
        <>
          <PdfView
            source={`data:application/pdf;base64,${file}`}
            scale={scale}
            onLink={() => undefined}
            onLoad={() => setDrawn(true)}
            onError={() => setUnreadable(file)}
          />
          <Row style={styles.zoom}>
            <Zoom label="-" onPress={() => setScale(Math.max(scale - 0.5, 0.5))} />
            <Zoom label="+" onPress={() => setScale(Math.min(scale + 0.5, 2))} />
          </Row>
        </>
      )}
      {(isShown ? !isDrawn : isBusy) && <Spinner size="large" />}
      {!isShown && !isBusy && (
        <View style={styles.failure}>
          <Text align="center">{t('description')}</Text>
          <Button label={t('retry')} onPress={retry} />
        </View>
      )}
    </View>
  );
}

const Zoom = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Button label={label} onPress={onPress} titleProps={{ style: styles.bold }} style={styles.button} />
);

const styles = StyleSheet.create({
  pages: { justifyContent: 'center', overflow: 'hidden', backgroundColor: theme.colors.grey300 },
  failure: { alignItems: 'center', gap: 16, padding: 16 },
  zoom: { position: 'absolute', right: 20, bottom: 12, gap: 16 },
  button: { width: 36, height: 36, paddingHorizontal: 0 },
  bold: { fontWeight: 'bold' },
});
