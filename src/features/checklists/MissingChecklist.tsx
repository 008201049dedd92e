import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Icon, Text } from '~/components';
import { CardSkeleton } from '~/components/Skeleton';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';

/**
 * Shown in place of a checklist whose questions the device doesn't have. They are downloaded as soon as there is a
 * connection.
 */
export function MissingChecklist() {
  const { t } = useTranslation('screens');
  const hasInternet = useSelector(({ app }: RootState) => app.hasInternet);
  const [isFetching, setFetching] = useState(true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new connection is worth another try
  useEffect(() => {
    const { checklist, checklistData } = store.dispatch;
    setFetching(true);
    Promise.allSettled([checklist.getMissingChecklists(true), checklistData.getChecklistData()]).then(() =>
      setFetching(false),
    );
  }, [hasInternet]);

  if (isFetching)
    return (
      <View style={styles.screen} aria-busy>
        {['first', 'second', 'third', 'fourth', 'fifth'].map(name => (
          <CardSkeleton key={name} />
        ))}
      </View>
    );
  return (
    <View style={[styles.screen, styles.message]}>
      <Icon name="wifi-off" size={40} color="grey700" />
      <Text color="grey700" align="center">
        {t(hasInternet ? 'Error.description' : 'Documents.errors.noConnection')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, padding: 10 },
  message: { alignItems: 'center', justifyContent: 'center', gap: 15 },
});
