import type { ReactNode } from 'react';
import type { ViewStyle } from 'react-native';
import { afterMoment } from '~/headless/afterMoment';
import type { IconName } from '~/headless/Glyph';
import { getText } from '~/headless/getText';
import { TouchTarget } from '~/headless/TouchTarget';
import { ActivityIndicator } from '../primitives/ActivityIndicator';
import { Icon } from '../primitives/Icon';
import { Pressable, type PressableProps } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { colors, colorValue, createStylesheet, spacing } from '../theme';

interface ButtonLook {
  type?: 'contained' | 'outlined' | 'text';
  /** A name of the colour table or a colour value. */
  color?: string;
  /** Takes the free space of its row. */
  fill?: boolean;
  loading?: boolean;
  disabled?: boolean;
}

interface ButtonProps extends ButtonLook, Omit<PressableProps, 'children' | 'disabled'> {
  /** Texts and numbers become the label; anything else is shown as it is. */
  children?: ReactNode;
  icon?: IconName;
  /** Puts the icon before the label. */
  reverse?: boolean;
}

function getButtonProps({ type, color, fill, loading, disabled }: ButtonLook) {
  const inactive = disabled || loading;
  const main = inactive ? colors.grey200 : colorValue(color || 'primary');
  const frame: ViewStyle = { flexGrow: fill ? 1 : 0, flexShrink: 1 };
  if (type === 'contained' || type === 'outlined') Object.assign(frame, { borderRadius: 4, padding: 8 });
  if (type === 'contained') frame.backgroundColor = main;
  if (type === 'outlined') Object.assign(frame, { borderWidth: 1, borderColor: main });
  const labelColor = inactive ? colors.grey500 : type === 'contained' ? colors.white : main;
  return { frame, labelColor };
}

export function Button({
  children,
  type,
  color,
  fill = false,
  loading = false,
  disabled = false,
  icon,
  reverse = false,
  onPress,
  style,
  ...rest
}: ButtonProps) {
  const { frame, labelColor } = getButtonProps({ type, color, fill, loading, disabled });
  const label = getText(children);
  return (
    <Pressable
      aria-busy={loading}
      {...rest}
      disabled={disabled}
      // It isn't disabled while it loads, since a disabled button loses the focus.
      onPress={loading ? undefined : onPress}
      style={[styles.content, reverse && styles.reverse, frame, style]}
    >
      <TouchTarget />
      {label === undefined ? (
        children
      ) : (
        <>
          {!!label && (
            <Text typography="button" style={[styles.label, { color: labelColor }, loading && styles.faded]}>
              {label}
            </Text>
          )}
          {icon && <Icon name={icon} size={18} style={[{ color: labelColor }, loading && styles.faded]} />}
          {loading && <ActivityIndicator size={18} style={styles.spinner} />}
        </>
      )}
    </Pressable>
  );
}

const styles = createStylesheet(() => ({
  content: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.m },
  reverse: { flexDirection: 'row-reverse' },
  /** In the middle, so that the button keeps its size. */
  spinner: { position: 'absolute' },
  faded: afterMoment({ opacity: 0 }),
  label: { flexShrink: 1, minWidth: 0, textAlign: 'center' },
}));
