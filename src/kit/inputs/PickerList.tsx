/*
 * Draws the rows as a listbox and hands the value of a pressed one to `onChoose`. It changes no
 * choice itself: the marks follow `isChosen`, which the caller works out anew for each render.
 * Only the row that takes the focus at the start is remembered here.
 */
import { useState } from 'react';
import { List } from '~/headless/List';
import { Icon } from '../primitives/Icon';
import { Text } from '../primitives/Text';
import { createStylesheet, hexToRGBA, spacing } from '../theme';
import { Choice } from './Choice';

interface Row {
  label: string;
  value: unknown;
  isChosen: boolean;
}

interface Props {
  label?: string;
  rows: Row[];
  /** Gives every row a checkbox. */
  multiSelect?: boolean;
  onChoose: (value: unknown) => void;
}

/** The list that a picker opens. The chosen row has the focus first. */
export function PickerList({ label, rows, multiSelect, onChoose }: Props) {
  // Worked out once, when the list mounts, so a later choice doesn't move it. If no row is chosen,
  // `findIndex` gives -1 and the first row takes the focus.
  const [first] = useState(() =>
    Math.max(
      0,
      rows.findIndex(row => row.isChosen),
    ),
  );

  // A single choice is shown by a tint and a tick, several by their checkboxes alone.
  const renderItem = ({ item: row, index }: { item: Row; index: number }) => (
    <Choice
      role="option"
      aria-selected={row.isChosen}
      autoFocus={index === first}
      onPress={() => onChoose(row.value)}
      style={[styles.row, row.isChosen && !multiSelect && styles.chosen]}
    >
      <Text typography="body2" style={styles.text}>
        {row.label}
      </Text>
      {multiSelect && (
        <Icon
          name={row.isChosen ? 'checkbox-marked' : 'check-box-outline-blank'}
          color="success"
          style={!row.isChosen && styles.unmarked}
        />
      )}
      {row.isChosen && !multiSelect && <Icon name="check" color="primary" />}
    </Choice>
  );
  // The first batch has to include the chosen row, since a row that isn't rendered can't take the
  // focus: with `first` at 20, 30 rows are rendered. The cast lets the two properties past the
  // type of `List`. Keys are indexes, as values can be of any type.
  return (
    <List
      {...({ role: 'listbox', 'aria-label': label } as object)}
      data={rows}
      keyExtractor={(_, index) => String(index)}
      initialNumToRender={first + 10}
      renderItem={renderItem}
    />
  );
}

const styles = createStylesheet(({ colors }) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.m,
    minHeight: 48,
    paddingHorizontal: spacing.m,
  },
  text: { flex: 1, color: hexToRGBA('black', 87) },
  chosen: { backgroundColor: colors.green50 },
  unmarked: { color: hexToRGBA('black', 60) },
}));
