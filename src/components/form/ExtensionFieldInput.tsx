import type { ComponentProps } from 'react';
import { get, set } from 'react-hook-form';
import { distinct } from '~/core/helpers/lists';
import { getTranslationByDescription } from '~/core/labels';
import { numberRule } from '~/headless/forms/numberRule';
import type { AnyControl } from '~/headless/forms/useForm';
import { ExtensionFieldType, type RecordOf } from '~/schema';
import { Form } from './Form';
import type { InputError } from './InputFrame';
import { NumberInput } from './NumberInput';
import { Picker } from './Picker';
import { TextInput } from './TextInput';

type Definition = RecordOf<'ExtensionField'>;

interface Props {
  control: AnyControl;
  /** The field of the form. */
  name: string;
  type?: string;
  label?: string;
  /** What can be chosen. */
  values?: Definition['Values'];
  required?: boolean;
  disabled?: boolean;
  error?: InputError;
}

/**
 * What an input needs to know of a field that a customer has defined. The form holds its value under "extensions":
 *
 *     const { key, ...field } = getExtensionFieldPayload(definition);
 *     <ExtensionFieldInput key={key} {...field} control={control} />
 */
export const getExtensionFieldPayload = ({
  ExtensionFieldId = '',
  Property,
  Title,
  Type,
  Values = [],
}: Definition) => ({
  name: `extensions.${Property}`,
  key: ExtensionFieldId,
  label: getTranslationByDescription(Title),
  type: Type,
  values: Values,
});

/** The input for a field that a customer has defined; nothing for a type that the app doesn't know. */
export function ExtensionFieldInput({ control, name, type, values = [], error, ...input }: Props) {
  if (!Object.values<string | undefined>(ExtensionFieldType).includes(type)) return null;
  beginEmpty(control, name);
  const isMultiSelect = type === ExtensionFieldType.MULTI_SELECTION;
  if (type === ExtensionFieldType.NUMBER)
    return (
      <Form control={control} name={name} error={error} rules={numberRule(control, name, input.label)}>
        <NumberInput {...input} />
      </Form>
    );
  return (
    <Form control={control} name={name} error={error}>
      {type === ExtensionFieldType.TEXT ? (
        <TextInput {...input} />
      ) : (
        <OptionPicker
          {...input}
          isMultiSelect={isMultiSelect}
          options={values.map(({ Value }) => getTranslationByDescription(Value))}
        />
      )}
    </Form>
  );
}

/**
 * Most forms, and new lines of a list, begin only with the fields that contain something. Any other needs an empty text, too.
 * Without a first value the form would count as edited after all was undone. Without a present one the form library would
 * fill in the first value at this place of the list, though that belongs to a line which was removed.
 */
function beginEmpty({ _defaultValues: first, _formValues: present }: AnyControl, name: string) {
  const group = name.slice(0, name.lastIndexOf('.'));
  for (const values of [first, present])
    if (get(values, group) && get(values, name) === undefined) set(values, name, '');
}

type OptionPickerProps = Omit<ComponentProps<typeof Picker>, 'values'> & { options: string[] };

/** Stores options as their labels. One that was chosen in another language stands among them, too. */
function OptionPicker({ options, value, ...rest }: OptionPickerProps) {
  const labels = distinct([...options, ...[value ?? []].flat()]);
  return (
    <Picker {...rest} value={value} values={labels.map(title => ({ key: title, value: title, title }))} />
  );
}
