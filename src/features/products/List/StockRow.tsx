import { memo, useCallback } from 'react';
import { useSelector } from 'react-redux';
import { ProductItem } from '~/components/cards/ProductItem';
import { isSame } from '~/core/helpers/isSame';
import { getAmountLabel } from '~/core/labels';
import { type RootState, store } from '~/core/store';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { useOpenPart } from '../Form/useOpenPart';
import { selectKeysOnOrder } from '../models/orderParts';
import { toNumber } from '../rules/ledger';
import { getRowKey, getUnit, isBatchRow, isSerialRow, type ProductRow, placeOf } from '../rules/rows';

/** A product in stock. A press opens the form that adds it to the order. Each search reads its record anew. */
export const StockRow = memo(({ row }: { row: ProductRow }) => {
  const add = useAddProduct();
  const key = getRowKey(row);
  const isOpen = useOpenPart(({ rowKey }) => rowKey === key);
  const isOnOrder = useSelector((state: RootState) => selectKeysOnOrder(state).has(key));
  const stock = toNumber(row.ProductStock.Stock);
  return (
    <ProductItem
      row={row}
      allowBatchTag
      disableTypeTags
      sublabel={getAmountLabel(stock, getUnit(row))}
      focused={isOpen}
      disabled={!stock || isOnOrder}
      onPress={() => add(row)}
    />
  );
}, isSame);

/** Opens the form that adds a product to the order. A part that the order already has opens with its lines. */
export function useAddProduct() {
  const { openBeside } = useNavigation();
  return useCallback(
    (row: ProductRow) => {
      store.dispatch.products.addProducts([row]);
      store.dispatch.products.getProducts([placeOf(row.ProductStock)]);
      const hasBatchList = isBatchRow(row) && !isSerialRow(row);
      openBeside(hasBatchList ? ERoute.PRODUCTS_BATCH_LIST : ERoute.EDIT_PRODUCT_FORM, {
        rowKey: getRowKey(row),
        move: ERoute.PRODUCTS_LIST,
        isCreate: true,
      });
    },
    [openBeside],
  );
}
