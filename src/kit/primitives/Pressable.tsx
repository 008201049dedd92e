import type { ComponentProps } from 'react';
import { Pressable as NativePressable, type StyleProp, type ViewStyle } from 'react-native';

export interface PressableProps extends Omit<ComponentProps<typeof NativePressable>, 'style'> {
  style?: StyleProp<ViewStyle>;
  /** Keeps it from dimming while pressed. */
  disableEffect?: boolean;
}

export function Pressable({ style, disableEffect = false, ...rest }: PressableProps) {
  return (
    <NativePressable
      role="button"
      {...rest}
      style={({ pressed }) => [{ opacity: pressed && !disableEffect ? 0.5 : 1 }, style]}
    />
  );
}
