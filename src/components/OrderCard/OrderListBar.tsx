import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useDimensions, useFilters } from '~/kit';
import { selectFilters } from '~/models/orders/list/filters';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, type FILTER_TYPES } from '~/schema';
import { FilterBar } from '../FilterBar';
import { Row } from '../Stack';
import { Text } from '../Text';

interface Props {
  /** The list under whose name the store keeps all this, even when the screen is closed. */
  list: FILTER_TYPES;
  /** The number of orders; undefined until it is known. */
  count: number | undefined;
  sorts: { label: string; value: string }[];
  /** Fills the sheet with the filters before it opens. */
  loadFilters: () => Promise<void>;
  disabled?: boolean;
}

/** As wide as a digit. With it the search stays in place while the number changes. */
const DIGIT_SPACE = '\u2007';

/** The search, the sorting and the filters of a list of orders. */
export function OrderListBar({ list, count, sorts, loadFilters, disabled }: Props) {
  const { t } = useTranslation();
  const { isTablet } = useDimensions();
  const { navigate } = useNavigation();
  const { count: filters, ...chosen } = useSelector((state: RootState) => selectFilters(state, list));
  const { setActiveFilters } = store.dispatch.filters;
  const { control } = useFilters({
    ...chosen,
    filters,
    onSearch: value => setActiveFilters({ key: list, name: 'search', value }),
    onSort: value => setActiveFilters({ key: list, name: 'sort', value }),
    onOrderBy: value => setActiveFilters({ key: list, name: 'orderBy', value }),
    changeStage: value => setActiveFilters({ key: list, name: 'stage', value }),
  });

  async function openFilters() {
    await loadFilters();
    navigate(ERoute.FILTERS, { type: list });
  }
  return (
    <FilterBar
      control={control}
      data={sorts}
      prefix={t('commons:sortBy')}
      placeholder={t('commons:search')}
      onFilterPress={openFilters}
      disabled={disabled}
    >
      {isTablet && (
        <Row aria-hidden={count === undefined} style={count === undefined && styles.unknown}>
          <Text>{t('screens:Orders.count', { orders: count ?? 0 })}</Text>
          <Text aria-hidden>{DIGIT_SPACE.repeat(Math.max(0, 3 - String(count ?? 0).length))}</Text>
        </Row>
      )}
    </FilterBar>
  );
}

const styles = StyleSheet.create({ unknown: { opacity: 0 } });
