/*
 * Shows the data of one order row as disabled inputs, under a title and icon derived from the row.
 * Everything comes with the row except the availability, which is selected from the store by
 * product id. The quantity is the total of the row's lines, set against a limit where there is
 * one.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FormInputs } from '~/components/form';
import { generateKey } from '~/core/labels';
import type { RootState } from '~/core/store';
import { useTranslation, writeNumber } from '~/i18n';
import { selectAvailability } from '../models/orderParts';
import { getTotalQuantity } from '../rules/ledger';
import { getProductHeaderLabel, getProductIcon, type OrderRow, withUnit } from '../rules/rows';
import { ProductSectionCard } from './ProductSectionCard';

const { TextInput } = FormInputs;

/** What is known of a product on the order, and its quantity so far. */
export function ProductInfoBlock({ row }: { row: OrderRow }) {
  const { t } = useTranslation('screens');
  const { Product, ProductStock, ProductText, StorageLocation, Planned, lines } = row;
  const availability = useSelector((state: RootState) => selectAvailability(state, Product.ProductId));
  // With 2 planned and 9 in stock a planned part shows / 2 and an unplanned one / 9. A planned
  // part without an amount gets no limit; it doesn't fall back on the stock.
  const limit = Planned ? Planned.Amount : ProductStock.Stock;
  // Only a missing limit is left out below. A limit of 0 is still shown as / 0.
  return (
    <ProductSectionCard title={getProductHeaderLabel(row)} icon={getProductIcon(row)}>
      <View style={styles.fields}>
        <TextInput disabled label={t('Products.productId')} value={generateKey(Product.ProductId)} />
        <TextInput disabled label={t('Products.storageBin')} value={ProductStock.StorageBinId} />
        <TextInput disabled label={t('Products.storageLocation')} value={StorageLocation?.Title} />
        <TextInput disabled label={t('Products.description')} value={ProductText.Text} />
        <TextInput
          disabled
          label={t('Products.manufacturePartNumber')}
          value={Product.ManufacturerPartNumber}
        />
        {!!availability && (
          <TextInput disabled label={t('Products.productAvailabilityStatus')} value={availability} />
        )}
        <TextInput
          disabled
          label={t('Products.quantity')}
          value={writeNumber(getTotalQuantity(lines))}
          unit={limit === undefined || limit === null ? undefined : `/ ${withUnit(row, limit)}`}
        />
      </View>
    </ProductSectionCard>
  );
}

const styles = StyleSheet.create({ fields: { gap: 16, paddingTop: 6 } });
