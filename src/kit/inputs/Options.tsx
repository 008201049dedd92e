/*
 * Draws a captioned group of options, either as rows with a marker or as pills, for checkboxes and
 * radio buttons alike. It holds no value: `isSelected` tells which options are on, and `onPress`
 * hands the pressed one back. The rules for choosing one or several therefore stay with the
 * caller, who must pass a new `isSelected` before a press shows.
 */
import type { Ref } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { ownColour } from '~/headless/ownColour';
import { Icon } from '../primitives/Icon';
import { Text } from '../primitives/Text';
import { createStylesheet, hexToRGBA, spacing } from '../theme';
import { Caption, ErrorText, RequiredMark } from './Caption';
import { Choice } from './Choice';
import type { InputProps } from './useBaseInput';

export interface Option {
  /**
   * If it is missing or empty, a row shows the `value` as text.
   */
  label?: string;
  value?: unknown;
  disabled?: boolean;
  required?: boolean;
}

/** Properties that `Checkbox` and `Radio` have in common. */
export interface ChoiceProps
  extends Pick<
    InputProps<unknown>,
    'label' | 'required' | 'error' | 'disabled' | 'style' | 'value' | 'onFocus' | 'onBlur'
  > {
  /**
   * A single option may stand without a list around it.
   */
  options: Option | Option[];
  /** What the group is called where its label stands elsewhere. */
  'aria-label'?: string;
  /** Receives the `value` of an option, or a list of such values. */
  onChange?(value: unknown): void;
  /** The element of the first option. */
  ref?: Ref<View>;
}

interface Props extends Omit<ChoiceProps, 'value' | 'onChange'> {
  role: 'checkbox' | 'radio';
  /**
   * Called for each option on every render, so it should be quick and change nothing.
   */
  isSelected: (option: Option) => boolean;
  onPress: (option: Option) => void;
  direction?: 'row' | 'column';
  /** Draws the options as pills. */
  arePills?: boolean;
  optionStyle?: StyleProp<ViewStyle>;
}

const markers: Record<Props['role'], Record<'on' | 'off', IconName>> = {
  checkbox: { on: 'checkbox-marked', off: 'check-box-outline-blank' },
  radio: { on: 'radio-button-checked', off: 'radio-button-unchecked' },
};

/**
 * `name` falls back to the visible label, but only if `aria-label` is undefined; an empty one is
 * kept.
 */
export function Options({
  label,
  'aria-label': name = label,
  required,
  error,
  style,
  options,
  role,
  direction = 'column',
  ...rest
}: Props) {
  return (
    <View
      role={role === 'radio' ? 'radiogroup' : 'group'}
      aria-label={name}
      // A group of checkboxes has no such property.
      aria-required={role === 'radio' ? required : undefined}
      style={style}
    >
      <Caption label={label} required={required} />
      <View style={[styles.options, { flexDirection: direction, gap: direction === 'row' ? spacing.m : 0 }]}>
        {[options].flat().map((option, index) => {
          const isSelected = rest.isSelected(option);
          // Either flag is enough: the group's disables every option, the option's own only that
          // one.
          const disabled = rest.disabled || option.disabled;
          // `||` passes over an empty label, while `??` keeps a value of 0. So { label: '', value:
          // 'a' } gives 'a', { value: 0 } gives '0', and an option with neither gives an empty
          // text.
          const text = String(option.label || (option.value ?? ''));
          // The focus handlers follow the finger: `onFocus` runs when a press begins and `onBlur`
          // when it ends. A pill shows its `label` alone, without marker, required mark or the
          // fallback to the value, though its name for screen readers still has that fallback.
          return (
            <Choice
              // biome-ignore lint/suspicious/noArrayIndexKey: options have no name that is sure to be their own
              key={index}
              ref={index ? undefined : rest.ref}
              role={role}
              {...(rest.arePills && isSelected && ownColour)}
              aria-checked={isSelected}
              aria-label={text}
              disabled={disabled}
              onPress={() => rest.onPress(option)}
              onPressIn={rest.onFocus}
              onPressOut={rest.onBlur}
              style={[
                rest.arePills ? [styles.pill, isSelected && styles.chosen] : styles.row,
                rest.optionStyle,
              ]}
            >
              {!rest.arePills && (
                <Icon
                  name={markers[role][isSelected ? 'on' : 'off']}
                  size={24}
                  color={disabled ? 'grey300' : 'success'}
                  style={!disabled && !isSelected && styles.unmarked}
                />
              )}
              <Text style={[styles.text, rest.arePills && isSelected && styles.chosenText]}>
                {rest.arePills ? option.label : text}
                {option.required && !rest.arePills && <RequiredMark />}
              </Text>
            </Choice>
          );
        })}
      </View>
      <ErrorText error={error} />
    </View>
  );
}

/**
 * `unmarked` is laid over the icon's own colour. It is therefore left out for a disabled option,
 * where it would cover the grey. `maxWidth` on the row and `flexShrink` on the text let a long
 * label wrap inside the group.
 */
const styles = createStylesheet(({ colors }) => ({
  options: { flexWrap: 'wrap' },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.m, maxWidth: '100%', minHeight: 48 },
  pill: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 115,
    minHeight: 48,
    paddingHorizontal: spacing.m,
    borderRadius: 64,
    backgroundColor: colors.grey100,
  },
  chosen: { backgroundColor: colors.success },
  chosenText: { color: colors.white },
  unmarked: { color: hexToRGBA('black', 60) },
  text: { flexShrink: 1, color: hexToRGBA('black', 87) },
}));
