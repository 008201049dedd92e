import type { ComponentProps, RefObject } from 'react';
import { Pressable, type StyleProp, StyleSheet, type TextInput, type ViewStyle } from 'react-native';
import { theme } from '../theme';

interface Props extends Omit<ComponentProps<typeof Pressable>, 'style'> {
  field: RefObject<TextInput | null>;
  style?: StyleProp<ViewStyle>;
}

/** A box around a text field and other elements. A press anywhere in the box focuses the text field. */
export const FieldBox = ({ field, style, ...rest }: Props) => (
  <Pressable
    dataSet={{ field: '' }}
    {...rest}
    tabIndex={-1}
    onPress={() => field.current?.focus()}
    style={[styles.box, style]}
  />
);

const styles = StyleSheet.create({
  box: { flexDirection: 'row', alignItems: 'center', borderRadius: 4, backgroundColor: theme.colors.white },
});
