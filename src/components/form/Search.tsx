import { type ComponentType, type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { ActivityIndicator, FlatList, Pressable, StyleSheet, type TextInput, View } from 'react-native';
import { useInputAria } from '~/kit/inputs/useInputAria';
import { TouchTarget } from '~/kit/primitives/TouchTarget';
import { Icon } from '../Icon';
import { CustomPortal, type CustomPortalHandle } from '../overlays/CustomPortal';
import type { CustomPortalPosition } from '../overlays/placePortal';
import { Text } from '../Text';
import { setTestID } from '../testIds';
import { type ThemeColor, theme } from '../theme';
import { Field, type TextProps } from './Field';
import { getBorder, getErrorText } from './InputFrame';

interface Props<Suggestion> extends Omit<TextProps, 'type' | 'onChange'> {
  value?: string;
  /** "outlined" draws a border. */
  type?: string;
  inputColor?: ThemeColor;
  loading?: boolean;
  /** Pop up below the field while it has the focus and a text. */
  suggestions?: Suggestion[];
  keyExtractor?: (suggestion: Suggestion) => string;
  /** Draws a suggestion, whose fields are its properties. */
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
  const { suggestions, keyExtractor, suggestionItem: Item, onSuggestionSelect, ref, ...field } = rest;
  const errorText = getErrorText(error);
  const { aria, errorId } = useInputAria({ label, error: errorText });
  const input = useRef<TextInput>(null);
  useImperativeHandle(ref, () => input.current as TextInput);
  const portal = useRef<CustomPortalHandle>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new text opens or closes them
  useEffect(() => {
    if (!suggestions || !input.current?.isFocused()) return;
    if (value && suggestions.length) portal.current?.show();
    else if (portal.current?.isVisible()) portal.current.hide();
  }, [value]);

  const box = (anchor: Ref<View>) => (
    <Pressable
      ref={anchor}
      tabIndex={-1}
      onPress={() => input.current?.focus()}
      style={[
        styles.box,
        { backgroundColor: theme.colors[inputColor] },
        type === 'outlined' && getBorder(Boolean(errorText), disabled),
      ]}
    >
      <TouchTarget />
      <Icon name="magnify" size={24} />
      <Field
        {...field}
        {...setTestID(searchTestId)}
        {...aria}
        ref={input}
        editable={!disabled}
        value={value}
        onChangeText={onChangeText}
        style={styles.field}
      />
      {loading && <ActivityIndicator size="small" color={theme.colors.main} />}
    </Pressable>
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
        <FlatList
          data={suggestions}
          keyExtractor={keyExtractor}
          renderItem={({ item }) =>
            Item ? (
              <Pressable role="button" onPress={() => onSuggestionSelect?.(item)}>
                <Item {...item} />
              </Pressable>
            ) : null
          }
        />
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
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 40,
    minWidth: '85%',
    paddingHorizontal: 8,
    borderRadius: 4,
  },
  field: { flex: 1, minWidth: 0, height: 40 },
  label: { position: 'absolute', top: -10, left: 10, zIndex: 1, paddingHorizontal: 3, pointerEvents: 'none' },
  onBorder: { backgroundColor: theme.colors.white },
});
