import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Filter } from '~/kit';
import { Row } from './Stack';
import { theme } from './theme';

interface FilterBarProps extends ComponentProps<typeof Filter> {
  /** Shown before the search. */
  children?: ReactNode;
}

/** The bar at the top of a list. Its search stands at the same place on all screens. */
export const FilterBar = ({ children, ...filter }: FilterBarProps) => (
  <Row style={styles.bar}>
    {children}
    <View style={styles.filter}>
      <Filter {...filter} />
    </View>
  </Row>
);

const styles = StyleSheet.create({
  /** As high as its buttons, also if it has none. */
  bar: { gap: 15, minHeight: 48, paddingHorizontal: 10, backgroundColor: theme.colors.white },
  filter: { flex: 1 },
});
