/*
 * Chooses the input for an asset's attribute and ties it to a field of a form. The form's field
 * gets a rule for numbers only where a number is typed as a single or multiple value, not where it
 * is chosen from a list. The input itself follows from the attribute: possible values come first,
 * then multiple values, then the type.
 */
import { type AnyControl, FormInputs } from '~/components/form';
import { numberOf, readNumber } from '~/core/helpers/numbers';
import { numberRule } from '~/headless/forms/numberRule';
import type { AttributeDefinition } from '~/models/assets/assetAttributes';
import { AttributeValueType, buildAttributeOptions } from './attributeValues';

const { DatePicker, Form, NumberInput, Picker, TagInput, TextInput, TimePicker } = FormInputs;

interface AttributeInputProps {
  control: AnyControl;
  /** The field of the form. */
  name: string;
  attribute: AttributeDefinition;
  disabled: boolean;
}

/** The input for the values of an attribute. */
export function AttributeInput({ control, name, attribute, disabled }: AttributeInputProps) {
  // What can be chosen may also be a text, such as "10-20".
  const isTyped = attribute.Type === AttributeValueType.NUMBER && !attribute.PossibleValues?.length;
  return (
    <Form
      control={control}
      name={name}
      rules={isTyped ? numberRule(control, name, attribute.Description) : undefined}
    >
      {getInput(attribute, disabled)}
    </Form>
  );
}

function getInput(attribute: AttributeDefinition, disabled: boolean) {
  const { Description, Pattern, PossibleValues, IsMultiValue = false, Type, Unit } = attribute;
  // Parts that are missing drop out. "Length" with the unit "mm" and no pattern gives "Length mm".
  const label = [Description, Pattern && `(${Pattern})`, Unit].filter(Boolean).join(' ');
  const input = { label, disabled };
  const isNumber = Type === AttributeValueType.NUMBER;
  // This must stay ahead of the other cases: an attribute with possible values gets a picker
  // whatever its type is, and also if it takes several values.
  if (PossibleValues?.length)
    return <Picker {...input} values={buildAttributeOptions(attribute)} isMultiSelect={IsMultiValue} />;
  // For other types than numbers, `isNumber && numbers` is false, and spreading that adds nothing.
  if (IsMultiValue) return <TagInput {...input} {...(isNumber && numbers)} />;
  if (Type === AttributeValueType.DATE) return <DatePicker {...input} />;
  if (Type === AttributeValueType.TIME) return <TimePicker {...input} />;
  return isNumber ? <NumberInput {...input} unit={Unit} /> : <TextInput {...input} unit={Unit} />;
}

/** Commas and blanks belong to a number. */
const numbers = {
  separators: /;/,
  // Where readNumber answers null or undefined, the tag stays as it was typed.
  read: (tag: string) => readNumber(tag) ?? tag,
  isValid: (tag: string) => !Number.isNaN(numberOf(tag)),
};
