/*
 * Lays out its children in a row or a column, and becomes a button when it has an `onPress` and
 * isn't disabled.
 */
import type { Ref } from 'react';
import { Pressable, View, type ViewProps, type ViewStyle } from 'react-native';

interface StackProps extends ViewProps {
  ref?: Ref<View>;
  justify?: ViewStyle['justifyContent'];
  align?: ViewStyle['alignItems'];
  onPress?: (() => void) | null;
  /** Ignores `onPress`. */
  disabled?: boolean;
}

/** Children in a row, centred across it. */
export const Row = ({ align = 'center', ...rest }: StackProps) => (
  <Stack direction="row" align={align} {...rest} />
);

/** Children in a column. */
export const Column = (props: StackProps) => <Stack direction="column" {...props} />;

function Stack({
  direction,
  justify,
  align,
  onPress,
  disabled,
  style,
  ...rest
}: StackProps & { direction: ViewStyle['flexDirection'] }) {
  // The caller's `style` comes last and so wins over `justify` and `align`.
  const layout = [{ flexDirection: direction, justifyContent: justify, alignItems: align }, style];
  // A change between `View` and `Pressable` makes React mount the children anew, so they lose
  // their state when `disabled` changes on a stack with `onPress`.
  if (!onPress || disabled) return <View {...rest} style={layout} />;
  return <Pressable role="button" {...rest} onPress={() => onPress()} style={layout} />;
}
