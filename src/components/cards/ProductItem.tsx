/*
 * Draws one product as a card that can be pressed: coloured tags on top, then the name with the
 * sublabel at its right, then the manufacturer's part number if there is one. The records of the
 * row and the flags of the caller first become a fixed list of possible tags, and drawing skips
 * those whose label came out falsy. It holds no state, so a changed row or flag shows with the
 * next render.
 */
import { StyleSheet, View, type ViewProps } from 'react-native';
import { generateKey } from '~/core/labels';
import type { PlannedProduct, ProductRow } from '~/features/products/rules/rows';
import { useTranslation } from '~/i18n';
import { Card } from '../Card';
import { Row } from '../Stack';
import { Tag } from '../Tag';
import { Text } from '../Text';
import { setTestID, testIds } from '../testIds';

interface ProductItemProps extends ViewProps {
  /**
   * A row counts as planned as soon as it has Planned, even if isPlanned is not set. Its Location
   * then takes precedence over the storage bin of the stock.
   */
  row: ProductRow & { Planned?: PlannedProduct };
  /** At the right end, such as a quantity. */
  sublabel?: string;
  onPress?: () => void;
  disabled?: boolean;
  /** Marks the product that is shown beside the list. */
  focused?: boolean;
  /**
   * Without this flag the batch tag stays away, even when the stock has batches.
   */
  allowBatchTag?: boolean;
  /** Shows the tag for planned products, whatever else is known. */
  isPlanned?: boolean;
  /** How many lines the name can have. */
  nameLines?: number;
  /** Hides the tags for planned and unplanned products. */
  disableTypeTags?: boolean;
  serialId?: string;
  productAvailabilityStatus?: string;
}

/** A product in a list. */
export function ProductItem({ row, sublabel = '0', disabled = false, ...props }: ProductItemProps) {
  const { onPress, allowBatchTag, isPlanned, disableTypeTags, serialId, productAvailabilityStatus } = props;
  // What is left in rest is spread on Card first, so the props written after it win over any of
  // the same name.
  const { focused, nameLines = 1, style, ...rest } = props;
  const { t } = useTranslation('commons');
  const { Product, ProductStock, ProductText, StorageLocation, Planned } = row;
  // With neither flag set, a row without Planned is tagged as unplanned. disableTypeTags hides
  // that tag, and also the planned tag that comes from the row, but not the one that isPlanned
  // asks for: with both flags set, the planned tag still shows.
  const isUnplanned = !disableTypeTags && !isPlanned && !Planned;
  // The order here is the order on screen. An entry stays in the list even when its label is
  // undefined, false or empty, so its index, which serves as the React key, doesn't shift when
  // another tag comes or goes. The location uses || so that an empty Planned.Location also falls
  // back to the storage bin.
  const tags = [
    { label: generateKey(Product.ProductId), colors: ['grey300', 'grey700'], id: testIds.product.productId },
    { label: productAvailabilityStatus, colors: ['grey300', 'grey700'] },
    {
      label: generateKey(Planned?.Location || ProductStock.StorageBinId),
      colors: ['lightBlue50', 'lightBlue500'],
      id: testIds.product.storageBinId,
    },
    {
      label: allowBatchTag && Boolean(ProductStock.Batches?.length) && t('static.batch'),
      colors: ['green50', 'green500'],
      id: testIds.product.batch,
    },
    {
      label: StorageLocation?.Title,
      colors: ['amber50', 'amber500'],
      id: testIds.product.storageLocation,
    },
    { label: generateKey(serialId), colors: ['blueGrey50', 'blueGrey500'] },
    {
      label: (isPlanned || (Planned && !disableTypeTags)) && t('static.planned'),
      colors: ['green50', 'main'],
    },
    { label: isUnplanned && t('static.unplanned'), colors: ['red50', 'red500'] },
  ];
  return (
    <Card
      {...rest}
      type="navigation"
      dir="column"
      disabled={disabled}
      focused={focused}
      onPress={onPress}
      style={[disabled && styles.disabled, style]}
    >
      <View style={styles.tags}>
        {tags.map(
          ({ label, colors: [background, color], id }, place) =>
            !!label && (
              <Tag
                {...setTestID(id)}
                key={place.toString()}
                type="contained"
                background={background}
                color={color}
                label={label}
                titleProps={{ type: 'caption', numberOfLines: 1 }}
                style={styles.tag}
              />
            ),
        )}
      </View>
      <Row justify="space-between" style={styles.line}>
        <Text
          {...setTestID(testIds.product.productText)}
          type="body2"
          numberOfLines={nameLines}
          style={styles.text}
        >
          {ProductText.Text || generateKey(Product.ProductId)}
        </Text>
        <Text {...setTestID(testIds.product.productStock)} type="body2" style={styles.amount}>
          {sublabel}
        </Text>
      </Row>
      {!!Product.ManufacturerPartNumber && (
        <Text type="caption" color="black60">
          {Product.ManufacturerPartNumber}
        </Text>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  disabled: { opacity: 0.2 },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: 4 },
  tag: { maxWidth: '100%' },
  line: { gap: 10, paddingTop: 6 },
  text: { flexShrink: 1 },
  /** A long name would otherwise leave it one digit per line. */
  amount: { flexShrink: 0, maxWidth: '50%' },
});
