/*
 * Draws a search box that can offer suggestions in a pop-over below its text field. The text
 * belongs to the caller: typing calls `onChangeText`, and the new `value` that comes back runs an
 * effect, which shows or hides the pop-over. Choosing a suggestion takes the same way round, since
 * it only focuses the field and informs the caller. Without suggestions it is a plain search
 * field, as in the list of a picker.
 */
import { type ComponentType, type Ref, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { focusFirstOption } from '~/device/focus/listFocus';
import { useFieldRef } from '~/headless/inputs/useFieldRef';
import { useInputAria } from '~/headless/inputs/useInputAria';
import { List } from '~/headless/List';
import { Choice } from '~/kit/inputs/Choice';
import { Icon } from '../Icon';
import { CustomPortal, type CustomPortalHandle } from '../overlays/CustomPortal';
import type { CustomPortalPosition } from '../overlays/placePortal';
import { Spinner } from '../Spinner';
import { Text } from '../Text';
import { setTestID } from '../testIds';
import { type ThemeColor, theme } from '../theme';
import { Field, type TextProps } from './Field';
import { FieldBox } from './FieldBox';
import { getBorder, getErrorText } from './InputFrame';

interface Props<Suggestion> extends Omit<TextProps, 'type' | 'onChange'> {
  value?: string | null;
  /** "outlined" draws a border. */
  type?: string;
  /**
   * The background of the whole box, not of the text.
   */
  inputColor?: ThemeColor;
  /**
   * Adds a spinner behind the text, while typing stays possible.
   */
  loading?: boolean;
  /** Shown in a pop-over while the field is focused and not empty. */
  suggestions?: Suggestion[];
  /**
   * Handed to the list of suggestions as it is.
   */
  keyExtractor?: (suggestion: Suggestion) => string;
  /** Draws a suggestion. Its properties are the fields of the suggestion. */
  suggestionItem?: ComponentType<Suggestion>;
  onSuggestionSelect?: (suggestion: Suggestion) => void;
  position?: CustomPortalPosition;
  searchTestId?: string;
}

export function Search<Suggestion extends object>({ value, onChangeText, ...props }: Props<Suggestion>) {
  const {
    label,
    type,
    inputColor = 'white',
    loading,
    disabled,
    error,
    position,
    searchTestId,
    ...rest
  } = props;
  // What is left in `field` is spread onto the text field, so properties that it shouldn't get
  // must be taken out before.
  const { suggestions, keyExtractor, suggestionItem: Item, onSuggestionSelect, ref, ...field } = rest;
  const errorText = getErrorText(error);
  const { aria, errorId } = useInputAria({ ...field, label, error: errorText });
  // One ref serves the box, the focus check in the effect and the return of the focus after a
  // choice.
  const input = useFieldRef(ref);
  const list = useRef<View>(null);
  const portal = useRef<CustomPortalHandle>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new text opens or closes them
  useEffect(() => {
    // A value set from outside, such as by a form being filled in, must not open anything while
    // the user is elsewhere.
    if (!suggestions || !input.current?.isFocused()) return;
    // The text 'ab' with two suggestions opens the pop-over. An empty text closes it, and so does
    // a text whose list of suggestions is empty.
    const isWanted = Boolean(value && suggestions.length);
    // Spares the portal a second `show` or `hide` when further letters leave the state as it is.
    if (isWanted === portal.current?.isVisible()) return;
    if (isWanted) portal.current?.show();
    else portal.current?.hide();
  }, [value]);

  // Replaces the caller's handler on the field, so it has to pass each key on. The arrow moves the
  // focus to the suggestions first.
  const pressKey: TextProps['onKeyPress'] = event => {
    if (event.nativeEvent.key === 'ArrowDown') focusFirstOption(list.current);
    field.onKeyPress?.(event);
  };
  const choose = (suggestion: Suggestion) => {
    // Only a focused field reacts when the caller changes the text after a choice.
    input.current?.focus();
    // The pop-over isn't closed here. If the caller puts the choice into `value`, the effect runs
    // again and closes it, provided that no suggestions are left for that text.
    onSuggestionSelect?.(suggestion);
  };

  // The portal calls this to draw its header and passes the ref for the box, beside which the
  // suggestions then appear.
  const box = (anchor: Ref<View>) => (
    <FieldBox
      ref={anchor}
      field={input}
      style={[
        styles.box,
        { backgroundColor: theme.colors[inputColor] },
        type === 'outlined' && getBorder(Boolean(errorText), disabled),
      ]}
    >
      <Icon name="magnify" size={24} />
      <Field
        {...field}
        {...setTestID(searchTestId)}
        {...aria}
        ref={input}
        editable={!disabled}
        // With null the field would keep its old text.
        value={value === null ? '' : value}
        onChangeText={onChangeText}
        onKeyPress={pressKey}
        style={styles.field}
      />
      {loading && <Spinner />}
    </FieldBox>
  );
  return (
    <View>
      {!!label && (
        <Text
          type="body2"
          color={errorText ? 'red500' : 'grey500'}
          style={[styles.label, !disabled && styles.onBorder]}
        >
          {label}
        </Text>
      )}
      <CustomPortal ref={portal} renderHeader={box} position={position} fullScreen={false} disableClose>
        <View ref={list} style={styles.list}>
          <List
            {...({ role: 'listbox' } as object)}
            data={suggestions}
            keyExtractor={keyExtractor}
            renderItem={({ item }) =>
              Item ? (
                <Choice role="option" onPress={() => choose(item)}>
                  <Item {...item} />
                </Choice>
              ) : null
            }
          />
        </View>
      </CustomPortal>
      {!!errorText && (
        <Text id={errorId} type="caption" color="red500" aria-live="polite">
          {errorText}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    gap: 6,
    height: 40,
    minWidth: '85%',
    paddingHorizontal: 8,
  },
  // Higher than its box, so that a gloved finger hits it more easily.
  field: { flex: 1, minWidth: 0, height: 48 },
  list: { flexShrink: 1 },
  label: { position: 'absolute', top: -10, left: 10, zIndex: 1, paddingHorizontal: 3, pointerEvents: 'none' },
  onBorder: { backgroundColor: theme.colors.white },
});
