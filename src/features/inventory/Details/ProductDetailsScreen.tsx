/*
 * Shows one stock row that comes whole with the route parameters, so nothing is loaded here. The
 * row is split into its records and turned into pairs of a label name and a value, and pairs
 * without a value get no line. Serial numbers go to a second card, which appears only when there
 * are some.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Card, Tag } from '~/components';
import { FieldRow } from '~/components/FieldRow';
import { generateKey } from '~/core/labels';
import { useTranslation, writeNumber } from '~/i18n';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';

/** What is known of a product at one storage location. */
export function ProductDetailsScreen() {
  const { t } = useTranslation('screens');
  const { product = {} } = useRouteParams(ERoute.PRODUCT_DETAILS);
  // The route type makes the product and its records optional. The empty defaults let the lines
  // below read fields without checks.
  const { Product = {}, ProductStock = {}, ProductText = {}, StorageLocation = {} } = product;
  const { Batches = [], SerialIds = [] } = ProductStock;
  // Batches A1 and A2 become "A1, A2", while no batches give an empty text and so no line. The
  // literal types from "as const" let the names complete the translation keys.
  const fields = [
    ['name', ProductText.Text],
    ['id', generateKey(Product.ProductId)],
    ['storageLocation', StorageLocation.Title],
    ['batches', Batches.map(({ BatchId }) => BatchId).join(', ')],
    ['bin', generateKey(ProductStock.StorageBinId)],
    ['organization', generateKey(ProductStock.OrganizationId)],
    ['manufacturerPartsNumber', Product.ManufacturerPartNumber],
    ['quantity', writeNumber(ProductStock.Stock ?? 0)],
    ['unit', ProductStock.Unit],
  ] as const;
  return (
    <ScrollView contentContainerStyle={styles.content}>
      <Card dir="column" icon="info" title={t('ProductDetails.card.title')} titleProps={heading}>
        {fields.map(
          ([name, value]) =>
            !!value && <FieldRow key={name} field={`${t(`ProductDetails.card.${name}`)}:`} value={value} />,
        )}
      </Card>
      {SerialIds.length > 0 && <SerialCard serialIds={SerialIds} />}
    </ScrollView>
  );
}

/** The serial numbers of the units in stock. There can be many, so the card is folded at first. */
function SerialCard({ serialIds }: { serialIds: string[] }) {
  const { t } = useTranslation('screens');
  // The tags are keyed by position, so an id that occurs twice still gets two distinct keys.
  return (
    <Card
      type="collapsible"
      dir="column"
      icon="grid-3x3"
      title={t('ProductDetails.serialIds')}
      titleProps={heading}
      Right={null}
    >
      <View style={styles.serials}>
        {serialIds.map((id, place) => (
          <Tag
            key={place.toString()}
            type="contained"
            background="grey300"
            label={id}
            style={styles.serial}
          />
        ))}
      </View>
    </Card>
  );
}

/**
 * Read only when a card renders, so it may stand below the components.
 */
const heading = { type: 'h6', role: 'heading' } as const;

const styles = StyleSheet.create({
  content: { gap: 10, padding: 10 },
  serials: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  serial: { maxWidth: '100%' },
});
