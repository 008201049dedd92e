import type { ReactNode } from 'react';
import { createStylesheet, Text, View } from '~/kit';

interface ExampleProps {
  /** What is to be seen. */
  of: string;
  /** Puts the states beside each other. */
  inRow?: boolean;
  children: ReactNode;
}

/** A block in its states, with a caption. */
export const Example = ({ of, inRow = false, children }: ExampleProps) => (
  <View style={styles.example}>
    <Text typography="caption" color="grey600">
      {of}
    </Text>
    <View style={inRow ? styles.row : styles.column}>{children}</View>
  </View>
);

const styles = createStylesheet(({ spacing }) => ({
  example: { gap: spacing.m },
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: spacing.xl,
    rowGap: spacing.xxxl,
  },
  column: { gap: spacing.m },
}));
