import type { StyleProp, ViewStyle } from 'react-native';
import { withField } from '~/headless/forms/ControlledField';
import { type ChoiceProps, type Option, Options } from './Options';

interface Props extends ChoiceProps {
  /** Draws the options as pills. */
  radioGroup?: boolean;
  direction?: 'row' | 'column';
  optionStyle?: StyleProp<ViewStyle>;
}

/** Chooses one option of a list. Pressing the chosen one clears the choice. */
export const Radio = withField(({ value, onChange, radioGroup, ...rest }: Props) => {
  const isSelected = (option: Option) =>
    Array.isArray(value) && option.value ? value.includes(option.value) : option.value === value;
  const press = (option: Option) => onChange?.(option.value === value ? '' : option.value);
  return <Options {...rest} role="radio" arePills={radioGroup} isSelected={isSelected} onPress={press} />;
});
