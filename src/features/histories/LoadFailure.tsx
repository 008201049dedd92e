/*
 * Stands in for content that couldn't be read, and leaves the new attempt to the `onPress` of its
 * owner.
 */
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Column, Icon, Text } from '~/components';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';

/** Tells why something can't be read from the cloud. A press tries again. */
export function LoadFailure({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation('screens');
  // The text follows the connection as it is now, not the failure itself, so it changes when the
  // device goes on or off line.
  const isOnline = useSelector(({ app }: RootState) => app.hasInternet);
  return (
    <Column align="center" onPress={onPress} style={styles.failure}>
      <Icon name="refresh" color="main" />
      <Text align="center">{t(isOnline ? 'Error.description' : 'Documents.errors.noConnection')}</Text>
    </Column>
  );
}

const styles = StyleSheet.create({ failure: { gap: 8, minHeight: 48, padding: 24 } });
