/*
 * Shows one register with its facts, the input for the new reading and, when needed, a checkbox to
 * confirm a value outside the limits. It keeps no state: the parent passes the value, the
 * confirmed value and the error, and gets changes back through the two callbacks.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '~/components';
import { FormInputs } from '~/components/form';
import { dateTime } from '~/core/dateTime';
import { generateMask } from '~/core/helpers/numbers';
import { useTranslation, writeNumber } from '~/i18n';
import { TextInput } from '~/kit';
import type { DeviceErrors, Register } from '../rules/deviceForm';
import { type Fact, Facts } from './Facts';

const { Checkbox } = FormInputs;

interface RegisterFieldProps {
  register: Register;
  value: string;
  /** The value outside the limits that the user has confirmed. */
  confirmed: string;
  error?: DeviceErrors['readings'][number];
  disabled: boolean;
  onChange: (value: string) => void;
  /**
   * Gets the current value when the box is ticked, and an empty string when it is unticked.
   */
  onConfirm: (confirmed: string) => void;
}

/** A register of a meter with its last reading, and the field for the new one. */
export function RegisterField({ register, value, confirmed, error, disabled, ...on }: RegisterFieldProps) {
  const { t } = useTranslation();
  const { RegisterNumber = '', PlannedReadingDate, LastReadingDate, RegisterType, UOM = '' } = register;
  // A time of 0 counts as missing, like undefined, and gives no date.
  const toDay = (time?: number) => (time ? dateTime(time).toDateFormat() : '');
  // The confirmation is the value itself and not a flag, so it lapses with the next edit: once 950
  // is confirmed, typing 951 unticks the box. Two empty strings are equal too, hence the first
  // check.
  const isConfirmed = value !== '' && value === confirmed;
  const facts: Fact[] = [
    [t('screens:MeterReadingProcess.register.key'), register.Code],
    [
      t('screens:MeterReadingProcess.register.lastReading', { value: register.LastReadingUOM ?? '' }),
      writeNumber(register.LastReadingResult),
    ],
    [
      `${t('commons:date')} (${t('commons:type')})`,
      `${toDay(LastReadingDate)}${RegisterType ? ` (${RegisterType})` : ''}`,
    ],
  ];
  // The checkbox appears with a limit error, and stays while the value is confirmed so that the
  // user can still untick it.
  return (
    <View style={styles.register}>
      <Text role="heading" type="body1">
        {`${RegisterNumber} ${toDay(PlannedReadingDate)}`.trim()}
      </Text>
      <Facts facts={facts} />
      <TextInput
        type="number"
        label={[RegisterNumber, UOM && `(${UOM})`].filter(Boolean).join(' ')}
        placeholder={generateMask(register.PreDecimal ?? 0, register.PostDecimal ?? 0)}
        value={value}
        onChange={on.onChange}
        error={error?.text}
        disabled={disabled}
      />
      {(error?.isLimit || isConfirmed) && (
        <Checkbox
          label={t('screens:MeterReadingProcess.confirmReading')}
          value={isConfirmed}
          onChange={isTicked => on.onConfirm(isTicked ? value : '')}
          disabled={disabled}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ register: { gap: 8 } });
