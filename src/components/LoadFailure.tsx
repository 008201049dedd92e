import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { Icon } from './Icon';
import { Column } from './Stack';
import { Text } from './Text';

/** Tells why something can't be read from the cloud. A press tries again. */
export function LoadFailure({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation('screens');
  const isOnline = useSelector(({ app }: RootState) => app.hasInternet);
  // The reason stays the same when the connection is back.
  const [wasOffline, setWasOffline] = useState(!isOnline);
  if (!isOnline && !wasOffline) setWasOffline(true);
  return (
    <Column align="center" onPress={onPress} style={styles.failure}>
      <Icon name="refresh" color="main" />
      <Text align="center">{t(wasOffline ? 'Documents.errors.noConnection' : 'Error.description')}</Text>
    </Column>
  );
}

const styles = StyleSheet.create({ failure: { gap: 8, minHeight: 48, padding: 24 } });
