import { type ComponentType, cloneElement, type ReactElement, type Ref } from 'react';
import { type FieldError, useController } from 'react-hook-form';

interface Props {
  /** The field's path in the enclosing form. */
  name: string;
  children: ReactElement<object>;
  ref?: Ref<unknown>;
}

/** Binds a kit input to a field of the enclosing form. The app's own inputs have `Form` for that. */
export function ControlledField({ name, children, ref }: Props) {
  const { field, fieldState } = useController({ name });
  return cloneElement(children, {
    value: field.value,
    onChange: field.onChange,
    onBlur: field.onBlur,
    error: extractErrorMessage(fieldState.error),
    // With this reference the form can focus the input after a failed submit.
    ref: ref ?? field.ref,
  } as object);
}

const extractErrorMessage = (error?: FieldError) => error?.message;

type FieldProps<Props> = Props & { name: string; ref?: Ref<unknown> };

/** Adds `Field` to an input: the same input, bound by `name` to the enclosing form. */
export function withField<Props extends object>(Input: ComponentType<Props>) {
  const Field = ({ name, ref, ...props }: FieldProps<Props>) => (
    <ControlledField name={name} ref={ref}>
      <Input {...(props as unknown as Props)} />
    </ControlledField>
  );
  return Object.assign(Input, { Field });
}
