import { StyleSheet, View } from 'react-native';
import { Row, Text } from '~/components';
import { theme } from '~/components/theme';
import { store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { Filter, useDimensions, useFilters } from '~/kit';
import { getOrderSort } from '~/models/orders/orderListSort';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { useListFilter } from './useListFilter';

/** The search, the sorting and the filters of the list. They are kept in the store, even when the screen is closed. */
export function OrderListHeader({ count = 0 }: { count?: number }) {
  const { t } = useTranslation();
  const { isTablet } = useDimensions();
  const { navigate } = useNavigation();
  const { isPoolOrder, key, search, sort, orderBy, stage, count: filters } = useListFilter();
  const { getOrderFilters, setActiveFilters } = store.dispatch.filters;
  const { control } = useFilters({
    search,
    sort,
    orderBy,
    stage,
    filters,
    onSearch: value => setActiveFilters({ key, name: 'search', value }),
    onSort: value => setActiveFilters({ key, name: 'sort', value }),
    onOrderBy: value => setActiveFilters({ key, name: 'orderBy', value }),
    changeStage: value => setActiveFilters({ key, name: 'stage', value }),
  });

  async function openFilters() {
    await getOrderFilters();
    navigate(ERoute.FILTERS, { type: key });
  }
  return (
    <Row style={styles.header}>
      {isTablet && <Text>{t('screens:Orders.count', { orders: count })}</Text>}
      <View style={styles.filter}>
        <Filter
          control={control}
          data={getOrderSort(isPoolOrder)}
          prefix={t('commons:sortBy')}
          placeholder={t('commons:search')}
          onFilterPress={openFilters}
        />
      </View>
    </Row>
  );
}

const styles = StyleSheet.create({
  header: { gap: 15, paddingHorizontal: 10, backgroundColor: theme.colors.white },
  filter: { flex: 1 },
});
