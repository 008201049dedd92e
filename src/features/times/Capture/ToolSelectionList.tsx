/*
 * Offers the tools as checkboxes of which one at most is ticked, in a planned and an unplanned
 * group. The search bar writes its text into the store's filters, and the list reads it from there
 * to narrow the names. The list doesn't keep the choice: a press reports the tool to the parent,
 * which passes the new id back as `chosen`.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { FormInputs } from '~/components/form';
import { CardSkeleton } from '~/components/Skeleton';
import { getTranslationByDescription } from '~/core/labels';
import { searchFor } from '~/core/search';
import { compareTexts } from '~/core/sorting';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { Filter, useFilters } from '~/kit';
import { selectFilters } from '~/models/orders/list/filters';
import { selectCurrentWosa } from '~/models/orders/workOrderSchedulingAssignment';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, FILTER_TYPES } from '~/schema';
import { selectToolsList, type ToolEntry } from '../../tools/models/tools';

const { Checkbox } = FormInputs;
/**
 * The same key serves the filters in the store and the route of the filter screen, so both concern
 * the tools.
 */
const { tools: key } = FILTER_TYPES;

interface ToolSelectionListProps {
  chosen?: string;
  /** Receives nothing when the chosen tool is pressed again. */
  onChange: (tool?: ToolEntry) => void;
}

/** The tools whose time can be booked. Those that the order plans come first. */
export function ToolSelectionList({ chosen, onChange }: ToolSelectionListProps) {
  const { t } = useTranslation('screens:TimeCapture');
  const tools = useSelector(selectToolsList);
  const isLoading = useSelector(({ loading }: RootState) => loading.effects.tools.getAllTools);
  const planned = useSelector((state: RootState) => selectCurrentWosa(state).ToolIds);
  const { search } = useSelector((state: RootState) => selectFilters(state, key));
  // `useState` ignores later values, so this stays the tool that was chosen when the list opened.
  // Sorting by `chosen` instead would make rows jump under the user's finger at each press.
  const [first] = useState(chosen);
  // A reload keeps the known tools visible; the skeleton is for an empty list. This return must
  // stay below the hooks, whose order may not change between renders.
  if (isLoading && !tools.length) return <CardSkeleton />;

  const isFound = searchFor(search);
  // A tool without a title goes by its id, which can then also be searched. In the sort, if
  // `other` is the first tool, 1 - 0 gives 1 and `one` goes after it. If neither is, the 0 lets
  // the names decide.
  const found = tools
    .map(tool => ({
      tool,
      id: tool.Tool.ToolId ?? '',
      name: getTranslationByDescription(tool.Tool.Title) || (tool.Tool.ToolId ?? ''),
    }))
    .filter(({ name }) => isFound(name))
    .sort(
      (one, other) =>
        Number(other.id === first) - Number(one.id === first) || compareTexts(one.name, other.name),
    );
  // Splitting keeps the sorted order, so the tool chosen at first leads its own group and not
  // necessarily the whole list. Without planned ids, every tool counts as unplanned.
  const groups = [true, false].map(isPlanned => ({
    title: t(isPlanned ? 'plannedTools' : 'unplannedTools'),
    rows: found.filter(({ id }) => Boolean(planned?.includes(id)) === isPlanned),
  }));
  return (
    <View style={styles.list}>
      <ToolSearchBar />
      {groups.map(
        ({ title, rows }) =>
          rows.length > 0 && (
            <Card key={title} title={title} dir="column">
              {rows.map(({ tool, id, name }) => (
                <Checkbox
                  key={id}
                  label={name}
                  textType="body2"
                  value={id === chosen}
                  onChange={isChosen => onChange(isChosen ? tool : undefined)}
                  style={styles.row}
                />
              ))}
            </Card>
          ),
      )}
    </View>
  );
}

/** Searches and filters the tools. The filters are kept when the list closes. */
function ToolSearchBar() {
  const { t } = useTranslation('commons');
  const { navigate } = useNavigation();
  const { search, count } = useSelector((state: RootState) => selectFilters(state, key));
  const { getToolsFilters, setActiveFilters } = store.dispatch.filters;
  const { control } = useFilters({
    search,
    filters: count,
    onSearch: value => setActiveFilters({ key, name: 'search', value }),
  });

  // The filters are awaited before the navigation, so the filter screen doesn't open while they
  // are still being fetched.
  async function openFilters() {
    await getToolsFilters();
    navigate(ERoute.FILTERS, { type: key });
  }
  return <Filter control={control} placeholder={t('search')} disableSorting onFilterPress={openFilters} />;
}

const styles = StyleSheet.create({ list: { gap: 8 }, row: { minHeight: 48 } });
