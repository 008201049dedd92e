/*
 * Lists the products that useProductSearch finds and lets the user pick one by typing, by scanning
 * or by a press on its row. Typing only changes the rows, while a scan goes on to open the
 * matching product through useAddProduct. If a scan matches nothing, the code is kept as
 * unknownCode and shown in a message until the next scan or key.
 */
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Row, Text } from '~/components';
import { FormInputs, ScannerButton } from '~/components/form';
import { generateKey } from '~/core/labels';
import { type RootState, store } from '~/core/store';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { selectKeysOnOrder } from '../models/orderParts';
import { findById } from '../rules/ids';
import { parseQR } from '../rules/parseQR';
import { getRowKey, type ProductRow } from '../rules/rows';
import { ProductRowSkeleton } from './ProductRowSkeleton';
import { StockRow, useAddProduct } from './StockRow';
import { useProductSearch } from './useProductSearch';

const { Search } = FormInputs;

/** All products in stock. The user searches or scans one to add it to the order. */
export function ProductsListScreen() {
  const { t } = useTranslation();
  const { text, rows, type, scan } = useProductSearch();
  const [unknownCode, setUnknownCode] = useState('');
  const isSearching = useSelector(({ loading }: RootState) => loading.effects.products.searchProducts);
  const open = useAddProduct();

  async function take(scanned: string) {
    // A scan that leaves no text ends below without a message.
    const code = parseQR(scanned).trim();
    setUnknownCode('');
    const found = code && (await scan(code));
    // Undefined means that the user has searched for something else meanwhile, so this scan must
    // neither open a part nor complain. An empty array is truthy and goes on to the message.
    if (!found) return;
    const idOf = ({ Product }: ProductRow) => Product.ProductId;
    // If findById has no answer, the first id that contains the code is taken: 42 would then find
    // A-42.
    const hit = findById(found, code, idOf) ?? found.find(row => idOf(row)?.includes(code));
    // The product may be in stock at several places. The order may already have it from one of them.
    const places = found.filter(row => hit && idOf(row) === idOf(hit));
    // Read after the wait for the scan, so that parts added in the meantime count.
    const onOrder = selectKeysOnOrder(store.getState());
    // If a seal is in stock in the van and in a depot and the order has it from the depot, the
    // depot's row opens even when the van's was hit first.
    const row = places.find(place => onOrder.has(getRowKey(place))) ?? hit;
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
                // The message belongs to the last scan and would be wrong beside a typed text.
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
      <Rows rows={rows} isSearching={isSearching} />
    </View>
  );
}

interface RowsProps {
  /**
   * Has to be the same array until a search brings new rows. The memo compares it by identity, so
   * a copy made at each drawing would draw the list at each key.
   */
  rows: ProductRow[];
  /**
   * Matters only while there are no rows: it chooses between placeholders and the text for an
   * empty list.
   */
  isSearching: boolean;
}

/** Not drawn again while the user types. */
const Rows = memo(({ rows, isSearching }: RowsProps) => {
  const { t } = useTranslation('screens');
  return (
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
            {t('ProductsList.empty')}
          </Text>
        )
      }
      renderItem={renderRow}
    />
  );
});

const renderRow = ({ item }: { item: ProductRow }) => <StockRow row={item} />;

/**
 * Defined outside Rows, since React would mount each separator anew if its component were a new
 * function at each drawing.
 */
const Line = () => <View style={styles.line} />;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  head: { gap: 8, padding: 10 },
  inputs: { gap: 8 },
  search: { flex: 1 },
  line: { height: 1 },
  empty: { padding: 20 },
});
