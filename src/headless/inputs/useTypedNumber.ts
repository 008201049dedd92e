import { useState } from 'react';
import type { KeyboardTypeOptions } from 'react-native';
import { numberOf, readNumber } from '~/core/helpers/numbers';
import { getGlobalT } from '~/i18n';

interface NumberField {
  value?: string | number | null;
  onChange?: (value: string) => void;
  /** The name of the field in the message that its text is no number. */
  label?: string;
}

/**
 * Binds a text field to a number. The value is always what `readNumber` makes of the typed text. A text that is no number
 * stays as it is, with a message, and whoever stores the value has to refuse it: `numberOf` answers NaN then.
 */
export function useTypedNumber({ value, onChange, label = '' }: NumberField) {
  const held = String(value ?? '');
  /** What the user is typing, as long as it stands for the value. */
  const [typed, setTyped] = useState<string>();
  const isTyping = typed !== undefined && toValue(typed) === held;
  const isWrong = !isTyping && held !== '' && readNumber(held) === undefined;
  return {
    text: isTyping ? typed : held,
    error: isWrong ? getGlobalT()('validation:number.integer', { path: label }).trim() : undefined,
    edit(text: string) {
      setTyped(text);
      onChange?.(toValue(text));
    },
    /** Shows the value again, as it will be stored. */
    leave: () => setTyped(undefined),
  };
}

const toValue = (typed: string) => readNumber(typed) ?? typed.trim();

/**
 * The on-screen keyboard for a number. An iPhone's keypad for decimals has no minus sign, so a field with a limit below zero
 * asks for all signs. In a browser it gets the keyboard for texts.
 */
export const getKeyboard = (limits: unknown[] = []): KeyboardTypeOptions =>
  limits.some(limit => numberOf(limit) < 0) ? 'numbers-and-punctuation' : 'decimal-pad';
