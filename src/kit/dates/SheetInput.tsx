/*
 * Shows a value as a label in a frame and lets a sheet change a pending copy of it. A press on the
 * area over the frame opens the sheet, whose opening and closing are passed on as focus and blur
 * of the input. The editor keeps the copy to itself until the submit button hands it to
 * `onChange`; cancelling just closes the sheet, and the copy is lost.
 */
import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { TouchTarget } from '~/headless/TouchTarget';
import { ActionSheet, type ActionSheetHandle } from '../display/ActionSheet';
import { Button } from '../display/Button';
import { BaseInput } from '../inputs/BaseInput';
import { Choice } from '../inputs/Choice';
import type { useBaseInput } from '../inputs/useBaseInput';
import { Text } from '../primitives/Text';
import { createStylesheet, hexToRGBA } from '../theme';

/**
 * `SheetInput` passes these on to the `Editor` without reading them.
 */
interface EditorProps<Value> {
  value: Value;
  texts: { cancelLabel: string; submitLabel: string };
  /** Draws what edits the value. Nothing is committed before "Done". */
  children: (pending: Value, change: (value: Value) => void) => ReactNode;
}

interface Props<Value> extends EditorProps<Value> {
  /**
   * The value comes separately, since a picker may edit a prepared form of it, as `TimePicker`
   * does with whole minutes.
   */
  input: Omit<ReturnType<typeof useBaseInput<Value, unknown>>, 'value'>;
  icon: IconName;
  /** The value as the frame shows it. */
  label: string;
}

/** An input that shows its value in the kit's frame and edits it in a sheet. */
export function SheetInput<Value>({ input, icon, label, ...editor }: Props<Value>) {
  // The visible label is hidden from screen readers because the press area carries it in its name:
  // "Break" and "10:30" become "Break 10:30", and an empty part is dropped.
  const { base, rest, aria, containerRef, onChange } = input;
  const sheet = useRef<ActionSheetHandle>(null);
  const close = () => sheet.current?.hide();
  return (
    <BaseInput {...base} rightIcon={icon}>
      <Text aria-hidden typography="body2" numberOfLines={1} style={styles.label}>
        {label}
      </Text>
      <Choice
        ref={containerRef}
        role="combobox"
        aria-haspopup="dialog"
        aria-expanded={base.isFocused}
        {...aria}
        aria-label={[base.label, label].filter(Boolean).join(' ')}
        disabled={base.disabled}
        onPress={() => sheet.current?.show()}
        style={styles.pressArea}
      >
        <TouchTarget />
      </Choice>
      <ActionSheet ref={sheet} onOpen={rest.onFocus} onClose={rest.onBlur}>
        <Editor
          {...editor}
          onCancel={close}
          onSubmit={
            base.disabled
              ? undefined
              : value => {
                  // Hands over the value before the sheet closes and reports the blur. This
                  // happens even if nothing was changed.
                  onChange?.(value);
                  close();
                }
          }
        />
      </ActionSheet>
    </BaseInput>
  );
}

interface Actions<Value> {
  onCancel: () => void;
  /**
   * Absent while the input is disabled. The editor then has no submit button, so nothing can be
   * committed.
   */
  onSubmit?: (value: Value) => void;
}

/** Exists only while the sheet is open, so each opening starts with the committed value. */
function Editor<Value>({ value, texts, children, onCancel, onSubmit }: EditorProps<Value> & Actions<Value>) {
  // The value is read only when the editor is mounted; a new one from outside doesn't replace what
  // is being edited. It must not be a function, since `useState` would call it.
  const [pending, setPending] = useState(value);
  return (
    <View style={styles.editor}>
      <View style={styles.buttons}>
        <Button color="grey600" onPress={onCancel}>
          {texts.cancelLabel}
        </Button>
        {onSubmit && <Button onPress={() => onSubmit(pending)}>{texts.submitLabel}</Button>}
      </View>
      <ScrollView>{children(pending, setPending)}</ScrollView>
    </View>
  );
}

/**
 * `flexShrink` lets the editor get lower than its content, which then scrolls below the buttons.
 */
const styles = createStylesheet(({ spacing }) => ({
  label: { flex: 1, color: hexToRGBA('black', 87) },
  pressArea: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, borderRadius: 4 },
  editor: { flexShrink: 1, width: '100%', maxWidth: 480, alignSelf: 'center' },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', marginBottom: spacing.m },
}));
