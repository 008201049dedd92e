import { cloneElement, type ReactElement } from 'react';
import {
  type Control,
  Controller,
  type FieldPath,
  type FieldValues,
  type RegisterOptions,
} from 'react-hook-form';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import type { InputError } from './InputFrame';

interface Props<Values extends FieldValues> {
  control: Control<Values>;
  name: FieldPath<Values>;
  /** The one input to bind. */
  children: ReactElement<object>;
  rules?: Omit<RegisterOptions<Values>, 'setValueAs' | 'valueAsNumber' | 'valueAsDate'>;
  /** Shown in place of the field's own error. */
  error?: InputError;
  defaultValue?: unknown;
  style?: StyleProp<ViewStyle>;
  /** Handed to the input. */
  [property: string]: unknown;
}

/** Binds the input inside it to one field of a form. */
export function Form<Values extends FieldValues>(props: Props<Values>) {
  const { control, name, children, rules, error, defaultValue, style, ...rest } = props;
  return (
    <View style={style}>
      <Controller
        control={control}
        name={name}
        rules={rules}
        defaultValue={(defaultValue || undefined) as never}
        render={({ field: { onChange, ...field }, fieldState }) =>
          cloneElement(children, {
            ...fieldState,
            ...field,
            ...rest,
            error: error ?? fieldState.error,
            onChangeText: onChange,
            onChange,
          } as object)
        }
      />
    </View>
  );
}
