import { dateTime } from '~/core/dateTime';
import { number, object } from '~/headless/forms/schemaBuilder';
import { getGlobalT } from '~/i18n';
import { TimeConfirmationField } from '~/schema';
import { countMinutes, toMoment } from './moments';

/** An end may be this many seconds in the future. */
export const END_DATE_DELAY_SEC = 15;

interface Kind {
  /** How the amount is entered. */
  Type: string;
  /** The name of the activity. Messages use it for the duration. */
  Description: string;
  IsFutureEnabled?: boolean;
  /** The time comes from the running timer. It may be shorter than a minute, and counts as one minute then. */
  isCapture?: boolean;
  /** The booking starts and ends in the same minute, since it comes from the timer. So this is allowed. */
  isShort?: boolean;
  /** The booking keeps its start and end. In another time zone these can be on two days. */
  isUntouched?: boolean;
}

/** The rules for the values of an activity, which `selectActivityType` answers. */
export function fieldSchema(kind: Kind) {
  switch (kind.Type) {
    case TimeConfirmationField.TIME_FIELD_RANGE:
      return object({ StartDate: getStart(kind), EndDate: getEnd(kind) });
    case TimeConfirmationField.TIME_FIELD_DROPDOWN:
      return object({ Duration: getPicked(kind) });
    case TimeConfirmationField.TIME_FIELD_NUMBER:
      return object({ Duration: getAmount(kind) });
    default:
      return object({});
  }
}

/** A duration in minutes. The picker gives it as a time of day. */
const getPicked = ({ Description, isCapture }: Kind) =>
  number()
    .positiveNumber(Description)
    .transform((picked: number | null) => {
      const minutes = dateTime(picked ?? 0)
        .getTimeDuration()
        .asMinutes();
      return isCapture ? Math.max(minutes, 1) : minutes;
    })
    .required();

const getAmount = ({ Description, isCapture }: Kind) =>
  (isCapture ? number().nullable().min(0).label(Description) : number().decimal(Description)).required();

const time = (label: string) => number().nullable().required().label(label);

const getStart = (kind: Kind) => {
  const t = getGlobalT('screens');
  return time(t('TimeCapture.startDate')).test('max', (start, { parent, createError }) => {
    const isPast = kind.IsFutureEnabled
      ? isInOrder(kind, parent.Date, start, parent.EndDate)
      : toMoment(parent.Date, start, kind.isCapture) < Date.now();
    const end = t('TimeCapture.endDate').toLowerCase();
    return isPast || createError({ message: tooLate('startDate', kind.IsFutureEnabled ? end : undefined) });
  });
};

const getEnd = (kind: Kind) => {
  const t = getGlobalT('screens');
  return time(t('TimeCapture.endDate'))
    .test('max', (end, { parent, createError }) => {
      const latest = Date.now() + END_DATE_DELAY_SEC * 1000;
      const isPast = kind.IsFutureEnabled || toMoment(parent.Date, end, kind.isCapture) <= latest;
      return isPast || createError({ message: tooLate('endDate') });
    })
    .test('moreThan', (end, { parent, createError }) => {
      const path = t('TimeCapture.endDate');
      const more = t('TimeCapture.startDate').toLowerCase();
      const message = t('TimeCapture.validation.MoreThanDate', { path, more });
      return isInOrder(kind, parent.Date, parent.StartDate, end) || createError({ message });
    });
};

function tooLate(field: 'startDate' | 'endDate', max = dateTime().format('HH:mm')) {
  const t = getGlobalT('screens');
  return t('TimeCapture.validation.MaxDate', { path: t(`TimeCapture.${field}`), max });
}

/** Seconds don't count. */
function isInOrder(kind: Kind, day: number, from: unknown, till: unknown) {
  if (kind.isUntouched || typeof from !== 'number' || typeof till !== 'number') return true;
  const [start, end] = [from, till].map(time => toMoment(day, time, kind.isCapture));
  const minutes = countMinutes({ start, end });
  return kind.isCapture || kind.isShort ? minutes >= 0 : minutes > 0;
}
