import { StyleSheet } from 'react-native';
import { useInputAria } from '~/headless/inputs/useInputAria';
import { setTestID } from '../testIds';
import { theme } from '../theme';
import { Field, type TextProps } from './Field';
import { getBorder, getErrorText, InputFrame } from './InputFrame';

interface Props extends TextProps {
  value?: string | null;
}

export function TextArea({ value, onChangeText, onChange, testID, style, ref, ...rest }: Props) {
  const { disabled, error } = rest;
  const text = value ?? '';
  const { aria, errorId } = useInputAria({ ...rest, error: getErrorText(error) });
  return (
    <InputFrame {...rest} value={text} style={style} errorId={errorId}>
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
        style={[styles.field, getBorder(Boolean(getErrorText(error)), disabled)]}
      />
    </InputFrame>
  );
}

const styles = StyleSheet.create({
  field: { width: '100%', minHeight: 150, maxHeight: 250, padding: 10, backgroundColor: theme.colors.white },
});
