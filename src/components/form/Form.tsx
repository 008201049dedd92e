import { type ComponentProps, cloneElement, type ReactElement } from 'react';
import {
  type Control,
  Controller,
  type FieldPath,
  type FieldPathValue,
  type FieldValues,
  get,
  type RegisterOptions,
} from 'react-hook-form';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { isSameInput } from '~/headless/forms/isSameInput';
import type { Inputs } from './FormInputs';
import type { InputError } from './InputFrame';

interface Binding<Values extends FieldValues, Submitted, Name extends FieldPath<Values>> {
  control: Control<Values, unknown, Submitted>;
  name: Name;
  /** Exactly one input. */
  children: ReactElement<object>;
  rules?: Omit<RegisterOptions<Values, Name>, 'setValueAs' | 'valueAsNumber' | 'valueAsDate'>;
  /** Shown in place of the field's own error. */
  error?: InputError;
  defaultValue?: FieldPathValue<Values, Name>;
  style?: StyleProp<ViewStyle>;
}

type KeyOf<Union> = Union extends unknown ? keyof Union : never;
type ValueOf<Union, Key extends PropertyKey> = Union extends { [K in Key]?: infer Value } ? Value : never;

/** The properties of all inputs. With them a misspelt property doesn't compile. */
type AnyInput = ComponentProps<Inputs[keyof Inputs]>;
type InputProperties = { [Key in KeyOf<AnyInput>]?: ValueOf<AnyInput, Key> };

/**
 * Binds an input to a field of the form. Further properties are passed on to the input. A field that is as it was at first
 * gets its first value back, so the form knows that nothing is left to save.
 */
export function Form<Values extends FieldValues, Submitted, Name extends FieldPath<Values>>({
  control,
  name,
  children,
  rules,
  error,
  defaultValue,
  style,
  ...rest
}: Binding<Values, Submitted, Name> & Omit<InputProperties, keyof Binding<Values, Submitted, Name>>) {
  return (
    <View style={style}>
      <Controller
        control={control}
        name={name}
        rules={rules}
        defaultValue={defaultValue || undefined}
        render={({ field, fieldState }) => {
          const onChange = (value: unknown) => {
            const first = get(control._defaultValues, name);
            field.onChange(
              isBegun(control._defaultValues, name) && isSameInput(value, first) ? first : value,
            );
          };
          return cloneElement(children, {
            ...fieldState,
            ...field,
            ...rest,
            error: error ?? fieldState.error,
            onChangeText: onChange,
            onChange,
          } as object);
        }}
      />
    </View>
  );
}

/**
 * Whether the form began with this field, be it without a value. It didn't with the fields of a line that the user has added to a
 * list: for these the form library takes `undefined` as what the line was added with.
 */
function isBegun(first: object, name: string): boolean {
  const group = name.split('.').slice(0, -1).join('.');
  return !group || get(first, group) !== undefined;
}
