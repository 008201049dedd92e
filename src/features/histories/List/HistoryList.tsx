import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '~/components';
import { FilterBar } from '~/components/FilterBar';
import { LoadFailure } from '~/components/LoadFailure';
import { Spinner } from '~/components/Spinner';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import type { useFilters } from '~/kit';
import type { useHistory } from './useHistory';

interface Props<Entry> {
  history: ReturnType<typeof useHistory<Entry>>;
  control: ReturnType<typeof useFilters>['control'];
  sorts: { label: string; value: string }[];
  getId: (entry: Entry) => string | undefined;
  renderEntry: (entry: Entry) => ReactElement;
}

/** What was done at an asset, with a bar to search and sort it. */
export function HistoryList<Entry>({ history, control, sorts, getId, renderEntry }: Props<Entry>) {
  const { t } = useTranslation('commons');
  const { entries, isLoading, isComplete, hasFailed, nextPage } = history;
  return (
    <View style={styles.screen}>
      <FilterBar control={control} data={sorts} prefix={t('sortBy')} placeholder={t('search')} />
      <List
        data={entries}
        keyExtractor={entry => getId(entry) ?? ''}
        renderItem={({ item }) => renderEntry(item)}
        // After a failure only a press reads on.
        onEndReached={hasFailed ? undefined : nextPage}
        ListEmptyComponent={isComplete ? <Text align="center">{t('empty')}</Text> : null}
        ListFooterComponent={
          hasFailed ? (
            <LoadFailure onPress={nextPage} />
          ) : isLoading ? (
            <Spinner style={styles.spinner} />
          ) : null
        }
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.list}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { gap: 8, padding: 8, paddingBottom: 80 },
  spinner: { padding: 24 },
});
