import { CALENDAR_FORMAT, type DateInput, dateTime } from '~/core/dateTime';
import { config } from '../config';
import { colors } from '../theme';
import type { MarkedDates } from './look';

export interface Period {
  start?: DateInput;
  end?: DateInput;
}

/** A day, a period of days, or nothing yet. */
export type DateValue = DateInput | Period | null;

export const isPeriodValue = (value?: DateValue): value is Period =>
  value !== null && typeof value === 'object' && ('start' in value || 'end' in value);

const isDay = (value?: DateValue): value is DateInput =>
  Boolean(value) && !isPeriodValue(value) && dateTime(value as DateInput).isValid();

const keyOf = (date?: DateInput) => dateTime(date || Date.now()).format(CALENDAR_FORMAT);

/** The first moment that belongs to the day both here and in UTC, in which others may read it. */
const stampOf = (day: string) => Math.max(dateTime(day).valueOf(), Date.parse(day));

/** The value after a press on a day. A missing start or end of a period counts as now. */
export function getDatePayload(day: string, value: DateValue | undefined, isPeriod: boolean) {
  const pressed = stampOf(day);
  if (!isPeriod) return pressed;
  const { start = Date.now(), end = Date.now() } = isPeriodValue(value) ? value : {};
  if (day === keyOf(end) || day === keyOf(start)) return { start: pressed, end: pressed };
  return day < keyOf(start) ? { start: pressed, end } : { start, end: pressed };
}

/** The day at which the calendar opens. */
export const getCurrentDay = (value?: DateValue) =>
  keyOf(isPeriodValue(value) ? value.start : isDay(value) ? value : undefined);

export const getLimitDate = (limit?: DateInput) => (limit ? keyOf(limit) : undefined);

export function getMarkedDates(value?: DateValue): MarkedDates {
  if (isDay(value))
    return {
      [keyOf(value)]: {
        selected: true,
        selectedColor: colors.primary,
        selectedTextColor: colors.white,
        disableTouchEvent: true,
      },
    };
  if (!isPeriodValue(value)) return {};
  const [first = '', last = ''] = [keyOf(value.start), keyOf(value.end)].sort();
  const marks: MarkedDates = {};
  for (let day = first; day <= last; day = keyOf(dateTime(day).add(1, 'day'))) {
    const [startingDay, endingDay] = [day === first, day === last];
    const isEnd = startingDay || endingDay;
    marks[day] = {
      startingDay,
      endingDay,
      color: isEnd ? colors.primary : colors.grey300,
      textColor: isEnd ? colors.white : colors.black,
    };
  }
  return marks;
}

/** The date library writes days and years in capital letters. */
const format = (date?: DateInput) =>
  dateTime(date || Date.now()).format(
    config.getDateFormat().replace(/[dy]/g, letter => letter.toUpperCase()),
  );

export function getFormatedLabel(value?: DateValue): string {
  if (isDay(value)) return format(value);
  if (!isPeriodValue(value)) return '';
  const { start, end } = value;
  return keyOf(start) === keyOf(end) ? format(start) : `${format(start)} - ${format(end)}`;
}
