import type { ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { capitalizeFirstLetter } from '~/core/helpers/text';
import { Text } from '../Text';
import { theme } from '../theme';

type Message = { message?: string };

/** The error of a field. Fields for date and time have an error for each part. */
export interface InputError extends Message {
  date?: Message;
  hours?: Message;
  minutes?: Message;
}

export const getErrorText = (error?: InputError) =>
  capitalizeFirstLetter(error?.date?.message || error?.message);
export const hasError = (error?: InputError) =>
  [error, error?.date, error?.hours, error?.minutes].some(part => part?.message);

/** The border of an input: red for an error, light for a disabled input. */
export const getBorder = (isWrong: boolean, disabled = false): ViewStyle => ({
  borderWidth: 1,
  borderRadius: 4,
  borderColor: theme.colors[isWrong ? 'red500' : disabled ? 'grey100' : 'grey300'],
});

export interface FrameProps {
  label?: string;
  /** The name of an input without a label, if its title is shown elsewhere. */
  'aria-label'?: string;
  error?: InputError;
  disabled?: boolean;
  /** "dropdown" for inputs that open a list. Their labels lie above all others. */
  component?: 'dropdown';
  /** Shows the number of characters in `value`. */
  showCount?: boolean;
  value?: unknown;
  required?: boolean;
  leftAction?: ReactNode;
  rightAction?: ReactNode;
  /** Shows the left action even without an error. */
  showLeftAction?: boolean;
  labelStyle?: StyleProp<TextStyle>;
  type?: 'outlined' | 'contained';
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  /** The id of the error text. */
  errorId?: string;
  children?: ReactNode;
}

/** The frame of the app's inputs: label on the top border, actions, error and number of characters. */
export function InputFrame({ type = 'outlined', required = false, style, children, ...props }: FrameProps) {
  const { label, error, disabled, component, showCount = false, value, labelStyle, onPress, errorId } = props;
  const { leftAction, rightAction, showLeftAction } = props;
  const errorText = getErrorText(error);
  const Body = onPress ? Pressable : View;
  return (
    <View>
      {!!label && (
        <View
          style={[
            styles.label,
            component === 'dropdown' && styles.topmost,
            type === 'contained' ? styles.inside : [styles.onBorder, !disabled && styles.white],
          ]}
        >
          <Text type="label" color={hasError(error) && !disabled ? 'red500' : 'grey700'} style={labelStyle}>
            {label}
            {required && <RequiredMark />}
          </Text>
        </View>
      )}
      <Body {...(onPress && { onPress, disabled })} style={[styles.body, disabled && styles.disabled, style]}>
        {children}
        {(leftAction || rightAction) && (
          <View style={styles.actions}>
            <View>{(showLeftAction || !!errorText) && leftAction}</View>
            {rightAction}
          </View>
        )}
      </Body>
      {showCount ? (
        <View style={styles.foot}>
          <View style={styles.fill}>
            <ErrorText id={errorId} error={error} />
          </View>
          <Text type="caption" color="grey700" style={styles.count}>
            {value ? String(value).length : ''}
          </Text>
        </View>
      ) : (
        <ErrorText id={errorId} error={error} />
      )}
    </View>
  );
}

/** The error below an input. Screen readers read it out as soon as it appears. */
export function ErrorText({ error, id }: { error?: InputError; id?: string }) {
  const text = getErrorText(error);
  if (!text) return null;
  return (
    <Text id={id} type="label" color="red500" aria-live="polite" style={styles.error}>
      {text}
    </Text>
  );
}

/** Hidden from screen readers, since the input itself tells them that it is required. */
const RequiredMark = () => (
  <Text type="label" color="red500" aria-hidden>
    *
  </Text>
);

const styles = StyleSheet.create({
  label: { position: 'absolute', left: 15, zIndex: 1, pointerEvents: 'none' },
  topmost: { zIndex: 2 },
  /** Large texts make it grow upwards, where it doesn't cover the value. */
  onBorder: { top: 8, transform: [{ translateY: '-100%' }], paddingHorizontal: 3 },
  white: { backgroundColor: theme.colors.white },
  inside: { top: 4 },
  body: { minHeight: 45, borderRadius: 4 },
  disabled: { backgroundColor: theme.colors.grey100 },
  actions: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 6 },
  /** Begins below the field's text. */
  error: { marginLeft: 11, marginBottom: 6 },
  /** Has its height before the first letter and the first error, so that neither moves what stands below. */
  foot: { flexDirection: 'row', minHeight: 20 },
  fill: { flex: 1 },
  count: { marginTop: 4 },
});
