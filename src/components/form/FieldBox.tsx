import type { ComponentProps, RefObject } from 'react';
import { Pressable, type StyleProp, StyleSheet, type TextInput, type ViewStyle } from 'react-native';
import { theme } from '../theme';

interface Props extends Omit<ComponentProps<typeof Pressable>, 'style'> {
  field: RefObject<TextInput | null>;
  style?: StyleProp<ViewStyle>;
}

/** A box that holds more than its text field; a press anywhere in it puts the cursor there. */
export const FieldBox = ({ field, style, ...rest }: Props) => (
  <Pressable
    {...({ dataSet: { field: '' } } as object)}
    {...rest}
    tabIndex={-1}
    onPress={() => field.current?.focus()}
    style={[styles.box, style]}
  />
);

const styles = StyleSheet.create({
  box: { flexDirection: 'row', alignItems: 'center', borderRadius: 4, backgroundColor: theme.colors.white },
});
