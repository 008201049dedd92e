import { withField } from '~/headless/forms/ControlledField';
import { getKeyboard, useTypedNumber } from '~/headless/inputs/useTypedNumber';
import { TextField, type TextFieldProps } from './TextField';
import { maskEdit, validatePattern } from './typedText';

interface Props extends TextFieldProps {
  type?: 'text' | 'number' | 'email' | 'password';
  /** The least and the greatest number to expect, if they are known. They decide which keyboard appears. */
  limits?: unknown[];
  /**
   * In a mask 9 stands for a digit, A for a letter, S and _ for either. All other characters are filled in
   * automatically.
   */
  mask?: string;
  /** The field refuses a text that doesn't match. */
  pattern?: RegExp;
}

const getInputOptions = ({ type, limits }: Props): Partial<TextFieldProps> => ({
  keyboardType: type === 'number' ? getKeyboard(limits) : type === 'email' ? 'email-address' : 'default',
  ...(type === 'password' && { secureTextEntry: true }),
  ...((type === 'password' || type === 'email') && { autoCapitalize: 'none' }),
});

function readInput(text: string, { mask, pattern, value }: Props) {
  if (mask) return maskEdit(text, mask, value);
  return pattern ? validatePattern(pattern, text, value) : text;
}

export const TextInput = withField((props: Props) => {
  const { type, limits, mask, pattern, placeholder, ...rest } = props;
  const field = {
    autoCorrect: false,
    spellCheck: false,
    ...rest,
    ...getInputOptions(props),
    placeholder: placeholder ?? mask ?? '',
  };
  if (type === 'number' && !mask && !pattern) return <NumberField {...field} />;
  return <TextField {...field} read={text => readInput(text, props)} />;
});

/** A text that is no number stays in the field, with a message. */
function NumberField({ value, onChange, onBlur, ...rest }: TextFieldProps) {
  const number = useTypedNumber({ value, onChange, label: rest.label });
  return (
    <TextField
      {...rest}
      error={rest.error ?? number.error}
      value={number.text}
      onChange={number.edit}
      onBlur={() => {
        number.leave();
        onBlur?.();
      }}
    />
  );
}
