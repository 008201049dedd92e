import type { ReactNode, Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { toggle } from '~/core/helpers/lists';
import { Choice } from '~/kit/inputs/Choice';
import { Icon } from '../Icon';
import { Text } from '../Text';
import { getErrorText, type InputError } from './InputFrame';
import type { PickerItem } from './PickerList';

interface Props {
  'aria-label'?: string;
  values: PickerItem[];
  /** The chosen value, or a list of them. */
  value?: string | string[];
  isMultiSelect?: boolean;
  required?: boolean;
  onChange?(value: string | string[]): void;
  disabled?: boolean;
  /** Whether a disabled item looks chosen, since it is chosen elsewhere. Otherwise it is faded, with an empty mark. */
  marksDisabled?: boolean;
  error?: InputError;
  /** Elements to show in place of the titles, one for each row. */
  LeftComponents?: ReactNode[];
  leftAction?: ReactNode;
  rightAction?: ReactNode;
  showLeftAction?: boolean;
  onBlur?: () => void;
  /** The element of the first row. */
  ref?: Ref<View>;
}

const marks = {
  radio: { on: 'radiobox-marked', off: 'radiobox-blank' },
  checkbox: { on: 'checkbox-marked', off: 'checkbox-blank-outline' },
} as const;

/** A short list of choices that are always visible. */
export function RadioSelect({ values, value, isMultiSelect = false, onChange, disabled, ...props }: Props) {
  const { marksDisabled = true, LeftComponents, leftAction, rightAction, showLeftAction, onBlur } = props;
  const errorText = getErrorText(props.error);
  const chosen = Array.isArray(value) ? value : [];
  const isSelected = (item: PickerItem) =>
    isMultiSelect ? chosen.includes(item.value) : item.value === value;
  const role = isMultiSelect ? 'checkbox' : 'radio';
  return (
    <View
      role={isMultiSelect ? 'group' : 'radiogroup'}
      aria-label={props['aria-label']}
      // A group of checkboxes has no such property.
      aria-required={isMultiSelect ? undefined : props.required}
    >
      {values.map((item, index) => {
        const isTaken = item.disabled && marksDisabled;
        const isMarked = isTaken || isSelected(item);
        return (
          <Choice
            key={index.toString()}
            ref={index ? undefined : props.ref}
            role={role}
            aria-checked={isMarked}
            // Screen readers read out all that an element of its own shows, such as the serial number of a motor.
            aria-label={LeftComponents ? undefined : item.title}
            disabled={disabled || item.disabled}
            onBlur={onBlur}
            onPress={() => onChange?.(isMultiSelect ? toggle(chosen, item.value) : item.value)}
            style={[styles.row, item.disabled && !isTaken && styles.faded]}
          >
            <Icon
              name={marks[role][isMarked ? 'on' : 'off']}
              size={16}
              color={isMarked && !isTaken ? 'main' : 'grey500'}
            />
            {LeftComponents ? LeftComponents[index] : <Text type="body2">{item.title}</Text>}
          </Choice>
        );
      })}
      <View style={styles.footer}>
        {leftAction && (showLeftAction || errorText) ? (
          leftAction
        ) : (
          <Text type="caption" color="red500" aria-live="polite">
            {errorText}
          </Text>
        )}
        {rightAction}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 48 },
  faded: { opacity: 0.5 },
  footer: { flexDirection: 'row', justifyContent: 'space-between' },
});
