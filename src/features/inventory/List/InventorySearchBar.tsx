/*
 * Connects the shared filter bar to the inventory. Typed text goes through useFilters to the
 * caller's onSearch, and the bar keeps no copy of it here. The filter button leads to the common
 * filter screen, told by its type which filters to show.
 */
import { useSelector } from 'react-redux';
import { FilterBar } from '~/components/FilterBar';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useFilters } from '~/kit';
import { selectFilters } from '~/models/orders/list/filters';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, FILTER_TYPES } from '~/schema';

/** The search and the button for the filters. */
export function InventorySearchBar({ onSearch }: { onSearch: (text: string) => void }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  const { count } = useSelector((state: RootState) => selectFilters(state, FILTER_TYPES.inventory));
  const { control } = useFilters({ filters: count, onSearch });

  async function openFilters() {
    // The screen opens after the inventory filters have been fetched. If that fails, the
    // navigation doesn't happen.
    await store.dispatch.filters.getInventoryFilters();
    navigate(ERoute.FILTERS, { type: FILTER_TYPES.inventory });
  }
  return (
    <FilterBar
      control={control}
      prefix={t('commons:sortBy')}
      placeholder={t('screens:Inventory.search.placeholder')}
      disableSorting
      onFilterPress={openFilters}
    />
  );
}
