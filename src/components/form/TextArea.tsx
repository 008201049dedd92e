/*
 * Draws a text field of several lines inside the common frame with its label and error. The caller
 * holds the text. The frame, the bordered box and the field each get their share of the same
 * props, and the box is also measured against the text by a hook.
 */
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTextHeight } from '~/device/textHeight';
import { useInputAria } from '~/headless/inputs/useInputAria';
import { setTestID } from '../testIds';
import { theme } from '../theme';
import { Field, type TextProps } from './Field';
import { getBorder, getErrorText, InputFrame } from './InputFrame';

interface Props extends TextProps {
  value?: string | null;
  /** Begins with one line and grows with the text, for a place where the screen needs the room. */
  isCompact?: boolean;
}

/**
 * The style goes to the frame, not to the field. If both change handlers are given, only
 * onChangeText is called.
 */
export function TextArea({ value, isCompact, onChangeText, onChange, testID, style, ref, ...rest }: Props) {
  const { disabled, error } = rest;
  const text = value ?? '';
  const { aria, errorId } = useInputAria({ ...rest, error: getErrorText(error) });
  // A ref of its own for the box, as the caller's ref belongs to the field.
  const box = useRef<View>(null);
  useTextHeight(box, text, isCompact);
  return (
    <InputFrame {...rest} value={text} style={style} errorId={errorId}>
      <View
        ref={box}
        dataSet={{ field: '' }}
        style={[styles.box, getBorder(Boolean(getErrorText(error)), disabled), disabled && styles.disabled]}
      >
        <Field
          {...rest}
          {...setTestID(testID)}
          {...aria}
          ref={ref}
          multiline
          textAlignVertical="top"
          editable={!disabled}
          value={text}
          onChangeText={onChangeText ?? onChange}
          style={[styles.field, isCompact && styles.compact]}
        />
      </View>
    </InputFrame>
  );
}

/**
 * The field is between 138 and 238 high. The compact style comes later in the list and so replaces
 * both limits with 36 and 138. The cast lets the CSS property pass the type check of native
 * styles.
 */
const styles = StyleSheet.create({
  /** Keeps the text below the label, also while it is scrolled. */
  box: { paddingTop: 10, backgroundColor: theme.colors.white },
  field: { width: '100%', minHeight: 138, maxHeight: 238, paddingHorizontal: 10, paddingBottom: 10 },
  disabled: { backgroundColor: 'transparent' },
  // A native field grows by itself.
  compact: { minHeight: 36, maxHeight: 138, ...({ fieldSizing: 'content' } as object) },
});
