/*
 * Shows an error with two buttons: one opens and closes its text, the other renders the failed
 * screen again and asks the host to restart the bundle. The error belongs to the caller, which
 * takes this screen away through resetError; only the open or closed log is state of its own.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, Row, Text } from '~/components';
import { theme } from '~/components/theme';
import { useTranslation } from '~/i18n';
import { BundleManager } from '~/platform';

interface Props {
  error: Error;
  /** Renders the failed screen again. */
  resetError: () => void;
}

export function ErrorFallback({ error, resetError }: Props) {
  const { t } = useTranslation('screens:Error');
  const [showsLog, setShowsLog] = useState(false);

  // The reset does not wait for the restart, so the failed screen gets another try even if the
  // host refuses.
  function restart() {
    resetError();
    // If the host can't restart the app, the user continues with the screen that was rendered again.
    BundleManager.restartCurrentBundle().catch(() => undefined);
  }
  return (
    <View role="main" style={styles.screen}>
      <Text type="h3">{t('title')}</Text>
      <Text>{t('subtitle')}</Text>
      <Text type="caption">{t('description')}</Text>
      <Row style={styles.buttons}>
        <Button
          label={t('log')}
          background="grey300"
          color="black"
          aria-expanded={showsLog}
          onPress={() => setShowsLog(!showsLog)}
        />
        <Button label={t('restart')} onPress={restart} />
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

/**
 * With flexGrow 0 the log is as high as its text, and from 150 on it scrolls.
 */
const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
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
