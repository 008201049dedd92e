/*
 * Ties the filter bar to the filters kept in the store. The mode picks the key under which the
 * search and the number of filters are read, and typed text is dispatched under the same key, so
 * the lists don't mix up their searches.
 */
import { useSelector } from 'react-redux';
import { FilterBar } from '~/components/FilterBar';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useFilters } from '~/kit';
import { selectFilters } from '~/models/orders/list/filters';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, SMARTFORM_TYPES } from '~/schema';
import { filterKeys } from './listed';

/** The search, and for the list of the whole order also a filter. Both are kept when the list is closed. */
export function SmartFormListFilterBar({ mode, assetId }: { mode: SMARTFORM_TYPES; assetId: string }) {
  const { t } = useTranslation('commons');
  const { navigate } = useNavigation();
  const key = filterKeys[mode];
  const { search, count } = useSelector((state: RootState) => selectFilters(state, key));
  const { getOrderSmartFormFilters, setActiveFilters } = store.dispatch.filters;
  const { control } = useFilters({
    search,
    filters: count,
    onSearch: value => setActiveFilters({ key, name: 'search', value }),
  });

  async function openFilters() {
    // The filters are fetched before the screen for them opens. If that fails, the navigation is
    // not reached.
    await getOrderSmartFormFilters();
    navigate(ERoute.FILTERS, { type: key });
  }
  // A list of permits, or one narrowed to an asset such as "valve", gets no handler for filters,
  // only the search.
  const hasFilters = mode === SMARTFORM_TYPES.SMARTFORM && !assetId;
  return (
    <FilterBar
      control={control}
      placeholder={t('search')}
      disableSorting
      onFilterPress={hasFilters ? openFilters : undefined}
    />
  );
}
