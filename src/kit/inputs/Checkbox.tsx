import { withField } from '~/headless/forms/ControlledField';
import { type ChoiceProps, type Option, Options } from './Options';

const asText = (value: unknown) => String(value ?? '');

/** With a list of options the value is the list of ticked ones. A single option sends its own value at every press. */
export const Checkbox = withField(({ value, onChange, ...rest }: ChoiceProps) => {
  const isSame = (option: Option) => (entry: unknown) => asText(entry) === asText(option.value);
  const isSelected = (option: Option) =>
    Array.isArray(value) && asText(option.value) ? value.some(isSame(option)) : isSame(option)(value);
  const press = (option: Option) => {
    if (!Array.isArray(rest.options)) return onChange?.(option.value);
    const values = Array.isArray(value) ? value : [];
    const others = values.filter(entry => !isSame(option)(entry));
    onChange?.(isSelected(option) ? others : [...values, option.value]);
  };
  return <Options {...rest} role="checkbox" isSelected={isSelected} onPress={press} />;
});
