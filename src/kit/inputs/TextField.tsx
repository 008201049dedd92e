import type { ComponentProps } from 'react';
import { TextInput as NativeTextInput, type StyleProp, type TextStyle, type ViewStyle } from 'react-native';
import { useEnter } from '~/headless/inputs/useEnter';
import { createStylesheet, hexToRGBA, typography } from '../theme';
import { BaseInput } from './BaseInput';
import { type InputProps, useBaseInput } from './useBaseInput';

type NativeProps = Omit<ComponentProps<typeof NativeTextInput>, keyof InputProps<string> | 'onChangeText'>;

export interface TextFieldProps extends InputProps<string>, NativeProps {}

interface Props extends TextFieldProps {
  /** Turns the typed text into the value. */
  read?: (text: string) => string;
  /** Style of the bordered row. */
  baseStyle?: StyleProp<ViewStyle>;
  /** Style of the text. */
  textStyle?: StyleProp<TextStyle>;
}

/** The platform's text field in the kit's frame. */
export function TextField({ read = text => text, baseStyle, textStyle, ...props }: Props) {
  const { base, rest, containerRef, value, onChange } = useBaseInput<string, NativeProps>(props);
  return (
    <BaseInput {...base} baseStyle={baseStyle}>
      <NativeTextInput
        placeholderTextColor={hexToRGBA('black', 60)}
        {...useEnter(rest.multiline)}
        {...rest}
        ref={containerRef}
        value={value ?? ''}
        onChangeText={text => onChange?.(read(text))}
        // The frame shows the focus.
        style={[styles.text, textStyle, { outlineWidth: 0 }]}
      />
    </BaseInput>
  );
}

const styles = createStylesheet(() => ({
  text: {
    ...typography.body2,
    flex: 1,
    minWidth: 0,
    // Higher than its row, so that a gloved finger hits it more easily.
    height: 48,
    color: hexToRGBA('black', 87),
  },
}));
