/*
 * Shows the chosen label in a dropdown field and opens a tree in an overlay, where a press opens
 * or closes a group or chooses an item without children. The field keeps no choice of its own: it
 * reports an entry to the parent and reads the label back from `value`. The tree keeps the open
 * groups and turns them into one flat list of rows, so that a virtualized list can draw it. A
 * choice runs from the row through `choose` to the callbacks, and then closes the overlay.
 */
import { type Ref, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toggle } from '~/core/helpers/lists';
import { getTranslationByDescription } from '~/core/labels';
import { useInputAria } from '~/headless/inputs/useInputAria';
import { List } from '~/headless/List';
import { i18n, useTranslation } from '~/i18n';
import { Choice } from '~/kit/inputs/Choice';
import { Icon } from '../Icon';
import { CustomPortal, type CustomPortalHandle } from '../overlays/CustomPortal';
import { Text } from '../Text';
import { getBorder, getErrorText, type InputError, InputFrame } from './InputFrame';
import { getItemLayout, ROW_HEIGHT, Separator } from './PickerList';

/** A record with a translated label. It is a group if one of its fields is a list of such records. */
interface TreeItem {
  key?: string;
  Descriptions?: { Language?: string; Text?: string }[];
}

interface Entry {
  /** The label of the chosen item. */
  key: string;
  /** The chosen item, with its group as `parent`. */
  value: TreeItem & { parent?: TreeItem };
}

interface Props {
  /**
   * Of a record only the values are used; its keys are ignored.
   */
  values?: TreeItem[] | Record<string, TreeItem>;
  value?: Record<string, unknown>;
  /** The field of `value` that contains the label. */
  keyId: string;
  onChange?: (value: unknown) => void;
  /** Called after `onChange`. */
  onValueChanged?: (value: unknown) => void;
  /** Turns the chosen entry into the value to store. */
  onMapValue?: (entry: Entry) => unknown;
  placeholder?: string;
  label?: string;
  required?: boolean;
  error?: InputError;
  disabled?: boolean;
  onBlur?: () => void;
  ref?: Ref<View>;
}

/** Some labels are text keys. */
const translated = (label = '') => (i18n.exists(label) ? i18n.t(label) : label);

/** A field that opens a tree of groups, to choose one item from. */
export function GroupPicker({ values = [], value, keyId, placeholder, label, error, ref, ...props }: Props) {
  const { onChange, onValueChanged, onMapValue, onBlur, required, disabled } = props;
  const { t } = useTranslation();
  // Only mirrors the overlay, for the arrow and `aria-expanded`. Opening and closing go through
  // the handle in `portal`.
  const [isOpen, setOpen] = useState(false);
  const portal = useRef<CustomPortalHandle>(null);
  const items = Object.values(values);
  // With nothing to choose from, the field is blocked as if it were disabled.
  const isBlocked = disabled || !items.length;
  const errorText = getErrorText(error);
  const { aria, errorId } = useInputAria({ label, required, error: errorText });
  const chosen = String(value?.[keyId] || '');
  // A stored label is shown even if there are no items, or none that matches. The placeholder and
  // the hint that there is no data only stand in for a missing label.
  const text = chosen ? translated(chosen) : items.length ? placeholder : t('commons:noData');

  // Reports the label in the present language along with the item. For a code inside a group the
  // entry is `{ key: 'Code 2', value: { ...code, parent: group } }`, made as a copy so that the
  // given records stay as they are. If `onMapValue` is missing or returns something falsy, the
  // entry itself is stored.
  const choose = (item: TreeItem, parent?: TreeItem) => {
    const key = getTranslationByDescription(item.Descriptions);
    const entry: Entry = { key, value: parent ? { ...item, parent } : item };
    const result = onMapValue?.(entry) || { ...entry };
    onChange?.(result);
    onValueChanged?.(result);
    portal.current?.hide();
  };
  return (
    <InputFrame
      label={label}
      required={required}
      error={error}
      errorId={errorId}
      disabled={isBlocked}
      component="dropdown"
    >
      <CustomPortal
        ref={portal}
        onOpen={() => setOpen(true)}
        onClose={() => {
          // The field counts as left when the tree closes, not when the focus moves into the tree.
          setOpen(false);
          onBlur?.();
        }}
        renderHeader={anchorRef => (
          <View ref={anchorRef}>
            <Choice
              ref={ref}
              role="combobox"
              aria-haspopup="tree"
              aria-expanded={isOpen}
              {...aria}
              aria-label={[label, text].filter(Boolean).join(' ')}
              disabled={isBlocked}
              onPress={() => portal.current?.show()}
              style={[styles.field, getBorder(Boolean(errorText), isBlocked)]}
            >
              <Text type="caption" color="primary" numberOfLines={2} style={styles.text}>
                {text}
              </Text>
              <Icon
                name="menu-down"
                color={isBlocked ? 'grey100' : 'grey300'}
                style={isOpen && styles.turned}
              />
            </Choice>
          </View>
        )}
      >
        <Tree name={label} items={items} onChoose={choose} />
      </CustomPortal>
    </InputFrame>
  );
}

/**
 * One entry with `Descriptions` is enough. An empty list doesn't make a group, so such an item can
 * be chosen like a code.
 */
const isGroup = (list: unknown): list is TreeItem[] =>
  Array.isArray(list) && list.some(entry => entry?.Descriptions);

/**
 * Finds the children by their shape, whatever the field is called. If several lists qualify, the
 * last one wins. An item's own `Descriptions` don't qualify, as their entries are plain texts.
 */
const getChildren = (item: TreeItem) => Object.values(item).findLast(isGroup);

interface TreeProps {
  /** The name for screen readers. */
  name?: string;
  items: TreeItem[];
  onChoose: (item: TreeItem, parent?: TreeItem) => void;
}

function Tree({ name, items, onChoose }: TreeProps) {
  // Holds the item objects themselves and compares them by identity. If the parent passes newly
  // made items, all groups appear closed.
  const [open, setOpen] = useState<TreeItem[]>([]);

  type Row = { item: TreeItem; children?: TreeItem[]; parent?: TreeItem; aria: object };
  // Puts each open group's children right behind it, to any depth; those of closed groups are left
  // out. With 20 groups and one of them open with 100 codes this gives 120 rows. The position and
  // set size count siblings, not rows, because screen readers can't derive them from a list that
  // is only partly drawn: the first code gets level 2, position 1 of 100.
  const getRows = (siblings: TreeItem[], level = 1, parent?: TreeItem): Row[] =>
    siblings.flatMap((item, index) => {
      const children = getChildren(item);
      const inside = children && open.includes(item) ? getRows(children, level + 1, item) : [];
      const aria = { 'aria-level': level, 'aria-posinset': index + 1, 'aria-setsize': siblings.length };
      return [{ item, children, parent, aria }, ...inside];
    });

  // An item without children gets no `aria-expanded` at all, which tells it apart from a closed
  // group. The first row takes the focus when it appears, so the arrow keys work at once.
  const renderItem = ({ item: row, index }: { item: Row; index: number }) => {
    const { item, children, parent, aria } = row;
    const label = getTranslationByDescription(item.Descriptions) || translated(item.key);
    const isOpen = open.includes(item);
    return (
      <Choice
        role="treeitem"
        {...aria}
        aria-label={label}
        aria-expanded={children && isOpen}
        autoFocus={!index}
        onPress={() => (children ? setOpen(toggle(open, item)) : onChoose(item, parent))}
        style={[styles.row, !children && styles.leaf]}
      >
        <Text type="caption" color={children ? 'grey700' : 'black'} numberOfLines={2} style={styles.text}>
          {label}
        </Text>
        {children && <Icon name="menu-down" color="grey700" style={isOpen && styles.turned} />}
      </Choice>
    );
  };
  const rows = getRows(items);
  // The rows that open groups add. With 100 of them the window is 1 + 2 * 20 = 41 screens: 20
  // above and 20 below, each of at least five rows, so 100 rows either way. With 10 the formula
  // gives 5, and the minimum of 7 applies.
  const openRows = rows.length - items.length;
  return (
    <List
      {...({ role: 'tree', 'aria-label': name } as object)}
      dataSet={{ showsMore: '' }}
      // The left arrow key leads from each code to its group. So as many rows as the open groups have stay drawn above and below the
      // shown ones, of which there are at least five.
      windowSize={Math.max(7, 1 + 2 * Math.ceil(openRows / 5))}
      data={rows}
      keyExtractor={(_, index) => String(index)}
      getItemLayout={getItemLayout}
      renderItem={renderItem}
      ItemSeparatorComponent={Separator}
    />
  );
}

/**
 * The height of a row must agree with `getItemLayout`, from which the list takes positions without
 * measuring. A row that grew with its label would put the scroll position off, so labels are cut
 * after two lines.
 */
const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 48,
    paddingHorizontal: 10,
  },
  text: { flex: 1 },
  turned: { transform: [{ rotate: '180deg' }] },
  row: { flexDirection: 'row', alignItems: 'center', height: ROW_HEIGHT, paddingHorizontal: 10 },
  leaf: { paddingLeft: 24 },
});
