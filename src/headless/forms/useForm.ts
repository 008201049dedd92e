import { yupResolver } from '@hookform/resolvers/yup';
import { useEffect, useState } from 'react';
import {
  type FieldValues,
  type Resolver,
  type UseFormProps,
  useForm as useLibraryForm,
} from 'react-hook-form';
import type { AnyObjectSchema } from 'yup';

interface FormOptions<Values extends FieldValues> extends Omit<UseFormProps<Values>, 'resolver'> {
  schema?: AnyObjectSchema;
}

/** A form that validates with a schema; `updateSchema` replaces it once the screen knows better. */
export function useForm<Values extends FieldValues>({ schema: first, ...options }: FormOptions<Values>) {
  const [schema, updateSchema] = useState(first);
  const resolver: Resolver<Values> | undefined = schema && yupResolver(schema);
  const form = useLibraryForm<Values>({ ...options, resolver });
  // The library doesn't ask a new schema whether the form is valid until a field changes.
  useEffect(() => {
    if (schema) form.control._setValid();
  }, [schema, form.control]);
  return { ...form, updateSchema };
}
