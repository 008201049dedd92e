import type { ComponentProps } from 'react';
import { useTypedNumber } from '~/headless/inputs/useTypedNumber';
import { TextInput } from './TextInput';

type Props = Omit<ComponentProps<typeof TextInput>, 'pattern' | 'keyboardType' | 'inputMode'>;

/** A text field for a number. A text that is no number stays in it, with a message. */
export function NumberInput({ value, onChange, onChangeText = onChange, onBlur, ...rest }: Props) {
  const number = useTypedNumber({ value, onChange: onChangeText, label: rest.label });
  return (
    <TextInput
      {...rest}
      keyboardType="decimal-pad"
      error={rest.error ?? (number.error ? { message: number.error } : undefined)}
      value={number.text}
      onChange={number.edit}
      onBlur={event => {
        number.leave();
        onBlur?.(event);
      }}
    />
  );
}
