import type { RecordOf } from '~/schema';

type UserEvent = RecordOf<'UserEvent'>;
type UserShift = RecordOf<'UserShift'>;

/** The fields that events and shifts have in common. */
type Rule = Partial<Omit<UserEvent, 'EventType'> & Omit<UserShift, 'EventType'>> & { EventType?: string };

/** A day in the user's time zone. */
interface Day {
  year: number;
  /** From 0 to 11. */
  month: number;
  /** The first day of a month is 1. Days beyond its end belong to the next month. */
  date: number;
}

export const toDay = (time: number): Day => {
  const local = new Date(time);
  return { year: local.getFullYear(), month: local.getMonth(), date: local.getDate() };
};

/** The number of a day, counted in whole days. So neither a change of the clock nor a time zone matters. */
export const toNumber = ({ year, month, date }: Day) => Date.UTC(year, month, date) / 86_400_000;

const fromNumber = (number: number): Day => {
  const day = new Date(number * 86_400_000);
  return { year: day.getUTCFullYear(), month: day.getUTCMonth(), date: day.getUTCDate() };
};

/** Monday is 0, as in `WorkingDays`. The first counted day was a Thursday. */
const getWeekday = (number: number) => (((number + 3) % 7) + 7) % 7;
const getMonday = (number: number) => number - getWeekday(number);

/**
 * The days from `first` to `last` on which a rule takes place, as numbers of days. The weeks of a rule are counted from
 * the Monday of its first week.
 */
export function getOccurrences(first: number, last: number, rule: Rule): number[] {
  const { StartDate, StartTime, Duration, RepeatEvery = 1, WorkingDays, EventType, ExceptionDates } = rule;
  // The office can have stored 0 for a date that isn't set.
  const end = rule.RecurrenceEndDate || (rule as UserShift).EndDate;
  if (!StartDate || !end || typeof StartTime !== 'number' || !Duration || !RepeatEvery) return [];
  const start = toNumber(toDay(StartDate));
  const exceptions = new Set(
    (Array.isArray(ExceptionDates) ? ExceptionDates : []).map(time => toNumber(toDay(Number(time)))),
  );
  const found: number[] = [];
  const until = Math.min(last, toNumber(toDay(end)));
  for (let day = Math.max(first, start); day <= until; day++) {
    const weeks = (getMonday(day) - getMonday(start)) / 7;
    const isRightWeek = weeks % RepeatEvery === 0;
    const isRightDay = WorkingDays?.length
      ? WorkingDays.includes(getWeekday(day))
      : EventType === 'MultiDayEvent' || getWeekday(day) === getWeekday(start);
    if (isRightWeek && isRightDay && !exceptions.has(day)) found.push(day);
  }
  return found;
}

/** The time at which the clock of that day shows these minutes after midnight. Those beyond 24 hours lead to later days. */
export function toTime(day: number, minutes = 0): number {
  const { year, month, date } = fromNumber(day);
  return new Date(year, month, date, 0, minutes).getTime();
}
