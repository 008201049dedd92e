import { cloneElement, type ReactElement, useState } from 'react';
import { View } from 'react-native';
import { withField } from '~/headless/forms/ControlledField';
import { useTranslations } from '../config';
import { Button } from '../display/Button';
import { Icon } from '../primitives/Icon';
import { Pressable } from '../primitives/Pressable';
import { Text } from '../primitives/Text';
import { createStylesheet, spacing } from '../theme';
import { ErrorText, RequiredMark } from './Caption';

type Template = ReactElement<object>;

interface Props {
  /** The inputs of one entry. */
  children: Template | Template[];
  /** The values of all inputs of all entries, in one list. */
  value?: unknown[];
  onChange?(value: unknown[]): void;
  /** For each entry a list with one flag per input. */
  requiredEntries?: boolean[][];
  disabledEntries?: boolean[][];
  /** Which entries contain an error. It is marked on those that are closed, since they hide its message. */
  invalidEntries?: boolean[];
  disabled?: boolean;
  error?: string;
}

const splitTo2DArray = (cells: unknown[], width: number) =>
  Array.from({ length: Math.ceil(cells.length / width) }, (_, row) =>
    cells.slice(row * width, (row + 1) * width),
  );

/** A group of inputs that can be filled in again and again. */
export const Repeater = withField(
  ({ children, value, onChange, disabled = false, error, ...flags }: Props) => {
    const { addLabel } = useTranslations().repeater;
    const templates = [children].flat();
    const rows = splitTo2DArray(value || [], templates.length);
    // The value doesn't contain new entries until something is typed into them.
    const [minimum, setMinimum] = useState(1);
    const count = Math.max(minimum, rows.length);
    const [open, setOpen] = useState<number | undefined>(0);

    const edit = (entry: number, cell: number, content: unknown) => {
      const length = Math.max(rows.length, entry + 1);
      const edited = Array.from({ length }, (_, index) => [...(rows[index] ?? templates.map(() => ''))]);
      edited[entry]?.splice(cell, 1, content);
      onChange?.(edited.flat());
    };
    const add = () => {
      setMinimum(count + 1);
      setOpen(count);
    };
    const remove = (entry: number) => {
      setMinimum(count - 1);
      // The next entry slides under the finger, where a double press would remove it, too.
      setOpen(undefined);
      if (entry < rows.length) onChange?.(rows.toSpliced(entry, 1).flat());
    };

    return (
      <View>
        {Array.from({ length: count }, (_, entry) => (
          <RepeaterEntry
            // biome-ignore lint/suspicious/noArrayIndexKey: an entry is known by its number alone
            key={entry}
            number={entry + 1}
            templates={templates}
            cells={rows[entry]}
            required={flags.requiredEntries?.[entry]}
            disabled={disabled ? templates.map(() => true) : flags.disabledEntries?.[entry]}
            isOpen={open === entry}
            isInvalid={flags.invalidEntries?.[entry]}
            onToggle={() => setOpen(open === entry ? undefined : entry)}
            onChange={(cell, content) => edit(entry, cell, content)}
            onDelete={count > 1 ? () => remove(entry) : undefined}
          />
        ))}
        {!disabled && (
          <Button type="text" icon="plus" reverse onPress={add} style={styles.button}>
            {addLabel}
          </Button>
        )}
        <ErrorText error={error} />
      </View>
    );
  },
);

interface EntryProps {
  number: number;
  templates: Template[];
  cells?: unknown[];
  required?: boolean[];
  disabled?: boolean[];
  isOpen: boolean;
  isInvalid?: boolean;
  onToggle: () => void;
  onChange: (cell: number, content: unknown) => void;
  onDelete?: () => void;
}

function RepeaterEntry({ number, templates, cells, required, disabled, isOpen, ...on }: EntryProps) {
  const { label, deleteLabel } = useTranslations().repeater;
  const isMarked = on.isInvalid && !isOpen;
  return (
    <View style={styles.entry}>
      <Pressable
        aria-expanded={isOpen}
        {...(isMarked && { 'aria-invalid': true })}
        onPress={on.onToggle}
        style={styles.header}
      >
        <Text typography="h7" color={isMarked ? 'errorDark' : 'black'}>
          {label} {number}
          {required?.some(Boolean) && <RequiredMark />}
        </Text>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} />
      </Pressable>
      {isOpen && (
        <View style={styles.inputs}>
          {templates.map((template, cell) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: an input is known by its place in the entry
            <View key={cell} style={styles.input}>
              {cloneElement(template, {
                value: cells?.[cell] || undefined,
                required: required?.[cell] ?? false,
                disabled: disabled?.[cell] ?? false,
                onChange: (content: unknown) => on.onChange(cell, content),
              } as object)}
            </View>
          ))}
        </View>
      )}
      {isOpen && on.onDelete && !disabled?.some(Boolean) && (
        <Button
          type="text"
          color="error"
          icon="delete-forever"
          reverse
          onPress={on.onDelete}
          style={styles.button}
        >
          {deleteLabel}
        </Button>
      )}
    </View>
  );
}

const styles = createStylesheet(({ colors }) => ({
  entry: { borderBottomWidth: 1, borderColor: colors.grey300 },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', minHeight: 48 },
  inputs: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.lg, paddingBottom: spacing.lg },
  input: { flexGrow: 1, flexBasis: 240 },
  button: { alignSelf: 'flex-start', minHeight: 48 },
}));
