import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useFieldRef } from '~/headless/inputs/useFieldRef';
import { useInputAria } from '~/headless/inputs/useInputAria';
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
}

/** The number at the beginning of a text in its shortest form ("007" gives "7"), or an empty text if there is none. */
function normalizeNumber(text: string) {
  const number = Number.parseFloat(text);
  if (!Number.isFinite(number)) return '';
  // `|| 0` turns -0 into 0.
  return (number || 0).toLocaleString('en', { useGrouping: false, maximumFractionDigits: 20 });
}

export function UnitInput({ value, onChangeText, onChange, unit, hint, ref, ...rest }: Props) {
  const { disabled, error, placeholder, style, editable = true } = rest;
  const { aria, errorId } = useInputAria({ ...rest, error: getErrorText(error) });
  const field = useFieldRef(ref);
  const text = value ?? '';
  const change = onChangeText ?? onChange;
  const color = error ? 'red500' : 'primary';

  const entered = useRef(text);
  const leave: TextProps['onBlur'] = event => {
    const number = normalizeNumber(text);
    // Leaving the field without an edit must not mark it as changed, not even if it holds "12.0".
    if (number !== text && text !== entered.current) change?.(number);
    rest.onBlur?.(event);
  };
  return (
    <InputFrame {...rest} style={style} errorId={errorId}>
      <FieldBox field={field} disabled={disabled} style={[styles.box, getBorder(Boolean(error), disabled)]}>
        <View style={styles.number}>
          {/* This invisible copy gives the field the width of the number, so that the unit follows directly. */}
          <Text type="caption" aria-hidden style={styles.measure}>
            {text || placeholder}
          </Text>
          <Field
            {...rest}
            {...aria}
            ref={field}
            keyboardType="decimal-pad"
            editable={!disabled && editable}
            value={text}
            onChangeText={edited => change?.(edited.replace(',', '.'))}
            onFocus={event => {
              entered.current = text;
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
  box: {
    gap: 4,
    height: 48,
    paddingHorizontal: 10,
  },
  number: { flexShrink: 1, minWidth: 16, height: '100%', justifyContent: 'center' },
  measure: { opacity: 0, paddingRight: 2 },
  field: { ...StyleSheet.absoluteFillObject },
  hint: { flexGrow: 1 },
});
