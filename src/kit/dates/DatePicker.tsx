/*
 * Joins a calendar to a form field. The committed value goes into `SheetInput`, which hands back a
 * pending one, and each press on a day makes the next pending value from the day and the one
 * before. The shown month and the marks are worked out from the pending value and so follow each
 * press, while the label in the frame is made from the committed value.
 */
import type { DateInput } from '~/core/dateTime';
import { withField } from '~/headless/forms/ControlledField';
import { useTranslations } from '../config';
import { type InputProps, useBaseInput } from '../inputs/useBaseInput';
import { Icon } from '../primitives/Icon';
import { Calendar } from './Calendar';
import {
  type DateValue,
  getCurrentDay,
  getDatePayload,
  getFormatedLabel,
  getLimitDate,
  getMarkedDates,
} from './period';
import { SheetInput } from './SheetInput';

interface OwnProps {
  /** Chooses a period, `{ start, end }`, in place of a single day. */
  multiselect?: boolean;
  /**
   * Ends up as `minDay` of each `Day`, where the limit itself can still be pressed.
   */
  minDate?: DateInput;
  maxDate?: DateInput;
}

/** Chooses a day or a period on a calendar. The value holds time stamps. */
export const DatePicker = withField((props: InputProps<DateValue | undefined> & OwnProps) => {
  const { multiselect = false, minDate, maxDate } = props;
  const input = useBaseInput<DateValue | undefined, OwnProps>(props);
  const texts = useTranslations().datePicker;
  return (
    <SheetInput
      input={input}
      value={input.value}
      icon="date-range"
      label={getFormatedLabel(input.value)}
      texts={texts}
    >
      {(pending, change) => (
        <Calendar
          day={getCurrentDay(pending)}
          markedDates={getMarkedDates(pending)}
          minDay={getLimitDate(minDate)}
          maxDay={getLimitDate(maxDate)}
          disabled={input.base.disabled}
          onDayPress={day => change(getDatePayload(day, pending, multiselect))}
          renderArrow={direction => (
            <Icon name={direction === 'left' ? 'arrow-back-ios' : 'arrow-forward-ios'} color="grey600" />
          )}
        />
      )}
    </SheetInput>
  );
});
