/*
 * Shows the pickers for the start and the end side by side, both bound to the form's control.
 * After a change, `form.placeTimes` gets the name of the changed field, so it knows which of the
 * two times the user has set.
 */
import { StyleSheet } from 'react-native';
import { Row } from '~/components';
import { FormInputs } from '~/components/form';
import { dateTime } from '~/core/dateTime';
import { useTranslation } from '~/i18n';
import type { TimeFormState } from './useTimeForm';

const { Form, TimePicker } = FormInputs;

interface TimeRangeProps {
  form: TimeFormState;
  disabled: boolean;
}

/** "From" and "Till", which can be on the day after. */
export function TimeRange({ form, disabled }: TimeRangeProps) {
  const { t } = useTranslation('screens:TimeCapture');
  // The date is there just when the end lies on another day. It then follows the label, as in
  // "Till 05/03/2026"; otherwise `filter(Boolean)` drops it and "Till" remains.
  const day = form.endOnOtherDay && dateTime(form.endOnOtherDay).toDateFormat();
  const fields = [
    { name: 'StartDate', label: t('startDate') },
    { name: 'EndDate', label: [t('endDate'), day].filter(Boolean).join(' ') },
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
