/*
 * Lays out a list row: icon, left part and text or children at the start, then the right part, a
 * chevron and the focus bar. Whether the row can be pressed is worked out once, and that answer
 * decides its press handler, its minimum height and its chevron together.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { getText } from '~/headless/getText';
import { FocusBar } from './FocusBar';
import { Icon } from './Icon';
import { Row } from './Stack';
import { Text, type TextProps } from './Text';
import { theme } from './theme';

interface ItemProps extends Omit<ViewProps, 'children'> {
  /** A static row never reacts to presses. */
  type?: 'static' | 'navigation';
  onPress?: () => void;
  disabled?: boolean;
  /** Marks the row as the one shown in the detail pane. */
  focused?: boolean;
  icon?: IconName;
  iconSize?: number;
  /** Shown between the icon and the content. */
  left?: ReactNode;
  children?: ReactNode;
  /** Properties for the text, if the content is a text. */
  titleProps?: TextProps;
  right?: ReactNode;
}

/** A row of a list. */
export function Item({
  type = 'static',
  onPress,
  disabled = false,
  focused = false,
  icon,
  iconSize,
  left,
  children,
  titleProps,
  right,
  testID,
  accessibilityLabel,
  'aria-label': ariaLabel,
  style,
  ...rest
}: ItemProps) {
  // These go to the text if there is one and otherwise to the row, so they stand on one element
  // and not on both. titleProps is spread after them and can replace them.
  const id = { testID, accessibilityLabel, 'aria-label': ariaLabel };
  // If this comes out empty, the children are drawn as they are, without the text style.
  const text = getText(children);
  // A handler alone isn't enough: the type is static by default, so a row with onPress but no type
  // takes no presses and shows no chevron.
  const isPressable = !!onPress && type !== 'static' && !disabled;
  return (
    <Row
      {...rest}
      {...(!text && id)}
      justify="space-between"
      aria-current={focused || undefined}
      onPress={isPressable ? onPress : undefined}
      style={[isPressable ? styles.pressable : styles.static, focused && styles.focused, style]}
    >
      <View style={styles.content}>
        {icon && <Icon name={icon} size={iconSize} style={styles.icon} />}
        {left && <View style={styles.icon}>{left}</View>}
        {text ? (
          <Text type="body2" {...id} {...titleProps} style={[styles.text, titleProps?.style]}>
            {text}
          </Text>
        ) : (
          children
        )}
      </View>
      {right}
      {isPressable && <Icon name="chevron-right" style={styles.chevron} />}
      {focused && <FocusBar />}
    </Row>
  );
}

const styles = StyleSheet.create({
  pressable: { minHeight: 48, paddingHorizontal: 8 },
  static: { minHeight: 32, paddingHorizontal: 8 },
  focused: { backgroundColor: theme.colors.grey50 },
  content: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  icon: { marginRight: 10 },
  text: { flexShrink: 1, minWidth: 0 },
  chevron: { marginLeft: 10 },
});
