import type { Ref } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { useEnter } from '~/headless/inputs/useEnter';
import { theme } from '../theme';
import type { FrameProps } from './InputFrame';

interface NativeProps extends TextInputProps {
  ref?: Ref<TextInput>;
}

/** Properties that all text inputs have in common, those of the platform's text field among them. */
export interface TextProps
  extends Omit<FrameProps, 'value' | 'children' | 'errorId'>,
    Omit<NativeProps, keyof FrameProps | 'onChange' | 'onChangeText'> {
  onChangeText?: (text: string) => void;
  /** Called if there is no `onChangeText`. */
  onChange?: (text: string) => void;
}

/** The platform's text field in the look of the app's inputs. */
export const Field = ({ style, ...rest }: NativeProps) => (
  <TextInput
    autoCorrect={false}
    spellCheck={false}
    {...useEnter(rest.multiline)}
    placeholderTextColor={theme.colors.grey500}
    {...rest}
    style={[theme.typography.caption, { color: theme.colors.primary }, style]}
  />
);
