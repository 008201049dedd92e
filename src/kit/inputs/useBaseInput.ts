import { type ReactNode, type Ref, useState } from 'react';
import type { StyleProp, TextInput, View, ViewStyle } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { useFieldRef } from '~/headless/inputs/useFieldRef';
import { useInputAria } from '~/headless/inputs/useInputAria';

/** Properties that all kit inputs have in common. */
export interface InputProps<Value> {
  label?: string;
  required?: boolean;
  /** Shown below the frame. */
  error?: string;
  disabled?: boolean;
  loading?: boolean;
  leftIcon?: IconName | ReactNode;
  rightIcon?: IconName | ReactNode;
  /** Whether the clear button may show. */
  showClear?: boolean;
  /** A hint after the input, such as the expected number of digits. */
  threshold?: string;
  unit?: string;
  /** An element at the right end of the row. */
  action?: ReactNode;
  /** Style of the whole input: caption, row and error. */
  style?: StyleProp<ViewStyle>;
  value?: Value;
  onChange?: (value: Value) => void;
  onClear?: () => void;
  onFocus?: () => void;
  onBlur?: () => void;
  ref?: Ref<TextInput>;
}

/** Properties of the inputs that open a sheet to take a picture or to sign. */
export interface MediaInputProps<Value>
  extends Pick<
    InputProps<Value>,
    'label' | 'required' | 'error' | 'disabled' | 'style' | 'value' | 'onBlur'
  > {
  /** The element that opens the sheet. */
  ref?: Ref<View>;
}

/** Splits the properties of an input into those for its frame (`base`) and those for the field inside (`rest`). */
export function useBaseInput<Value, Own>(props: InputProps<Value> & Own) {
  const {
    label,
    required = false,
    error,
    disabled: isDisabled = false,
    loading = false,
    leftIcon,
    rightIcon,
    showClear = true,
    threshold,
    unit,
    action,
    style,
    value,
    onChange,
    onClear,
    onFocus,
    onBlur,
    ref,
    ...own
  } = props;
  const disabled = isDisabled || loading;
  const { aria, errorId } = useInputAria({ label, required, error });
  const containerRef = useFieldRef(ref);
  const [isFocused, setFocused] = useState(false);

  const base = {
    leftIcon,
    rightIcon,
    showClear,
    label,
    style,
    error,
    errorId,
    required,
    unit,
    threshold,
    action,
    loading,
    disabled,
    isFocused,
    isFilled: Boolean(value),
    onClear: () => {
      onClear?.();
      containerRef.current?.focus();
      onChange?.('' as Value);
    },
  };
  const rest = {
    ...own,
    ...aria,
    value,
    disabled,
    editable: !disabled,
    onFocus: () => {
      onFocus?.();
      setFocused(true);
    },
    onBlur: () => {
      onBlur?.();
      setFocused(false);
    },
  };
  return { base, rest, aria, containerRef, value, onChange };
}

export type BaseInputProps = ReturnType<typeof useBaseInput>['base'];
