import type { Ref } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { theme } from '../theme';
import type { FrameProps } from './InputFrame';

interface NativeProps extends TextInputProps {
  ref?: Ref<TextInput>;
}

/** What the text inputs take alike; the rest goes to the platform's text field. */
export interface TextProps
  extends Omit<FrameProps, 'value' | 'children' | 'errorId'>,
    Omit<NativeProps, keyof FrameProps | 'onChange' | 'onChangeText'> {
  onChangeText?: (text: string) => void;
  /** Called where `onChangeText` is not given. */
  onChange?: (text: string) => void;
}

/** The platform's text field, as the app's inputs have it inside. */
export const Field = ({ style, ...rest }: NativeProps) => (
  <TextInput
    autoCorrect={false}
    spellCheck={false}
    placeholderTextColor={theme.colors.grey500}
    {...rest}
    style={[theme.typography.caption, { color: theme.colors.primary }, style]}
  />
);
