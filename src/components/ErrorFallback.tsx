import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTranslation } from '~/i18n';
import { BundleManager } from '~/platform';
import { Button } from './Button';
import type { FallbackProps } from './ErrorBoundary';
import { Row } from './Stack';
import { Text } from './Text';
import { theme } from './theme';

interface Props extends FallbackProps {
  /** What the user can do. */
  advice?: string;
  /** Goes back, where no other button does. */
  onClose?: () => void;
}

/** Takes the place of the whole app, or of a screen. */
export function ErrorFallback({ error, resetError, advice, onClose }: Props) {
  const { t } = useTranslation('screens:Error');
  const [showsLog, setShowsLog] = useState(false);

  function restart() {
    resetError();
    // If the host can't restart the app, the user continues with the screen that was rendered again.
    BundleManager.restartCurrentBundle().catch(() => undefined);
  }
  return (
    <View role={advice ? undefined : 'main'} style={styles.screen}>
      <Text type="h3">{t('title')}</Text>
      <Text>{t('subtitle')}</Text>
      <Text type="caption" align="center">
        {advice ?? t('description')}
      </Text>
      <Row style={styles.buttons}>
        <Button
          label={t('log')}
          background="grey300"
          color="black"
          aria-expanded={showsLog}
          onPress={() => setShowsLog(!showsLog)}
        />
        <Button label={t('restart')} onPress={restart} />
        {onClose && <Button label={t('commons:close')} onPress={onClose} />}
      </Row>
      {showsLog && (
        <ScrollView style={styles.log}>
          <Text type="body2" color="red500" selectable>
            {String(error)}
          </Text>
        </ScrollView>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    padding: 20,
    backgroundColor: theme.colors.white,
  },
  buttons: { marginVertical: 15, gap: 10 },
  log: {
    flexGrow: 0,
    width: '90%',
    maxHeight: 150,
    padding: 10,
    backgroundColor: theme.colors.grey100,
  },
});
