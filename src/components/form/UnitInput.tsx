import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { shortNumber } from '~/core/helpers/numbers';
import { useFieldRef } from '~/headless/inputs/useFieldRef';
import { useInputAria } from '~/headless/inputs/useInputAria';
import { getKeyboard, useTypedNumber } from '~/headless/inputs/useTypedNumber';
import { Text } from '../Text';
import { theme } from '../theme';
import { Field, type TextProps } from './Field';
import { FieldBox } from './FieldBox';
import { getBorder, getErrorText, InputFrame } from './InputFrame';

interface Props extends TextProps {
  value?: string;
  /** A text after the number. */
  unit?: string;
  /** A text at the right end of the field, such as the allowed range. */
  hint?: string;
  /** The least and the greatest number to expect, if they are known. They decide which keyboard appears. */
  limits?: unknown[];
}

/** A field for a number. A text that is no number stays in it, with a message. */
export function UnitInput({ value, onChangeText, onChange, unit, hint, limits, ref, ...rest }: Props) {
  const { disabled, placeholder, style, editable = true } = rest;
  const change = onChangeText ?? onChange;
  const number = useTypedNumber({ value, onChange: change, label: rest.label });
  const error = rest.error ?? (number.error ? { message: number.error } : undefined);
  const { aria, errorId } = useInputAria({ ...rest, error: getErrorText(error) });
  const field = useFieldRef(ref);
  const { text } = number;
  const color = error ? 'red500' : 'primary';

  const entered = useRef(value);
  const leave: TextProps['onBlur'] = event => {
    number.leave();
    // Leaving the field without an edit must not mark it as changed, not even if it holds "12.0".
    if (value && value !== entered.current && value !== shortNumber(value)) change?.(shortNumber(value));
    rest.onBlur?.(event);
  };
  return (
    <InputFrame {...rest} error={error} style={style} errorId={errorId}>
      <FieldBox field={field} disabled={disabled} style={[styles.box, getBorder(Boolean(error), disabled)]}>
        <View style={styles.number}>
          {/* This invisible copy gives the field the width of the number, so that the unit follows directly. Ordinary spaces
            would not count at its end. */}
          <Text
            type="caption"
            numberOfLines={1}
            aria-hidden
            dataSet={{ fieldCopy: '' }}
            style={styles.measure}
          >
            {(text || placeholder)?.replaceAll(' ', '\u00a0')}
          </Text>
          <Field
            {...rest}
            {...aria}
            ref={field}
            keyboardType={getKeyboard(limits)}
            editable={!disabled && editable}
            value={text}
            onChangeText={number.edit}
            onFocus={event => {
              entered.current = value;
              rest.onFocus?.(event);
            }}
            onBlur={leave}
            style={[styles.field, { color: theme.colors[color] }]}
          />
        </View>
        <Text type="caption" color="grey500">
          {unit}
        </Text>
        <Text type="caption" color="grey500" align="right" style={styles.hint}>
          {hint}
        </Text>
      </FieldBox>
    </InputFrame>
  );
}

const styles = StyleSheet.create({
  /** What has no room beside the number moves to a row below it. */
  box: { flexWrap: 'wrap', gap: 4, minHeight: 48, paddingVertical: 8, paddingHorizontal: 10 },
  number: { flexShrink: 1, minWidth: 16, minHeight: 30, justifyContent: 'center' },
  measure: { opacity: 0, paddingRight: 2 },
  /** It can be pressed from the upper to the lower edge of the box. */
  field: { ...StyleSheet.absoluteFill, top: -8, bottom: -8 },
  hint: { flexGrow: 1 },
});
