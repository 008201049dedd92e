import { Switch } from '~/components';
import { FormInputs } from '~/components/form';
import { KM } from '~/core/helpers/times';
import { useTranslation } from '~/i18n';
import { TimeConfirmationField } from '~/schema';
import { TimeRange } from './TimeRange';
import type { TimeFormState } from './useTimeForm';

const { Form, NumberInput, TimePicker } = FormInputs;

interface DurationFieldProps {
  form: TimeFormState;
  /** How the amount is entered. */
  Type: string;
  Unit: string;
  /** The name of the activity. */
  label: string;
  disabled: boolean;
}

/** The inputs for the duration, or for start and end. Some kinds of activity have none. */
export function DurationField({ form, Type, Unit, label, disabled }: DurationFieldProps) {
  const { t } = useTranslation();
  const { control } = form;
  switch (Type) {
    case TimeConfirmationField.TIME_FIELD_DROPDOWN:
      return (
        <Form control={control} name="Duration">
          <TimePicker label={label} required disabled={disabled} />
        </Form>
      );
    case TimeConfirmationField.TIME_FIELD_RANGE:
      return <TimeRange form={form} disabled={disabled} />;
    case TimeConfirmationField.TIME_FIELD_NUMBER: {
      // These texts have a place for the amount before the unit, which stays empty here.
      const units: Record<string, string> = {
        MIN: t('commons:min', { min: '' }),
        H: t('commons:h', { h: '' }),
        [KM]: t('commons:km', { km: '' }),
      };
      return (
        <Form control={control} name="Duration">
          <NumberInput label={label} required disabled={disabled} unit={(units[Unit] ?? Unit).trim()} />
        </Form>
      );
    }
    case TimeConfirmationField.TIME_FIELD_CHECKBOX:
      return (
        <Form control={control} name="IsOverNight">
          <Switch label={label} disabled={disabled} onChange={() => undefined} />
        </Form>
      );
    default:
      return null;
  }
}
