/*
 * Draws a short text, after an icon if one is given, in a row with a border, a fill or neither.
 * The row gets the remaining view props, while the test id and the accessible names go to the text
 * and are lost if there is none. Colours arrive as plain strings: the styles take names and values
 * alike, but the icon only gets a colour that is a name in the table.
 */
import { StyleSheet, type ViewProps } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { Icon } from './Icon';
import { Row } from './Stack';
import { Text, type TextProps } from './Text';
import { colorValue, type ThemeColor, theme } from './theme';

interface TagProps extends Omit<ViewProps, 'children'> {
  /**
   * Without a type, `background` isn't used.
   */
  type?: 'outlined' | 'contained';
  /** A name of the colour table or a colour value. Records contain values. */
  background?: string;
  color?: string;
  icon?: IconName;
  label?: string;
  /** The text, if there is no `label`. */
  children?: string;
  titleProps?: TextProps;
}

/**
 * A caller's `titleProps` replace the default as a whole. They are spread after the test id and
 * the accessible names and so win over them.
 */
export function Tag({
  type,
  background = '',
  color = '',
  icon,
  label,
  children,
  titleProps = { type: 'body2' },
  testID,
  accessibilityLabel,
  'aria-label': ariaLabel,
  style,
  ...rest
}: TagProps) {
  // An empty `label` also falls back to `children`, which `??` wouldn't do.
  const text = label || children;
  return (
    <Row
      {...rest}
      justify="center"
      style={[
        styles.tag,
        type === 'outlined' && [styles.outlined, { borderColor: colorValue(background) }],
        type === 'contained' && [styles.contained, { backgroundColor: colorValue(background) }],
        style,
      ]}
    >
      {icon && (
        <Icon
          name={icon}
          size={14}
          color={color in theme.colors ? (color as ThemeColor) : undefined}
          style={styles.icon}
        />
      )}
      {!!text && (
        <Text
          testID={testID}
          accessibilityLabel={accessibilityLabel}
          aria-label={ariaLabel}
          {...titleProps}
          style={[styles.text, !!color && { color: colorValue(color) }, titleProps.style]}
        >
          {text}
        </Text>
      )}
    </Row>
  );
}

const styles = StyleSheet.create({
  tag: { maxWidth: '100%' },
  outlined: { paddingVertical: 3, paddingHorizontal: 8, borderWidth: 2, borderRadius: 3 },
  contained: { paddingVertical: 3, paddingHorizontal: 5, borderRadius: 3 },
  icon: { marginRight: 8, marginTop: -2 },
  /** Without the limit, a word that is longer than the tag would run out of it. */
  text: { flexShrink: 1, minWidth: 0 },
});
