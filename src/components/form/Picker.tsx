/*
 * Shows the chosen titles in a pressable field and opens a list beside it, through which one value
 * or several are picked. The current value is turned into a plain array first, and the field's
 * text, the list's marks and the next value reported to the caller are all derived from that
 * array. Picking a row and scanning a code end in the same function, which calls `onChange`. The
 * choice itself isn't kept here: the caller must pass the new `value` back before the field shows
 * it. Only the open state is local, and it follows the events of the portal.
 */
import { type Ref, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toggle } from '~/core/helpers/lists';
import { useInputAria } from '~/headless/inputs/useInputAria';
import { useTranslation } from '~/i18n';
import { Choice } from '~/kit/inputs/Choice';
import { Icon } from '../Icon';
import { CustomPortal, type CustomPortalHandle } from '../overlays/CustomPortal';
import type { CustomPortalPosition } from '../overlays/placePortal';
import { Spinner } from '../Spinner';
import { Text } from '../Text';
import { setTestID } from '../testIds';
import { theme } from '../theme';
import { type FrameProps, getBorder, getErrorText, InputFrame } from './InputFrame';
import { type ListOptions, type PickerItem, PickerList } from './PickerList';
import { ScannerButton } from './ScannerButton';

interface Props extends Omit<FrameProps, 'value' | 'children' | 'component' | 'onPress'>, ListOptions {
  values: PickerItem[];
  /**
   * Null, undefined and an empty string all mean that nothing is chosen.
   */
  value?: string | string[] | null;
  /**
   * Receives the whole new array with `isMultiSelect`, otherwise the single value.
   */
  onChange?(value: string | string[]): void;
  isMultiSelect?: boolean;
  allowScanner?: boolean;
  /** Shows "No data available" if there are no `values`. */
  enableNoValuesLabel?: boolean;
  /**
   * Puts a spinner in place of the text and keeps the list from being opened.
   */
  loading?: boolean;
  /**
   * Keeps the list shut and hides its arrow without greying the field. A scanner button stays
   * usable, so a value can still come from a code.
   */
  disableDropdown?: boolean;
  position?: CustomPortalPosition;
  fullScreen?: boolean;
  onClose?: () => void;
  onBlur?: () => void;
  inputContainerId?: string;
  labelId?: string;
  ref?: Ref<View>;
}

/** A field that opens a list, to choose one value or several. */
export function Picker({ values, value, onChange, onClose, onBlur, ref, style, ...props }: Props) {
  const {
    isMultiSelect = false,
    allowScanner = false,
    disabledValues = [],
    loading = false,
    ...rest
  } = props;
  const { position, fullScreen, inputContainerId, labelId } = rest;
  const { disabled, disableDropdown, placeholder, enableNoValuesLabel, labelStyle, type, error } = rest;
  const errorText = getErrorText(error);
  const { t } = useTranslation();
  const { aria, errorId } = useInputAria({ ...rest, error: errorText });
  const [isOpen, setOpen] = useState(false);
  const portal = useRef<CustomPortalHandle>(null);
  const isBlocked = disabled || loading || disableDropdown;

  // Without `isMultiSelect` at most one entry is left: 'a' gives ['a'], ['a', 'b'] gives ['a'],
  // and null gives [].
  const chosen = [value || []].flat().slice(0, isMultiSelect ? undefined : 1);
  // The titles come in the order of `values`, not in the order of choosing. A chosen value without
  // an item adds no title.
  const titles = values.filter(item => chosen.includes(item.value)).map(item => item.title);
  const isWithoutValues = enableNoValuesLabel && !values.length;
  // A choice goes before the notice about missing values, and that goes before the placeholder.
  const text = chosen.length ? titles.join(', ') : isWithoutValues ? t('commons:noData') : placeholder;

  const choose = (item: PickerItem) => {
    // Several values are worked out from `chosen`, so the caller's last `value` is the basis of
    // the next one. The list stays open for further choices, while a single choice closes it.
    onChange?.(isMultiSelect ? toggle(chosen, item.value) : item.value);
    if (!isMultiSelect) portal.current?.hide();
  };
  // Only the blanks of the key are cut off, so a key 'A1  ' matches the code 'A1'. The first match
  // wins, and an unknown code or a disabled value changes nothing.
  const scan = (code: string) => {
    // Some back ends fill up their keys with blanks, which scanned codes come without.
    const item = values.find(({ key }) => key.trim() === code);
    if (item && !disabledValues.includes(item.value)) choose(item);
  };
  // The portal calls this with the ref by which it finds the field. The caller's own `ref` goes to
  // the pressable part inside instead.
  const field = (anchorRef: Ref<View>) => (
    <View
      ref={anchorRef}
      style={[
        styles.field,
        type === 'contained' ? styles.contained : getBorder(Boolean(errorText), disabled),
        disabled && styles.disabled,
        style,
      ]}
    >
      <Choice
        {...setTestID(inputContainerId)}
        ref={ref}
        role="combobox"
        aria-haspopup="listbox"
        aria-expanded={isOpen}
        aria-busy={loading}
        {...aria}
        aria-label={[aria['aria-label'], text].filter(Boolean).join(' ')}
        disabled={isBlocked}
        onPress={() => portal.current?.show()}
        style={styles.pressArea}
      >
        {loading ? (
          <Spinner />
        ) : (
          <Text
            type="label"
            color={disabled || isWithoutValues ? 'grey500' : 'primary'}
            numberOfLines={2}
            {...setTestID(labelId)}
            style={[styles.text, { marginRight: StyleSheet.flatten(labelStyle)?.marginRight ?? 10 }]}
          >
            {text}
          </Text>
        )}
        {!allowScanner && !disableDropdown && (
          <Icon
            name="menu-down"
            color={disabled || loading ? 'grey200' : 'grey700'}
            style={isOpen && styles.turned}
          />
        )}
      </Choice>
      {allowScanner && <ScannerButton disabled={disabled} onDataReceived={scan} style={styles.scanner} />}
    </View>
  );
  return (
    <InputFrame {...rest} errorId={errorId} component="dropdown">
      <CustomPortal
        ref={portal}
        renderHeader={field}
        position={position}
        fullScreen={fullScreen}
        onOpen={() => setOpen(true)}
        onClose={() => {
          // Closing the list counts as leaving the field, so `onBlur` follows `onClose` each time,
          // whether or not something was chosen.
          setOpen(false);
          onClose?.();
          onBlur?.();
        }}
      >
        <PickerList
          {...rest}
          name={aria['aria-label']}
          items={values}
          chosen={chosen}
          isMultiSelect={isMultiSelect}
          disabledValues={disabledValues}
          onChoose={choose}
        />
      </CustomPortal>
    </InputFrame>
  );
}

const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 48,
    borderRadius: 4,
    backgroundColor: theme.colors.white,
  },
  contained: { minWidth: 120 },
  disabled: { backgroundColor: theme.colors.grey100 },
  pressArea: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    alignSelf: 'stretch',
    // Covers the border, too, so that it can be pressed.
    margin: -1,
    borderRadius: 4,
    paddingHorizontal: 10,
  },
  /** The label on the border must not cover the first of two lines. */
  text: { flexShrink: 1, marginVertical: 8 },
  turned: { transform: [{ rotate: '180deg' }] },
  scanner: { width: 48 },
});
