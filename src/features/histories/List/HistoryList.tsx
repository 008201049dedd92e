/*
 * Lists the history of an asset for a screen that supplies the query, the sort fields and the card
 * of an entry. What the user sets in the filter bar joins that query in useHistory, which hands
 * back the entries read so far and nextPage. Scrolling to the end and pressing the failure notice
 * both lead to nextPage.
 */
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '~/components';
import { FilterBar } from '~/components/FilterBar';
import { LoadFailure } from '~/components/LoadFailure';
import { Spinner } from '~/components/Spinner';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { useFilters } from '~/kit';
import { type HistoryQuery, useHistory } from './useHistory';

/**
 * `search` and `orderBy` come from the filter bar, so a screen can't set them.
 */
interface Props<Entry> extends Omit<HistoryQuery<Entry>, 'search' | 'orderBy'> {
  /** The fields by which the user can sort in place of `sort`. */
  sorts: { label: string; value: string }[];
  renderEntry: (entry: Entry) => ReactElement;
}

/** What was done at an asset, with a bar to search and sort it. */
export function HistoryList<Entry>({ sorts, renderEntry, ...query }: Props<Entry>) {
  const { t } = useTranslation('commons');
  const { control, search, sort, orderBy } = useFilters();
  // While the bar gives no sort field, the list is sorted by the screen's own `sort`.
  const history = useHistory({ ...query, search, sort: sort || query.sort, orderBy });
  // Only `isComplete` allows the text for an empty list: while a page loads or after a failure, no
  // entries doesn't yet mean that there are none.
  const { entries, isLoading, isComplete, hasFailed, nextPage } = history;
  return (
    <View style={styles.screen}>
      <FilterBar control={control} data={sorts} prefix={t('sortBy')} placeholder={t('search')} />
      <List
        data={entries}
        keyExtractor={entry => query.getId(entry) ?? ''}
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
