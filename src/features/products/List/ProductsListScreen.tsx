import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Row, Text } from '~/components';
import { ProductItem } from '~/components/cards/ProductItem';
import { FormInputs, ScannerButton } from '~/components/form';
import { generateKey, getAmountLabel } from '~/core/labels';
import { type RootState, store } from '~/core/store';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { useOpenPart } from '../Form/useOpenPart';
import { selectKeysOnOrder } from '../models/orderParts';
import { findById } from '../rules/ids';
import { toNumber } from '../rules/ledger';
import { parseQR } from '../rules/parseQR';
import { getRowKey, getUnit, isBatchRow, isSerialRow, type ProductRow, placeOf } from '../rules/rows';
import { ProductRowSkeleton } from './ProductRowSkeleton';
import { useProductSearch } from './useProductSearch';

const { Search } = FormInputs;

/** All products in stock. The user searches or scans one to add it to the order. */
export function ProductsListScreen() {
  const { t } = useTranslation();
  const { openBeside } = useNavigation();
  const { text, rows, type, scan } = useProductSearch();
  const [unknownCode, setUnknownCode] = useState('');
  const isSearching = useSelector(({ loading }: RootState) => loading.effects.products.searchProducts);
  const { rowKey: openKey } = useOpenPart();
  const keysOnOrder = useSelector(selectKeysOnOrder);
  const isOnOrder = (row: ProductRow) => keysOnOrder.has(getRowKey(row));

  /** A part that the order already has opens with its lines. */
  function open(row: ProductRow) {
    store.dispatch.products.addProducts([row]);
    store.dispatch.products.getProducts([placeOf(row.ProductStock)]);
    const hasBatchList = isBatchRow(row) && !isSerialRow(row);
    openBeside(hasBatchList ? ERoute.PRODUCTS_BATCH_LIST : ERoute.EDIT_PRODUCT_FORM, {
      rowKey: getRowKey(row),
      move: ERoute.PRODUCTS_LIST,
      isCreate: true,
    });
  }

  async function take(scanned: string) {
    const code = parseQR(scanned).trim();
    setUnknownCode('');
    const found = code && (await scan(code));
    if (!found) return;
    const idOf = ({ Product }: ProductRow) => Product.ProductId;
    const hit = findById(found, code, idOf) ?? found.find(row => idOf(row)?.includes(code));
    // The product may be in stock at several places. The order may already have it from one of them.
    const places = found.filter(row => hit && idOf(row) === idOf(hit));
    const row = places.find(isOnOrder) ?? hit;
    if (row) open(row);
    else setUnknownCode(code);
  }

  return (
    <View style={styles.screen}>
      <View style={styles.head}>
        <Text type="body2">{t('screens:ProductsList.title', { total: rows.length })}</Text>
        {!!unknownCode && (
          <Text type="caption" color="red500" aria-live="polite">
            {t('notifications:product.notFound', { id: generateKey(unknownCode) })}
          </Text>
        )}
        <Row style={styles.inputs}>
          <View style={styles.search}>
            <Search
              value={text}
              onChangeText={typed => {
                setUnknownCode('');
                type(typed);
              }}
              placeholder={t('screens:ProductsList.search')}
              aria-label={t('screens:ProductsList.search')}
              loading={isSearching}
            />
          </View>
          <ScannerButton disabled={isSearching} onDataReceived={take} />
        </Row>
      </View>
      <List
        data={rows}
        keyExtractor={row => row.ProductStock.ProductStockId ?? getRowKey(row)}
        initialNumToRender={15}
        ItemSeparatorComponent={Line}
        ListEmptyComponent={
          isSearching ? (
            <ProductRowSkeleton rows={20} />
          ) : (
            <Text color="grey500" align="center" style={styles.empty}>
              {t('screens:ProductsList.empty')}
            </Text>
          )
        }
        renderItem={({ item }) => {
          const stock = toNumber(item.ProductStock.Stock);
          return (
            <ProductItem
              row={item}
              allowBatchTag
              disableTypeTags
              sublabel={getAmountLabel(stock, getUnit(item))}
              focused={openKey === getRowKey(item)}
              disabled={!stock || isOnOrder(item)}
              onPress={() => open(item)}
            />
          );
        }}
      />
    </View>
  );
}

const Line = () => <View style={styles.line} />;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  head: { gap: 8, padding: 10 },
  inputs: { gap: 8 },
  search: { flex: 1 },
  line: { height: 1 },
  empty: { padding: 20 },
});
