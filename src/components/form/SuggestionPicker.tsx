import { useMemo } from 'react';
import { StyleSheet } from 'react-native';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { Pressable } from '~/kit/primitives/Pressable';
import { Icon } from '../Icon';
import { Modal } from '../overlays/Modal';
import { Text } from '../Text';
import { theme } from '../theme';
import { getBorder, getErrorText, type InputError, InputFrame } from './InputFrame';
import { SuggestionModal, type SuggestionModalProps } from './SuggestionModal';
import { type Suggestion, toNames } from './suggestions';

interface Props<Value extends Suggestion> extends SuggestionModalProps<Value> {
  value?: string | null;
  /** "tag" and "combined" show the chosen value, others only the search. */
  type?: string;
  /** Also the title of the modal. */
  label?: string;
  /** A text below the title of the modal. */
  description?: string;
  disabled?: boolean;
  error?: InputError;
  /** The name of a value that isn't among the suggestions. */
  nameOf?: (value: string) => string;
}

/** A field that opens a modal, in which the user searches for a record or types a text. */
export function SuggestionPicker<Value extends Suggestion>(props: Props<Value>) {
  const { value, type = '', label = '', description, disabled = false, error, nameOf, ...modal } = props;
  const { values, valueKey, mappingKey, onChangeText } = modal;
  const { t } = useTranslation('commons');
  // biome-ignore lint/correctness/useExhaustiveDependencies: most callers create the list of keys anew
  const names = useMemo(
    () => toNames(values, { valueKey, mappingKey }),
    [values, valueKey, String(mappingKey)],
  );
  const chosen =
    ['tag', 'combined'].includes(type) && value ? names.get(value) || nameOf?.(value) || value : '';

  const open = () =>
    Modal.show({ title: label, description, showClose: true, children: <SuggestionModal {...modal} /> });
  const isWrong = !!getErrorText(error);
  const iconColor = disabled ? 'grey300' : 'grey500';
  return (
    // Only its colours tell about an error, the form says what is wrong.
    <InputFrame
      label={label}
      labelStyle={isWrong && styles.wrong}
      disabled={disabled}
      style={[styles.field, getBorder(isWrong, disabled), disabled && styles.disabled]}
    >
      <Icon name="magnify" color={iconColor} />
      <Pressable
        aria-haspopup="dialog"
        aria-label={[label, chosen || t('search')].join(' ')}
        disabled={disabled}
        onPress={open}
        style={chosen ? styles.chip : styles.search}
      >
        <TouchTarget />
        <Text type="label" color="grey700" numberOfLines={1}>
          {chosen || t('search')}
        </Text>
      </Pressable>
      {!!chosen && (
        <Pressable
          aria-label={`${t('remove')} ${chosen}`}
          disabled={disabled}
          onPress={() => onChangeText('')}
        >
          <TouchTarget />
          <Icon name="close-circle" color={iconColor} />
        </Pressable>
      )}
    </InputFrame>
  );
}

const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 48,
    paddingHorizontal: 10,
    backgroundColor: theme.colors.white,
  },
  wrong: { color: theme.colors.red500 },
  disabled: { backgroundColor: theme.colors.grey100 },
  search: { flex: 1 },
  chip: { flexShrink: 1, padding: 6, borderRadius: 3, backgroundColor: theme.colors.grey300 },
});
