/*
 * Draws a field of one line inside the common frame, or a plain text in its place when disabled.
 * Each edit passes a check against the pattern before any handler hears of it. The caller holds
 * the value, so a refused edit changes nothing. Errors reach the border through the same aria
 * attributes that the field carries.
 */
import { StyleSheet, View } from 'react-native';
import { getPlatform } from '~/device/launch';
import { useInputAria } from '~/headless/inputs/useInputAria';
import { Text } from '../Text';
import { setTestID } from '../testIds';
import { theme } from '../theme';
import { Field, type TextProps } from './Field';
import { getBorder, getErrorText, InputFrame } from './InputFrame';

interface Props extends TextProps {
  value?: string | number | null;
  /** Called with each new text, before the change handler. */
  onValueChanged?: (text: string) => void;
  /** The field refuses a text that doesn't match. It can always be emptied. */
  pattern?: RegExp;
  /** A text at the right end of the field. */
  unit?: string;
  /** The look for the dark background of the login. */
  isLogin?: boolean;
  testId?: string;
}

/**
 * The default value appears only in the disabled look, when there is no text. The editable field
 * starts from the value alone.
 */
export function TextInput({ value, defaultValue, onChangeText, onChange, onValueChanged, ...props }: Props) {
  const { pattern, unit, isLogin, testId, style, ref, ...rest } = props;
  const { disabled, error } = rest;
  const { aria, errorId } = useInputAria({ ...rest, error: getErrorText(error) });
  // Taken from the aria attributes, so that the red border and what a screen reader announces
  // agree.
  const isWrong = Boolean(aria['aria-invalid']);
  // Only null and undefined become empty, so the number 0 is shown as "0".
  const text = String(value ?? '');

  // With the pattern /^\d+$/ "12" passes, "12a" is refused since the search answers -1, and ""
  // skips the check. A pattern without anchors only has to match somewhere: /\d/ accepts "a1".
  // Unlike test(), search ignores the position that a global pattern remembers, so the same text
  // gets the same answer each time.
  const edit = (edited: string) => {
    if (edited && pattern && edited.search(pattern) < 0) return;
    onValueChanged?.(edited);
    (onChangeText ?? onChange)?.(edited);
  };
  // The login's placeholder colour stands before the props, so a caller's own colour wins. The
  // test id goes to whichever of the two looks is drawn.
  return (
    <InputFrame {...rest} value={text} style={style} errorId={errorId}>
      {disabled ? (
        <View style={[styles.field, styles.readOnly]}>
          <Text type="caption" color="grey500" numberOfLines={1} {...setTestID(testId)}>
            {text || defaultValue}
          </Text>
        </View>
      ) : (
        <Field
          {...(isLogin && { placeholderTextColor: theme.utils.hexToRGBA('white', 60) })}
          {...rest}
          {...setTestID(testId)}
          {...aria}
          ref={ref}
          value={text}
          onChangeText={edit}
          style={[
            styles.field,
            getBorder(isWrong),
            isLogin && styles.login,
            isLogin && !isWrong && styles.loginBorder,
          ]}
        />
      )}
      {!!unit && (
        <Text
          type="caption"
          color="grey500"
          style={[styles.unit, getPlatform() === 'windows' && styles.unitOnWindows]}
        >
          {unit}
        </Text>
      )}
    </InputFrame>
  );
}

/**
 * The login border is applied only without an error, since it comes last and would cover the red
 * one. The unit lies over the field and ignores the pointer, so a press on it reaches the field.
 */
const styles = StyleSheet.create({
  field: {
    justifyContent: 'center',
    width: '100%',
    height: 48,
    paddingHorizontal: 10,
    textAlign: 'left',
    backgroundColor: theme.colors.white,
  },
  readOnly: {
    borderWidth: 1,
    borderRadius: 4,
    borderColor: theme.colors.grey200,
    backgroundColor: theme.colors.grey100,
  },
  login: {
    marginBottom: 10,
    paddingRight: 30,
    fontSize: theme.typography.body1.fontSize,
    color: theme.utils.hexToRGBA('white', 80),
    backgroundColor: theme.utils.hexToRGBA('white', 10),
  },
  loginBorder: { borderColor: theme.colors.main },
  unit: {
    position: 'absolute',
    top: 16,
    right: 10,
    pointerEvents: 'none',
  },
  unitOnWindows: { right: 25 },
});
