/*
 * Lists stock by page, narrowed by the typed text and by the filters in the store. The search bar
 * hands its text up into local state, and together with the selected filters it forms the query. A
 * press on a row opens the details with that row as parameter. The parameters of the open details
 * come back in turn and mark the matching row in the list.
 */
import { memo, useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { ProductItem } from '~/components/cards/ProductItem';
import { Spinner } from '~/components/Spinner';
import { setTestID, testIds } from '~/components/testIds';
import { theme } from '~/components/theme';
import { getAmountLabel } from '~/core/labels';
import { List } from '~/headless/List';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import {
  selectInventoryOrganizations,
  selectInventoryStorageLocations,
  selectIsDisabledStock,
} from '~/models/orders/list/filters';
import { useNavigation } from '~/routing/useNavigation';
import { useOpenParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { InventorySearchBar } from './InventorySearchBar';
import { type StockRow, useQueryStock } from './useQueryStock';

/** The spare parts in stock, in the vans and in the stores. */
export function InventoryScreen() {
  const { t } = useTranslation();
  const isTablet = useIsTablet();
  const [search, setSearch] = useState('');
  // The selectors are hooks inside the argument, so they must run on each render and can't be made
  // conditional. A changed filter in the store renders the screen again with a new query.
  const { data, total, isFetching, nextPage } = useQueryStock(
    {
      searchQueryProduct: search,
      isDisabledStock: useSelector(selectIsDisabledStock),
      storageLocations: useSelector(selectInventoryStorageLocations),
      organizations: useSelector(selectInventoryOrganizations),
    },
    { usePagination: true },
  );
  const { jumpOnStack } = useNavigation();
  const openId = useOpenParams(ERoute.PRODUCT_DETAILS)?.product?.ProductStock?.ProductStockId;
  // The function stays the same as long as jumpOnStack does. A new one on each render would defeat
  // the memo of StockItem. The whole row is passed because the details screen reads its fields
  // from it.
  const open = useCallback(
    (product: StockRow) => jumpOnStack(ERoute.PRODUCT_DETAILS, { product }),
    [jumpOnStack],
  );
  // The spinner shows only while there are no rows at all, so fetching a further page leaves the
  // title in place. The title gives the total, since the rows may be just the first pages. The
  // check of openId matters: without it, a row lacking an id would equal the undefined openId and
  // be marked.
  return (
    <View style={styles.screen}>
      <InventorySearchBar onSearch={setSearch} />
      <View style={[styles.card, isTablet && styles.inset]}>
        {isFetching && !data.length ? (
          <Spinner style={styles.busy} />
        ) : (
          <Text {...setTestID(testIds.inventory.title)} role="heading" type="body2" style={styles.title}>
            {data.length ? t('commons:products', { value: total }) : t('screens:Inventory.empty')}
          </Text>
        )}
        <Line />
        <List
          {...setTestID(testIds.inventory.listId)}
          data={data}
          keyExtractor={({ ProductStock }) => ProductStock.ProductStockId ?? ''}
          renderItem={({ item }) => (
            <StockItem
              row={item}
              focused={!!openId && item.ProductStock.ProductStockId === openId}
              onPress={open}
            />
          )}
          ItemSeparatorComponent={Line}
          initialNumToRender={15}
          maxToRenderPerBatch={20}
          onEndReached={nextPage}
          keyboardShouldPersistTaps="handled"
        />
      </View>
    </View>
  );
}

interface StockItemProps {
  row: StockRow;
  focused: boolean;
  /**
   * Takes the row, so that one function can serve the whole list.
   */
  onPress: (row: StockRow) => void;
}

/**
 * Renders again only when the row, its mark or the handler changes. Opening another product thus
 * touches two rows, the old and the new one, if the rest stays the same.
 */
const StockItem = memo(({ row, focused, onPress }: StockItemProps) => {
  // An empty unit on the stock falls back to the unit of the product, just as a missing one does.
  const { Stock, Unit } = row.ProductStock;
  return (
    <ProductItem
      row={row}
      // Parts with long names often differ at the end.
      nameLines={2}
      sublabel={getAmountLabel(Stock, Unit || row.Product.Unit)}
      allowBatchTag
      disableTypeTags
      focused={focused}
      onPress={() => onPress(row)}
    />
  );
});

const Line = () => <View style={styles.line} />;

/**
 * The hidden overflow clips the rows at the rounded corners, which only tablets get.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  card: { flex: 1, backgroundColor: theme.colors.white },
  inset: { margin: 10, borderRadius: 4, overflow: 'hidden' },
  title: { padding: 10 },
  busy: { padding: 10 },
  line: { height: 1, backgroundColor: theme.colors.grey300 },
});
