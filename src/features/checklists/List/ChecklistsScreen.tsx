/*
 * Lists checklists that can be searched and sorted, either for the whole order or for the selected
 * asset. Both screens share one list, which takes the entries from the store, filters them, groups
 * them by asset or task and sorts inside each group. A press opens the form beside the list and
 * passes on the lock.
 */
import { type RouteProp, useRoute } from '@react-navigation/native';
import { useMemo } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { FilterBar } from '~/components/FilterBar';
import { groupBy } from '~/core/helpers/lists';
import { searchFor } from '~/core/search';
import { compareTexts } from '~/core/sorting';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useFilters } from '~/kit';
import type { ChecklistOwner } from '~/models/checklists/joinAnswers';
import { type ListedChecklist, selectChecklists } from '~/models/checklists/listed';
import type { ParamList } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { ChecklistCard } from './ChecklistCard';

/** The checklists of the open order. */
export const ChecklistsScreen = () => <ChecklistList />;

/** The checklists of the selected asset. */
export const AssetChecklistsScreen = () => (
  <ChecklistList assetId={useSelector((state: RootState) => state.assets.selectedId)} />
);

const byStatus = (one: ListedChecklist, other: ListedChecklist) => one.status - other.status;
const byTitle = (one: ListedChecklist, other: ListedChecklist) =>
  compareTexts(one.checklist.title, other.checklist.title);
/**
 * Compares digits as numbers, so that "A9" comes before "A10".
 */
const byId = (one: ListedChecklist, other: ListedChecklist) =>
  one.checklist.externalId.localeCompare(other.checklist.externalId, undefined, { numeric: true });

function ChecklistList({ assetId }: { assetId?: string }) {
  const { t } = useTranslation('commons');
  const { params } = useRoute<RouteProp<ParamList, 'CHECKLIST'>>();
  const { openBeside } = useNavigation();
  // Sorted by status until the user picks something else. The values offered in the filter bar are
  // the ones compared below; whatever is neither 'status' nor 'title' sorts by id.
  const { control, search, sort, orderBy } = useFilters({ sort: 'status' });
  const listed = useSelector((state: RootState) => selectChecklists(state, assetId));
  // The search looks at the checklist's title and its owner's. Sorting works in place, but
  // `filter` has made a new array before, so the list from the store keeps its order. For a
  // descending order the arguments are swapped instead of the result being reversed, so entries
  // that compare as equal stay in the same order either way.
  const groups = useMemo(() => {
    const compare = sort === 'status' ? byStatus : sort === 'title' ? byTitle : byId;
    const isFound = searchFor(search);
    const found = listed.filter(({ checklist, ownerTitle }) => isFound(checklist.title, ownerTitle));
    return [...groupBy(found, ({ owner }) => owner.assetId ?? owner.taskId)].map(([, group]) =>
      group.sort((one, other) => (orderBy === 'desc' ? compare(other, one) : compare(one, other))),
    );
  }, [listed, search, sort, orderBy]);

  // `isLocked` is added only when it is true; otherwise the param is absent and the form falls
  // back to its default, false.
  const open = (owner: ChecklistOwner) =>
    openBeside(ERoute.CHECKLIST_FORM, { owner, ...(params?.isLocked && { isLocked: true }) });
  return (
    <View style={styles.screen}>
      <FilterBar
        control={control}
        placeholder={t('search')}
        prefix={t('sortBy')}
        data={[
          { label: t('status'), value: 'status' },
          { label: t('name'), value: 'title' },
          { label: t('externalId'), value: 'id' },
        ]}
      />
      <ScrollView contentContainerStyle={styles.list}>
        {groups.map(group => (
          <View key={group[0]?.key} style={styles.group}>
            {/* Tells apart the same checklist for two tasks or assets. */}
            {!assetId && (
              <Text type="body2" color="grey700">
                {group[0]?.ownerTitle}
              </Text>
            )}
            {group.map(entry => (
              <ChecklistCard key={entry.key} entry={entry} onPress={() => open(entry.owner)} />
            ))}
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { gap: 16, padding: 10 },
  group: { gap: 8 },
});
