import type { ComponentProps } from 'react';
import { Pressable, type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { afterMoment } from '~/headless/afterMoment';
import type { IconName } from '~/headless/Glyph';
import { TouchTarget } from '~/headless/TouchTarget';
import { BusyIcon } from './BusyIcon';
import { Spinner } from './Spinner';
import { Text, type TextProps } from './Text';
import { type TextType, type ThemeColor, theme } from './theme';

export const EIconAlignment = { START: 'start', END: 'end' } as const;
export type EIconAlignment = (typeof EIconAlignment)[keyof typeof EIconAlignment];

export interface ButtonProps
  extends Omit<ComponentProps<typeof Pressable>, 'children' | 'disabled' | 'onPress' | 'style'> {
  type?: 'contained' | 'outlined' | 'text';
  /** Colour of a contained button, or of the frame of an outlined one. */
  background?: ThemeColor;
  label?: string;
  labelType?: TextType;
  /** Colour of the label and the icon. */
  color?: ThemeColor;
  icon?: IconName;
  iconAlignment?: EIconAlignment;
  iconSize?: number;
  /** After a moment, shows a spinner in place of the icon. The button can't be pressed meanwhile. */
  loading?: boolean;
  disabled?: boolean;
  onPress?: () => void;
  titleProps?: TextProps;
  /** Letter case of the label. */
  textStyle?: TextStyle['textTransform'];
  style?: StyleProp<ViewStyle>;
}

export function Button({
  type = 'contained',
  background = 'main',
  label,
  labelType = 'body2',
  color,
  icon,
  iconAlignment = 'start',
  iconSize,
  loading = false,
  disabled = false,
  titleProps,
  textStyle = 'capitalize',
  onPress,
  style,
  ...rest
}: ButtonProps) {
  const frameColor = theme.colors[disabled ? 'grey500' : background];
  const defaultColor = type === 'contained' ? 'white' : 'grey700';
  const spinnerColor = theme.colors[type === 'contained' ? 'white' : 'main'];
  // An outlined button has no room beside its label.
  const isBeside = !!label && type !== 'outlined';
  const slot = icon ? (
    <BusyIcon
      isBusy={loading}
      spinnerColor={spinnerColor}
      name={icon}
      size={iconSize}
      color={disabled ? 'grey300' : color}
      style={label ? styles.icon : undefined}
    />
  ) : (
    loading && (
      <Spinner
        size={isBeside ? 10 : 14}
        color={spinnerColor}
        style={isBeside ? styles[iconAlignment] : label ? styles.icon : undefined}
      />
    )
  );
  return (
    <Pressable
      role="button"
      aria-busy={loading}
      {...rest}
      disabled={disabled}
      // It isn't disabled while it loads, since a disabled button loses the focus.
      // The press itself is no argument: `onPress` may be a function that takes something else.
      onPress={loading ? undefined : () => onPress?.()}
      style={[
        styles.content,
        type === 'contained' && [styles.contained, { backgroundColor: frameColor }],
        type === 'outlined' && [styles.outlined, { borderColor: frameColor }],
        loading && type !== 'text' && styles[`${type}Later`],
        style,
      ]}
    >
      <TouchTarget />
      {iconAlignment === 'start' && slot}
      {!!label && (
        <Text
          type={labelType}
          color={disabled ? 'grey300' : (color ?? defaultColor)}
          {...titleProps}
          style={[styles.label, !icon && styles.alone, { textTransform: textStyle }, titleProps?.style]}
        >
          {label}
        </Text>
      )}
      {iconAlignment === 'end' && slot}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  content: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', maxWidth: '100%' },
  contained: { borderRadius: 3, paddingVertical: 8, paddingHorizontal: 12 },
  outlined: { borderRadius: 3, paddingVertical: 8, paddingHorizontal: 5, borderWidth: 2 },
  containedLater: afterMoment({ backgroundColor: theme.colors.grey500 }),
  outlinedLater: afterMoment({ borderColor: theme.colors.grey500 }),
  /** A spinner before or behind the label takes no room, so that the label stays where it is. */
  start: { marginLeft: -9, marginRight: -1 },
  end: { marginLeft: -1, marginRight: -9 },
  icon: { marginRight: 6 },
  label: { flexShrink: 1, minWidth: 0, marginLeft: 6, marginRight: 3, textAlign: 'center' },
  /** In the middle, where no icon stands beside it. */
  alone: { marginLeft: 4.5, marginRight: 4.5 },
});
