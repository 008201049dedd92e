/*
 * Draws the rows of an opened picker and narrows them down by a search text. The text is kept
 * here, while the chosen values come from the parent, which also decides what a pressed row does
 * to them. All rows and separators have a fixed height, from which the list works out any position
 * without drawing what lies before it. That lets it open near the first chosen item, however long
 * it is.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { searchFor } from '~/core/search';
import { focusFirstOption } from '~/device/focus/listFocus';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { Choice } from '~/kit/inputs/Choice';
import { Icon } from '../Icon';
import { Text } from '../Text';
import { mergeTestIDs, setTestID } from '../testIds';
import { theme } from '../theme';
import { Checkbox } from './Checkbox';
import { Search } from './Search';

/** An entry of `Picker` and `RadioSelect`. */
export interface PickerItem {
  /** Scanned codes are compared with it. In some lists it names the form's field, and all items have the same. */
  key: string;
  /** What the form stores. */
  value: string;
  title?: string;
  /**
   * `RadioSelect` goes by this, whereas the rows of `PickerList` go by `disabledValues`.
   */
  disabled?: boolean;
}

export interface ListOptions {
  allowSearch?: boolean;
  onSearchValueChanged?: (text: string) => void;
  /** Values that can't be chosen. */
  disabledValues?: string[];
  /**
   * Stands in the empty field of the picker and in the search box alike.
   */
  placeholder?: string;
  pickerItemTestId?: string;
  pickerItemTitleTestId?: string;
}

interface Props extends ListOptions {
  /** The name for screen readers. */
  name?: string;
  items: PickerItem[];
  /**
   * Holds values, not items, and has one entry at most if `isMultiSelect` is false.
   */
  chosen: string[];
  isMultiSelect: boolean;
  onChoose: (item: PickerItem) => void;
}

/** High enough for a gloved finger. The height is fixed, so that long lists don't have to measure their rows. */
export const ROW_HEIGHT = 48;
/**
 * Part of each row's length below, so the drawn line and the computed offsets can't drift apart.
 */
const SEPARATOR_HEIGHT = 1;

/**
 * Each row counts with the separator after it: index 3 begins at 3 * 49 = 147. If a row or
 * separator gets another height, these numbers must follow, or the list scrolls to the wrong
 * place.
 */
export const getItemLayout = (_: unknown, index: number) => {
  const length = ROW_HEIGHT + SEPARATOR_HEIGHT;
  return { length, offset: length * index, index };
};

/** The list that a picker opens, with a search box on demand. */
export function PickerList({ name, items, chosen, isMultiSelect, onChoose, ...options }: Props) {
  const { allowSearch, onSearchValueChanged, disabledValues = [], placeholder } = options;
  const { t } = useTranslation();
  const list = useRef<View>(null);
  const [search, setSearch] = useState('');
  const isFound = searchFor(search);
  // An item can be found by its key as well as by its title.
  const found = items.filter(({ title, key }) => isFound(title, key));
  // Worked out only once, when the list is mounted, so that later choices don't move the starting
  // point. With the third item chosen it is 2, and the list begins at row 1. If nothing is chosen,
  // -1 becomes 0.
  const [first] = useState(() =>
    Math.max(
      0,
      items.findIndex(({ value }) => chosen.includes(value)),
    ),
  );

  // `index` counts the rows found, not all items, so the test ids shift while a search text is
  // set.
  const renderItem = ({ item, index }: { item: PickerItem; index: number }) => {
    const isChosen = chosen.includes(item.value);
    const isDisabled = disabledValues.includes(item.value);
    // Shared by both kinds of row. The row takes the focus by itself only without a search box,
    // which claims the focus otherwise.
    const row = {
      ...setTestID(mergeTestIDs({ index, testId: options.pickerItemTestId })),
      role: 'option' as const,
      'aria-selected': isChosen,
      'aria-label': item.title,
      autoFocus: !allowSearch && index === first,
      disabled: isDisabled,
      style: [styles.row, isDisabled && styles.disabled],
      onPress: () => {
        // Brings back all rows, which matters for several choices, where the list stays open.
        setSearch('');
        onChoose(item);
      },
    };
    const titleId = mergeTestIDs({ index, testId: options.pickerItemTitleTestId });
    // The checkbox shows the choice by its own mark, while the plain row below adds a check icon.
    if (isMultiSelect)
      return <Checkbox {...row} value={isChosen} label={item.title} textType="body2" labelId={titleId} />;
    return (
      <Choice {...row}>
        <Text type="body2" numberOfLines={2} {...setTestID(titleId)} style={styles.title}>
          {item.title}
        </Text>
        {isChosen && <Icon name="check" color="main" />}
      </Choice>
    );
  };

  return (
    <View ref={list} style={styles.list}>
      {allowSearch && (
        <Search
          autoFocus
          inputColor="grey100"
          aria-label={t('commons:search')}
          placeholder={placeholder}
          value={search}
          onKeyPress={({ nativeEvent }) => {
            // Leads from the search box into the rows without a pointer.
            if (nativeEvent.key === 'ArrowDown') focusFirstOption(list.current);
          }}
          onChangeText={text => {
            // The rows are filtered here in any case. The caller is told as well, for instance to
            // load other items.
            setSearch(text);
            onSearchValueChanged?.(text);
          }}
        />
      )}
      <List
        {...({ role: 'listbox', 'aria-label': name, 'aria-multiselectable': isMultiSelect } as object)}
        data={found}
        keyExtractor={(_, index) => String(index)}
        getItemLayout={getItemLayout}
        // The list begins one row earlier, since it fades there.
        initialScrollIndex={Math.max(first - 1, 0)}
        renderItem={renderItem}
        ItemSeparatorComponent={Separator}
        keyboardShouldPersistTaps="handled"
      />
      {allowSearch && !found.length && (
        <Text type="body2" color="grey700" align="center" style={styles.nothing}>
          {t('commons:notFound')}
        </Text>
      )}
    </View>
  );
}

export const Separator = () => <View style={styles.separator} />;

const styles = StyleSheet.create({
  list: { flexShrink: 1 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, height: ROW_HEIGHT, paddingHorizontal: 10 },
  disabled: { opacity: 0.3 },
  title: { flex: 1 },
  separator: { height: SEPARATOR_HEIGHT, backgroundColor: theme.colors.grey100 },
  nothing: { padding: 10 },
});
