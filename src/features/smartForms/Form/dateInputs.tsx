/*
 * Wraps the pickers of the kit for answers that are stored as time stamps in text form. A value is
 * turned into a number on its way to a picker, and a choice back into a text on its way out, where
 * an empty text means that nothing is chosen.
 */
import { StyleSheet, View } from 'react-native';
import { type DateInput, dateTime } from '~/core/dateTime';
import { useTranslation } from '~/i18n';
import { DatePicker, TimePicker } from '~/kit';

interface Props {
  label?: string;
  required?: boolean;
  disabled?: boolean;
  /** A time stamp as a text, or "". */
  value?: string;
  onChange?: (value: string) => void;
}

/**
 * The minutes count from midnight. Without them the stamp is the start of the day, which is what
 * the input for a day alone stores.
 */
const toStamp = (day: DateInput, minutes = 0) => String(dateTime(day).atTime(minutes).valueOf());

export const DayInput = ({ value, onChange, ...input }: Props) => (
  <DatePicker
    {...input}
    value={value ? Number(value) : undefined}
    onChange={day => onChange?.(day ? toStamp(day as DateInput) : '')}
  />
);

/** A day and a time. A time without a day is one of today. */
export function DateTimeInput({ value, onChange, label, ...input }: Props) {
  const { t } = useTranslation('screens');
  const chosen = value ? dateTime(Number(value)) : undefined;
  // Half past two in the afternoon gives 14 * 60 + 30 = 870. Passing this along with a new day
  // keeps the time already chosen; if nothing was chosen it is undefined, and the stamp falls back
  // to minute 0.
  const minutes = chosen && chosen.hour() * 60 + chosen.minute();
  return (
    <View style={styles.row}>
      <DatePicker
        {...input}
        label={label || t('SmartForm.date')}
        value={chosen?.valueOf()}
        onChange={day => onChange?.(day ? toStamp(day as DateInput, minutes) : '')}
        style={styles.day}
      />
      <TimePicker
        {...input}
        label={t('SmartForm.time')}
        value={minutes}
        showClear={false}
        onChange={time => onChange?.(toStamp(chosen ?? Date.now(), Number(time)))}
        style={styles.time}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', gap: 12 },
  day: { flexGrow: 1, flexBasis: 150 },
  time: { width: 130 },
});
