import { FormInputs } from '~/components/form';
import type { AttributeDefinition } from '~/models/assets/assetAttributes';
import { AttributeValueType, buildAttributeOptions, typedNumber } from './attributeValues';

const { DatePicker, Picker, TagInput, TextInput, TimePicker } = FormInputs;

interface AttributeInputProps {
  attribute: AttributeDefinition;
  disabled: boolean;
}

/** The input for the values of an attribute. The form around it adds the value. */
export function AttributeInput({ attribute, disabled, ...field }: AttributeInputProps) {
  const { Description, Pattern, PossibleValues, IsMultiValue = false, Type, Unit } = attribute;
  const label = [Description, Pattern && `(${Pattern})`, Unit].filter(Boolean).join(' ');
  const input = { ...field, label, disabled };
  const isNumber = Type === AttributeValueType.NUMBER;
  if (PossibleValues?.length)
    return <Picker {...input} values={buildAttributeOptions(attribute)} isMultiSelect={IsMultiValue} />;
  const typed = isNumber && ({ inputMode: 'decimal', pattern: typedNumber } as const);
  // A comma belongs to the number.
  if (IsMultiValue) return <TagInput {...input} {...typed} separators={isNumber ? /[;\s]/ : undefined} />;
  if (Type === AttributeValueType.DATE) return <DatePicker {...input} />;
  if (Type === AttributeValueType.TIME) return <TimePicker {...input} />;
  return <TextInput {...input} {...typed} unit={Unit} />;
}
