import { useState } from 'react';
import type { KeyboardTypeOptions } from 'react-native';
import { withField } from '~/headless/forms/ControlledField';
import { TextField, type TextFieldProps } from './TextField';
import { isNumberStart, maskEdit, validateNumber, validatePattern } from './typedText';

interface Props extends TextFieldProps {
  type?: 'text' | 'number' | 'email' | 'password';
  /**
   * In a mask 9 stands for a digit, A for a letter, S and _ for either. All other characters are filled in
   * automatically.
   */
  mask?: string;
  /** The field refuses a text that doesn't match. */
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
  const isNumber = type === 'number' && !mask && !pattern;
  /** The sign or point that a number begins with: no value yet, but it stays in the field until a digit follows. */
  const [start, setStart] = useState('');
  return (
    <TextField
      autoCorrect={false}
      spellCheck={false}
      {...rest}
      {...getInputOptions(type)}
      value={start || rest.value}
      placeholder={placeholder ?? mask ?? ''}
      read={text => {
        setStart(isNumber && isNumberStart(text) ? text : '');
        return readInput(text, props);
      }}
      onClear={() => {
        setStart('');
        rest.onClear?.();
      }}
      onBlur={() => {
        setStart('');
        rest.onBlur?.();
      }}
    />
  );
});
