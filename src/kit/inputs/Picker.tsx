/*
 * Shows the current choice in a field and opens a list in a popover to change it. `useBaseInput`
 * supplies the value and the state of the field, each record becomes a row with a label and a
 * value, and the list hands a pressed row's value to `choose`, which passes the result on. The
 * popover's opening and closing call the focus and blur handlers, and `base.isFocused` serves as
 * the sign that the list is open.
 */
import { useRef } from 'react';
import { View } from 'react-native';
import { toggle } from '~/core/helpers/lists';
import { withField } from '~/headless/forms/ControlledField';
import { TouchTarget } from '~/headless/TouchTarget';
import { Chip } from '../display/Tag';
import { Popover, type PopoverHandle } from '../overlays/Popover';
import { Text } from '../primitives/Text';
import { createStylesheet, hexToRGBA, spacing } from '../theme';
import { BaseInput } from './BaseInput';
import { Choice } from './Choice';
import { PickerList } from './PickerList';
import { getRow, getValueLabel, isFocused, type PickerItem } from './pickerItems';
import { type InputProps, useBaseInput } from './useBaseInput';

interface ListProps {
  data: PickerItem[];
  /** The fields to use of records that have neither a `label` nor a `value`. */
  labelField?: string;
  valueField?: string;
  /** Several choices; the value is a list. */
  multiSelect?: boolean;
  /** Closes the list after a choice. */
  autoClose?: boolean;
  /** A text before the value. */
  prefix?: string;
  /** The name for screen readers, if there is no label. */
  'aria-label'?: string;
}

/**
 * `onChange` gets what `toggle` makes of the list with `multiSelect`, otherwise the value of the
 * pressed row.
 */
interface Props extends Omit<InputProps<unknown>, 'onChange'>, ListProps {
  onChange?(value: unknown): void;
}

/** A drop-down list for one value or several. */
export const Picker = withField((props: Props) => {
  const { data, labelField, valueField, multiSelect, autoClose, prefix } = props;
  const name = props.label ?? props['aria-label'];
  const { base, rest, aria, containerRef, value, onChange } = useBaseInput<unknown, ListProps>(props);
  const popover = useRef<PopoverHandle>(null);
  // With `multiSelect`, undefined gives an empty list and 'a' gives ['a']. Without it the list has
  // exactly one entry, even if that is undefined, so `labels[0]` is the label to show.
  const values = multiSelect ? [value || []].flat() : [value];
  const labels = values.map(entry => getValueLabel(data, entry, labelField, valueField));

  // The change goes out before the popover is told to hide, so `onChange` runs ahead of the blur
  // that closing brings. Without `autoClose` the list stays open, even after a single choice.
  const choose = (chosen: unknown) => {
    onChange?.(multiSelect ? toggle(values, chosen) : chosen);
    if (autoClose) popover.current?.hide();
  };
  const rows = data.map(item => {
    const row = getRow(item, labelField, valueField);
    // `includes` compares objects by identity, so an equal copy of a chosen object doesn't count
    // as chosen. For a single value `isFocused` decides, with the item as it came and the names of
    // its fields.
    const isChosen = multiSelect
      ? values.includes(row.value)
      : isFocused(item, value, labelField, valueField);
    return { ...row, isChosen };
  });

  // The popover's `ref` goes to the frame, while `containerRef` goes to the element that is
  // pressed. That element comes last, so that it lies over the value and takes the presses. The
  // value beneath is hidden from screen readers because the combobox says it in its name: 'List',
  // 'Sort by:' and 'Date' give 'List Sort by: Date', and empty parts are dropped.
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
                labels.map((label, place) => <Chip key={place.toString()}>{label}</Chip>)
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
              {...aria}
              aria-label={[name, prefix, labels.join(', ')].filter(Boolean).join(' ')}
              disabled={base.disabled}
              onPress={() => popover.current?.show()}
              style={styles.pressArea}
            >
              <TouchTarget />
            </Choice>
          </BaseInput>
        )}
      </Popover.Outer>
      <Popover.Inner>
        <PickerList label={name} rows={rows} multiSelect={multiSelect} onChoose={choose} />
      </Popover.Inner>
    </Popover>
  );
});

/**
 * The automatic height lets the frame grow when chips wrap onto a second line. The press area is
 * tied to all four sides and grows with it.
 */
const styles = createStylesheet(() => ({
  frame: { height: 'auto', minHeight: 40, paddingVertical: spacing.s },
  value: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.s },
  prefix: { color: hexToRGBA('black', 54) },
  text: { flexShrink: 1, color: hexToRGBA('black', 87) },
  pressArea: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, borderRadius: 4 },
}));
