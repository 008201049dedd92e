/*
 * Draws a form field for one or several users and opens a modal list to choose from. It keeps no
 * state: the addresses come in as value, and each choice or removal goes out through onChange as a
 * complete new list. With multiple, a choice is appended, a press on a chip removes it and the
 * arrow opens the list; otherwise a choice replaces the value and the whole field opens the list.
 */
import { StyleSheet } from 'react-native';
import { Icon, Row, Text } from '~/components';
import { type InputError, InputFrame } from '~/components/form';
import { SuggestionModal } from '~/components/form/SuggestionModal';
import { Modal } from '~/components/overlays/Modal';
import { theme } from '~/components/theme';
import { UserRow } from '~/components/UserRow';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { Pressable } from '~/kit/primitives/Pressable';
import { getUserName } from '~/models/people/users';
import type { RecordOf } from '~/schema';

interface Props {
  label: string;
  /** The users that can be chosen. */
  list: RecordOf<'User'>[];
  multiple?: boolean;
  disabled?: boolean;
  required?: boolean;
  /** The e-mail addresses of the chosen ones, given by the form. */
  value?: string[];
  onChange?: (emails: string[]) => void;
  error?: InputError;
}

/** Shows chosen users as chips. A press opens a list to choose from. */
export function UserPickerModal(props: Props) {
  const { label, list, multiple = false, disabled = false, required, value = [], onChange, error } = props;
  const { t } = useTranslation('commons');
  // A chosen address needn't be in the list, for instance when that person is no longer offered.
  // The name is then made from an object that holds nothing but the address.
  const nameOf = (email: string) =>
    getUserName(list.find(({ Email }) => Email === email) ?? { Email: email });

  // The modal gets a finished element, so its list and value are those of the moment of the press.
  // People already chosen are left out, which keeps addresses unique; the chips rely on that, as
  // they use them as keys. With multiple, choosing b while a is chosen passes on ['a', 'b'],
  // otherwise ['b'].
  const open = () =>
    Modal.show({
      title: label,
      showClose: true,
      children: (
        <SuggestionModal
          values={list.filter(({ Email = '' }) => !value.includes(Email))}
          valueKey="Email"
          mappingKey={['FirstName', 'LastName']}
          keyExtractor={({ Email = '' }) => Email}
          renderItem={({ item }) => <UserRow {...item} />}
          onChangeText={email => onChange?.(multiple ? [...value, email] : [email])}
        />
      ),
    });
  // In the single case the visible name is hidden from screen readers, because the combobox speaks
  // it as part of its own label, such as "Assign to Ada". Chips are buttons with labels of their
  // own, so there the combobox speaks only the field's label.
  return (
    <InputFrame
      label={label}
      required={required}
      disabled={disabled}
      error={error}
      style={[styles.field, disabled && styles.disabled]}
    >
      <Row style={styles.chips}>
        {multiple
          ? value.map(email => (
              <Pressable
                key={email}
                aria-label={`${t('remove')} ${nameOf(email)}`}
                disabled={disabled}
                onPress={() => onChange?.(value.filter(other => other !== email))}
                style={styles.chip}
              >
                <TouchTarget />
                <Text type="body2">{nameOf(email)}</Text>
                {!disabled && <Icon name="close-circle" size={18} color="grey700" />}
              </Pressable>
            ))
          : value.map(email => (
              <Text key={email} type="body2" aria-hidden>
                {nameOf(email)}
              </Text>
            ))}
      </Row>
      <Pressable
        role="combobox"
        aria-haspopup="dialog"
        aria-expanded={false}
        aria-required={required}
        aria-invalid={!!error}
        aria-label={[label, ...(multiple ? [] : value.map(nameOf))].join(' ')}
        disabled={disabled}
        onPress={open}
        style={multiple ? styles.arrow : styles.whole}
      >
        <Icon name="menu-down" color="grey700" />
      </Pressable>
    </InputFrame>
  );
}

/**
 * The arrow's 46 and the two borders of 1 add up to the field's minimum height of 48.
 */
const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 48,
    paddingLeft: 12,
    borderWidth: 1,
    borderColor: theme.colors.grey300,
  },
  disabled: { backgroundColor: theme.colors.grey100 },
  chips: { flex: 1, flexWrap: 'wrap', gap: 8, paddingVertical: 8 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingVertical: 6,
    paddingHorizontal: 10,
    borderRadius: 16,
    backgroundColor: theme.colors.grey300,
  },
  arrow: { flexGrow: 0, alignItems: 'center', justifyContent: 'center', minWidth: 48, minHeight: 46 },
  /** Lies over the whole field. */
  whole: {
    position: 'absolute',
    inset: 0,
    alignItems: 'flex-end',
    justifyContent: 'center',
    paddingRight: 12,
  },
});
