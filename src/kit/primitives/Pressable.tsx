import type { ComponentProps } from 'react';
import { Pressable as NativePressable, type StyleProp, type ViewStyle } from 'react-native';

export interface PressableProps extends Omit<ComponentProps<typeof NativePressable>, 'onPress' | 'style'> {
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

export function Pressable({ onPress, ...rest }: PressableProps) {
  return (
    <NativePressable
      role="button"
      {...rest}
      // The press itself is no argument: `onPress` may be a function that takes something else.
      onPress={() => onPress?.()}
    />
  );
}
