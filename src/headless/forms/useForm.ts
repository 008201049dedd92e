import { yupResolver } from '@hookform/resolvers/yup';
import { useEffect, useState } from 'react';
import {
  type Control,
  type FieldPath,
  type FieldValues,
  get,
  type Resolver,
  set,
  type UseFormProps,
  type UseFormReturn,
  useForm as useLibraryForm,
} from 'react-hook-form';
import type { AnyObjectSchema, ISchema } from 'yup';

/** The schema of an object with these values. The library's type for that can't be compared with itself. */
type Schema<Output> = ISchema<Output>;

/** What a form submits: the values that the schema converts, and all others as the inputs have them. */
type Submitted<Inputs, Checked> = Omit<Inputs, keyof Checked> & Checked;

/** A later schema may leave out fields, but none that has to be converted. */
type Later<Inputs, Checked> = Partial<Checked> & {
  [Name in keyof Checked as Inputs extends { [N in Name]: Checked[N] } ? never : Name]: Checked[Name];
};

interface FormOptions<Inputs extends FieldValues, Checked>
  extends Omit<UseFormProps<Inputs, unknown, Submitted<Inputs, Checked>>, 'resolver'> {
  schema?: Schema<Checked>;
}

// biome-ignore lint/suspicious/noExplicitAny: it stands for every form
type Any = any;

/** The control of any form, for inputs that are used in several forms. */
export type AnyControl = Control<Any, Any, Any>;

/** What any form offers to read and change its values. */
export type AnyForm = { control: Pick<AnyControl, '_names'> } & Pick<
  UseFormReturn<Any, Any, Any>,
  'getFieldState' | 'getValues' | 'setValue'
>;

/** The library's type with loose options, since only these would keep it from fitting `AnyControl`. */
type FormControl<Inputs extends FieldValues, Output> = Omit<Control<Inputs, unknown, Output>, '_options'> & {
  _options: Any;
};

interface Form<Inputs extends FieldValues, Checked>
  extends Omit<UseFormReturn<Inputs, unknown, Submitted<Inputs, Checked>>, 'control'> {
  control: FormControl<Inputs, Submitted<Inputs, Checked>>;
  /** Replaces the schema, and validates the fields again that show an error. */
  updateSchema: (schema: Schema<Later<Inputs, Checked>>) => void;
}

/**
 * A form that validates with a schema. The types of its inputs follow from the default values, those of the submitted
 * values from the schema. If the first schema only comes with `updateSchema`, name both: `useForm<Inputs, Submitted>(…)`.
 */
export function useForm<Inputs extends FieldValues, Checked extends object = Inputs>({
  schema: first,
  ...options
}: FormOptions<Inputs, Checked>): Form<Inputs, Checked> {
  const [schema, updateSchema] = useState<Schema<Any> | undefined>(first);
  const resolver: Resolver<Inputs, unknown, Submitted<Inputs, Checked>> | undefined =
    schema && withRules(yupResolver(schema as AnyObjectSchema));
  const form = useLibraryForm({ ...options, resolver });
  const { control, getErrors, trigger } = form;

  // The library doesn't use a new schema before a field changes.
  useEffect(() => {
    if (!schema) return;
    control._setValid();
    const wrong = Object.keys(getErrors()) as FieldPath<Inputs>[];
    if (wrong.length) trigger(wrong);
  }, [schema, control, getErrors, trigger]);

  return { ...form, updateSchema };
}

/** With a schema the library leaves out the rules of single inputs. This adds their `validate`. */
function withRules<Inputs extends FieldValues, Output>(
  check: Resolver<Inputs, unknown, Output>,
): Resolver<Inputs, unknown, Output> {
  return async (values, context, options) => {
    const checked = await check(values, context, options);
    const { errors } = checked;
    for (const name of options.names ?? []) {
      const { mount, validate, ref }: Any = get(options.fields, name) ?? {};
      const message = mount && !get(errors, name) && validate?.(get(values, name), values);
      if (typeof message === 'string') set(errors, name, { type: 'validate', message, ref });
    }
    return Object.keys(errors).length ? { values: {}, errors } : checked;
  };
}
