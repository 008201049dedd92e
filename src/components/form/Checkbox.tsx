/*
 * Draws a pressable row with an icon, an optional label and, below it, the error text. The checked
 * state stays with the parent: a press only reports the negated value, and the icon changes once a
 * new `value` comes in. With an error, the row also points screen readers to the error text
 * through an id that both share.
 */
import { type ComponentProps, useId } from 'react';
import { StyleSheet } from 'react-native';
import { TouchTarget } from '~/headless/TouchTarget';
import { Choice } from '~/kit/inputs/Choice';
import { Icon } from '../Icon';
import { Text } from '../Text';
import { setTestID } from '../testIds';
import type { TextType } from '../theme';
import { ErrorText, getErrorText, type InputError } from './InputFrame';

interface Props extends Omit<ComponentProps<typeof Choice>, 'children'> {
  value?: boolean;
  label?: string;
  error?: InputError;
  onChange?: (value: boolean) => void;
  /** Called in place of `onChange`. */
  onPress?: () => void;
  textType?: TextType;
  /** Test ids of the row and of its label. */
  buttonId?: string;
  labelId?: string;
}

/**
 * An undefined `value` counts as unchecked, so the first press reports `true`. `onPress` replaces
 * the toggling entirely; `onChange` isn't called then. What remains in `rest` may override the
 * role and `aria-checked`, but not the label, the press or the disabled state, which are set after
 * it.
 */
export function Checkbox({ value = false, label, onChange, onPress, disabled, ...props }: Props) {
  const { textType = 'label', buttonId, labelId, error, style, ...rest } = props;
  const errorId = useId();
  return (
    <>
      <Choice
        role="checkbox"
        aria-checked={value}
        {...(getErrorText(error) && { 'aria-invalid': true, 'aria-describedby': errorId })}
        {...rest}
        {...setTestID(buttonId)}
        aria-label={label}
        disabled={disabled}
        onPress={onPress ?? (() => onChange?.(!value))}
        style={[styles.row, style]}
      >
        <TouchTarget />
        <Icon
          name={value ? 'checkbox-marked' : 'checkbox-blank-outline'}
          color={value && !disabled ? 'main' : 'grey500'}
        />
        {!!label && (
          <Text type={textType} color="primary" {...setTestID(labelId)} style={styles.label}>
            {label}
          </Text>
        )}
      </Choice>
      <ErrorText id={errorId} error={error} />
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  label: { flexShrink: 1 },
});
