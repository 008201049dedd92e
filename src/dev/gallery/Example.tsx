import type { ReactNode } from 'react';
import { createStylesheet, Text, View } from '~/kit';

interface ExampleProps {
  /** The caption. */
  of: string;
  /** Puts the children beside each other. */
  inRow?: boolean;
  children: ReactNode;
}

/** A component in its different states, with a caption. */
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
