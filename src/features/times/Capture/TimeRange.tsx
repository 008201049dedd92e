import { StyleSheet } from 'react-native';
import { Row } from '~/components';
import { FormInputs } from '~/components/form';
import { dateTime } from '~/core/dateTime';
import { useTranslation } from '~/i18n';
import { toDayKey } from '../rules/days';
import type { TimeFormState } from './useTimeForm';

const { Form, TimePicker } = FormInputs;

interface TimeRangeProps {
  form: TimeFormState;
  /** The running time is booked. It may end on another day than it began. */
  isCapture: boolean;
  disabled: boolean;
}

/** "From" and "Till". */
export function TimeRange({ form, isCapture, disabled }: TimeRangeProps) {
  const { t } = useTranslation('screens:TimeCapture');
  const { Date: day, EndDate } = form.values;
  const isOtherDay = isCapture && EndDate && toDayKey(EndDate) !== toDayKey(day);
  const fields = [
    { name: 'StartDate', label: t('startDate') },
    { name: 'EndDate', label: t('endDate') + (isOtherDay ? ` ${dateTime(EndDate).toDateFormat()}` : '') },
  ] as const;
  return (
    <Row align="flex-start" style={styles.range}>
      {fields.map(({ name, label }) => (
        <Form
          key={name}
          control={form.control}
          name={name}
          rules={{ onChange: () => form.placeTimes(name) }}
          style={styles.time}
        >
          <TimePicker label={label} required useLocalFormat disabled={disabled} />
        </Form>
      ))}
    </Row>
  );
}

const styles = StyleSheet.create({ range: { gap: 10 }, time: { flex: 1 } });
