import { useRoute } from '@react-navigation/native';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Row, Text } from '~/components';
import { useNavigation } from '~/components/navigation/useNavigation';
import { theme } from '~/components/theme';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { Filter, useDimensions, useFilters } from '~/kit';
import { selectFilters } from '~/models/filters';
import { getOrderSort } from '~/models/orderListSort';
import { ERoute, FILTER_TYPES } from '~/schema';
import type { OrderListRoute } from './OrderListScreen';

/** Searches, sorts and filters the list. What is chosen lies in the store, and so outlives the screen. */
export function OrderListHeader({ count = 0 }: { count?: number }) {
  const { t } = useTranslation();
  const { isTablet } = useDimensions();
  const { navigate } = useNavigation();
  const { isPoolOrder } = useRoute<OrderListRoute>().params;
  const key = isPoolOrder ? FILTER_TYPES.pool : FILTER_TYPES.orders;
  const {
    search,
    sort,
    orderBy,
    stage,
    count: filters,
  } = useSelector((state: RootState) => selectFilters(state, key));
  const { getOrderFilters, setActiveFilters } = store.dispatch.filters;
  const { control } = useFilters({
    ...{ search, sort, orderBy, stage, filters },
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
      <Filter
        control={control}
        data={getOrderSort(isPoolOrder)}
        prefix={t('commons:sortBy')}
        placeholder={t('commons:search')}
        onFilterPress={openFilters}
      />
    </Row>
  );
}

const styles = StyleSheet.create({
  header: { gap: 15, paddingHorizontal: 10, backgroundColor: theme.colors.white },
});
