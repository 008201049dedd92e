/*
 * Draws six rows of bars, where each inner array is a row and each number a bar's width. The
 * joined widths are the row's key, so two rows must not have equal widths.
 */
import { StyleSheet } from 'react-native';
import { Card, Row } from '~/components';
import { Skeleton } from '~/components/Skeleton';

/** The placeholder for an order that is still being loaded. */
export const OrderCardSkeleton = () => (
  <Card dir="column" aria-hidden>
    {[[45, 40, 55, 50], [240], [130, 110], [120, 130], [220], [130, 135]].map(widths => (
      <Row key={widths.join()} style={styles.row}>
        {widths.map((width, index) => (
          <Skeleton key={index.toString()} type="rectangle" height={16} width={width} />
        ))}
      </Row>
    ))}
  </Card>
);

const styles = StyleSheet.create({ row: { gap: 10, marginBottom: 10 } });
