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
  /** Follows the number. */
  unit?: string;
  /** Stands at the right end, such as the range that is allowed. */
  hint?: string;
}

/** The number that a text begins with, written as short as can be; nothing when it begins with none. */
function normalizeNumber(text: string) {
  const number = Number.parseFloat(text);
  if (!Number.isFinite(number)) return '';
  // `|| 0` for a zero with a minus sign.
  return (number || 0).toLocaleString('en', { useGrouping: false, maximumFractionDigits: 20 });
}

export function UnitInput({ value, onChangeText, onChange, unit, hint, ref, ...rest }: Props) {
  const { disabled, error, placeholder, style, editable = true } = rest;
  const { aria, errorId } = useInputAria({ ...rest, error: getErrorText(error) });
  const field = useFieldRef(ref);
  const text = value ?? '';
  const change = onChangeText ?? onChange;
  const color = error ? 'red500' : 'primary';

  const leave: TextProps['onBlur'] = event => {
    const number = normalizeNumber(text);
    // Passing through is no edit.
    if (number !== text) change?.(number);
    rest.onBlur?.(event);
  };
  return (
    <InputFrame {...rest} style={style} errorId={errorId}>
      <FieldBox field={field} disabled={disabled} style={[styles.box, getBorder(Boolean(error), disabled)]}>
        <View style={styles.number}>
          {/* As wide as the number, so that the unit follows it. */}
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
