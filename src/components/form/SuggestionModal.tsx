/*
 * Lets the user pick one text, either from a searchable list of records or by typing it freely.
 * Both ways end in the same function, which closes the modal and hands the text to the caller. The
 * two typed texts live in separate states, so searching never fills the free text. The list is
 * filtered anew from all values on each render.
 */
import { type ReactElement, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { Choice } from '~/kit/inputs/Choice';
import { Button } from '../Button';
import { Modal } from '../overlays/Modal';
import { Row } from '../Stack';
import { theme } from '../theme';
import { Search } from './Search';
import { findSuggestions, type Suggestion, type SuggestionKeys, toValue } from './suggestions';
import { TextInput } from './TextInput';

export interface SuggestionModalProps<Value extends Suggestion> extends SuggestionKeys {
  /**
   * All records to search in. The list shows those that the search finds.
   */
  values: Value[];
  keyExtractor?: (value: Value) => string;
  /**
   * Draws the content of a row, while the press is handled around it. The index counts within the
   * found records, not within all values.
   */
  renderItem: (row: { item: Value; index: number }) => ReactElement | null;
  /** Receives the chosen text. */
  onChangeText: (text: string) => void;
  /** With this the user can also type any other text. */
  freeText?: { label?: string; placeholder?: string };
}

/** The content of a modal in which the user searches for a record: `Modal.show({ children: <SuggestionModal … /> })`. */
export function SuggestionModal<Value extends Suggestion>({
  values,
  keyExtractor,
  renderItem,
  onChangeText,
  freeText,
  ...keys
}: SuggestionModalProps<Value>) {
  const { t } = useTranslation('commons');
  const [typed, setTyped] = useState('');
  const [search, setSearch] = useState('');
  // Gets the trimmed free text or the value of a record, so the caller can't tell which way it
  // came.
  const choose = (text: string) => {
    // The choice may show something in its turn.
    Modal.hide();
    onChangeText(text);
  };
  // The button for free text stays disabled while only spaces are typed, since trimming leaves
  // nothing to add. Cancel closes the modal without calling the handler, so the former value
  // stays. Handled taps let a row be chosen at once while the keyboard is open, where otherwise
  // the first tap would only close it.
  return (
    <View style={styles.content}>
      {freeText && (
        <Row style={styles.free}>
          <View style={styles.text}>
            <TextInput {...freeText} value={typed} onChangeText={setTyped} selectTextOnFocus />
          </View>
          <Button
            label={t('add')}
            color="white"
            disabled={!typed.trim()}
            onPress={() => choose(typed.trim())}
          />
        </Row>
      )}
      <View style={styles.line} />
      <Search inputColor="grey100" placeholder={t('search')} value={search} onChangeText={setSearch} />
      <List
        {...({ role: 'listbox', 'aria-label': t('search') } as object)}
        data={findSuggestions(values, search, keys)}
        keyExtractor={keyExtractor}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item, index }) => (
          <Choice role="option" onPress={() => choose(toValue(item, keys))} style={styles.row}>
            {renderItem({ item, index })}
          </Choice>
        )}
        style={styles.list}
      />
      <Row justify="flex-end">
        <Button label={t('cancel')} background="grey300" color="black" onPress={() => Modal.hide()} />
      </Row>
    </View>
  );
}

/**
 * The fixed height keeps the modal from jumping while the search narrows the list. At the least
 * row height 180 / 48 gives 3.75 rows, so a cut row hints that there are more.
 */
const styles = StyleSheet.create({
  content: { gap: 10, paddingTop: 10 },
  free: { gap: 10 },
  text: { flex: 4 },
  line: { height: 1, backgroundColor: theme.colors.grey300 },
  list: { height: 180 },
  row: { justifyContent: 'center', minHeight: 48 },
});
