import type { KeyboardTypeOptions } from 'react-native';
import { withField } from '~/headless/forms/ControlledField';
import { TextField, type TextFieldProps } from './TextField';
import { maskEdit, validateNumber, validatePattern } from './typedText';

interface Props extends TextFieldProps {
  type?: 'text' | 'number' | 'email' | 'password';
  /** 9 stands for a digit, A for a letter, S and _ for either; all else is set by itself. */
  mask?: string;
  /** A text that breaks it is not taken. */
  pattern?: RegExp;
}

const keyboards: Record<string, KeyboardTypeOptions> = { number: 'decimal-pad', email: 'email-address' };

const getInputOptions = (type: Props['type']): Partial<TextFieldProps> => ({
  keyboardType: keyboards[type ?? 'text'] ?? 'default',
  ...(type === 'password' && { secureTextEntry: true }),
  ...((type === 'password' || type === 'email') && { autoCapitalize: 'none' }),
});

function readInput(text: string, { type, mask, pattern, value }: Props) {
  if (mask) return maskEdit(text, mask, value);
  if (pattern) return validatePattern(pattern, text, value);
  return type === 'number' ? validateNumber(text) : text;
}

export const TextInput = withField((props: Props) => {
  const { type, mask, pattern, placeholder, ...rest } = props;
  return (
    <TextField
      autoCorrect={false}
      spellCheck={false}
      {...rest}
      {...getInputOptions(type)}
      placeholder={placeholder ?? mask ?? ''}
      read={text => readInput(text, props)}
    />
  );
});
