import { useRef } from 'react';
import { FlatList, View } from 'react-native';
import { Chip } from '../display/Tag';
import { Popover, type PopoverHandle } from '../overlays/Popover';
import { Icon } from '../primitives/Icon';
import { Text } from '../primitives/Text';
import { createStylesheet, hexToRGBA, spacing } from '../theme';
import { BaseInput } from './BaseInput';
import { Choice } from './Choice';
import { withField } from './ControlledField';
import { getRow, getValueLabel, isFocused, type PickerItem, toggle } from './pickerItems';
import { type InputProps, useBaseInput } from './useBaseInput';

interface ListProps {
  data: PickerItem[];
  /** For records that have neither a `label` nor a `value`: the fields to take instead. */
  labelField?: string;
  valueField?: string;
  /** The value is then a list. */
  multiSelect?: boolean;
  /** Closes the list after a choice. */
  autoClose?: boolean;
  /** Stands before the value. */
  prefix?: string;
}

interface Props extends Omit<InputProps<unknown>, 'onChange'>, ListProps {
  onChange?(value: unknown): void;
}

/** A drop-down list for one value or several. */
export const Picker = withField((props: Props) => {
  const { data, labelField, valueField, multiSelect, autoClose, prefix } = props;
  const { base, rest, containerRef, value, onChange } = useBaseInput<unknown, ListProps>(props);
  const popover = useRef<PopoverHandle>(null);
  const values = multiSelect ? [value ?? []].flat() : [value];
  const labels = values.map(entry => getValueLabel(data, entry, labelField, valueField));

  const choose = (chosen: unknown) => {
    onChange?.(multiSelect ? toggle(values, chosen) : chosen);
    if (autoClose) popover.current?.hide();
  };
  const isChosen = (item: PickerItem) =>
    multiSelect
      ? values.includes(getRow(item, labelField, valueField).value)
      : isFocused(item, value, labelField, valueField);
  const first = data.find(isChosen) ?? data[0];

  const renderItem = ({ item }: { item: PickerItem }) => {
    const row = getRow(item, labelField, valueField);
    return (
      <Choice
        role="option"
        aria-selected={isChosen(item)}
        autoFocus={item === first}
        onPress={() => choose(row.value)}
        style={[styles.row, isChosen(item) && !multiSelect && styles.chosen]}
      >
        <Text typography="body2" style={styles.rowText}>
          {row.label}
        </Text>
        {multiSelect && (
          <Icon
            name={isChosen(item) ? 'checkbox-marked' : 'check-box-outline-blank'}
            color="success"
            style={!isChosen(item) && styles.unmarked}
          />
        )}
        {isChosen(item) && !multiSelect && <Icon name="check" color="primary" />}
      </Choice>
    );
  };

  return (
    <Popover ref={popover} onOpen={rest.onFocus} onClose={rest.onBlur}>
      <Popover.Outer>
        {({ ref }) => (
          <BaseInput
            {...base}
            ref={ref}
            showClear={false}
            rightIcon={base.isFocused ? 'arrow-drop-up' : 'arrow-drop-down'}
            baseStyle={styles.frame}
          >
            <View aria-hidden style={styles.value}>
              {!!prefix && (
                <Text typography="body2" style={styles.prefix}>
                  {prefix}
                </Text>
              )}
              {multiSelect ? (
                labels.map(label => <Chip key={label}>{label}</Chip>)
              ) : (
                <Text typography="body2" numberOfLines={1} style={styles.text}>
                  {labels[0]}
                </Text>
              )}
            </View>
            <Choice
              ref={containerRef}
              role="combobox"
              aria-haspopup="listbox"
              aria-expanded={base.isFocused}
              aria-label={[base.label, prefix, labels.join(', ')].filter(Boolean).join(' ')}
              aria-required={base.required}
              aria-invalid={Boolean(base.error)}
              disabled={base.disabled}
              onPress={() => popover.current?.show()}
              style={styles.pressArea}
            />
          </BaseInput>
        )}
      </Popover.Outer>
      <Popover.Inner>
        <FlatList
          {...({ role: 'listbox', 'aria-label': base.label } as object)}
          data={data}
          keyExtractor={(_, index) => String(index)}
          renderItem={renderItem}
        />
      </Popover.Inner>
    </Popover>
  );
});

const styles = createStylesheet(({ colors }) => ({
  frame: { height: 'auto', minHeight: 40, paddingVertical: spacing.s },
  value: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.s },
  prefix: { color: hexToRGBA('black', 54) },
  text: { flexShrink: 1, color: hexToRGBA('black', 87) },
  // Reaches over the frame, for gloved fingers.
  pressArea: { position: 'absolute', top: -5, right: 0, bottom: -5, left: 0 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.m,
    minHeight: 48,
    paddingHorizontal: spacing.m,
  },
  rowText: { flex: 1, color: hexToRGBA('black', 87) },
  chosen: { backgroundColor: colors.green50 },
  unmarked: { color: hexToRGBA('black', 60) },
}));
