import type { ReactNode } from 'react';
import { type FlatListProps, Pressable, StyleSheet, View } from 'react-native';
import { List } from '~/headless/List';
import { Icon } from './Icon';
import { Text } from './Text';
import { theme } from './theme';

/** Rows within one frame with round corners. */
export const FramedList = <Item,>({ style, ...rest }: FlatListProps<Item>) => (
  <List ItemSeparatorComponent={Line} {...rest} style={[styles.list, style]} />
);

const Line = () => <View style={styles.line} />;

interface FramedRowProps {
  title: string;
  subtitle?: string;
  /** Stands before the texts. */
  left?: ReactNode;
  /** Stands between the texts and the arrow. */
  right?: ReactNode;
  /** Its content shows in the detail pane. */
  focused?: boolean;
  onPress: () => void;
}

/** A row that opens something. */
export const FramedRow = ({ title, subtitle, left, right, focused, onPress }: FramedRowProps) => (
  <Pressable
    role="button"
    aria-current={focused || undefined}
    onPress={onPress}
    style={[rowStyle, focused && styles.focused]}
  >
    {left}
    <View style={styles.texts}>
      <Text type="body2">{title}</Text>
      {!!subtitle && (
        <Text type="caption" color="black60">
          {subtitle}
        </Text>
      )}
    </View>
    {!!right && <View style={styles.right}>{right}</View>}
    <Icon name="chevron-right" />
  </Pressable>
);

/** The look of a row that can be pressed. */
export const rowStyle = {
  flexDirection: 'row',
  alignItems: 'center',
  gap: 10,
  minHeight: 56,
  padding: 10,
  backgroundColor: theme.colors.white,
} as const;

const styles = StyleSheet.create({
  /** No higher than its rows. */
  list: {
    flexGrow: 0,
    margin: 10,
    borderWidth: 1,
    borderColor: theme.colors.grey300,
    borderRadius: 8,
  },
  line: { height: 1, backgroundColor: theme.colors.grey300 },
  focused: { backgroundColor: theme.colors.grey50 },
  texts: { flex: 1 },
  /** Leaves the texts enough room, however long it is. */
  right: { maxWidth: '40%' },
});
