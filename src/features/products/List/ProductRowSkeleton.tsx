/*
 * Draws the given number of equal rows, each with three bars on one side and a short one on the
 * other.
 */
import { StyleSheet, View } from 'react-native';
import { Skeleton } from '~/components/Skeleton';
import { theme } from '~/components/theme';

/** Stands for products while they load. */
export const ProductRowSkeleton = ({ rows }: { rows: number }) =>
  Array.from({ length: rows }, (_, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: all are equal
    <View key={index} style={styles.row}>
      <View style={styles.texts}>
        <Skeleton type="rectangle" width={180} />
        <Skeleton type="rectangle" width={90} />
        <Skeleton type="rectangle" width={90} />
      </View>
      <Skeleton type="rectangle" width={50} />
    </View>
  ));

/**
 * The margin stands in for the line between products: the list draws these rows as one element,
 * without separators.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    marginBottom: 1,
    padding: 10,
    backgroundColor: theme.colors.white,
  },
  texts: { gap: 6 },
});
