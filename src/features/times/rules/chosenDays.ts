import { dateTime } from '~/core/dateTime';
import { groupBy } from '~/core/helpers/lists';
import type { Dot, MarkedDates } from '~/kit/dates/look';
import { type RecordOf, TimeConfirmationStatus } from '~/schema';
import { toDayKey } from './days';

type Time = RecordOf<'TimeConfirmation'>;

/**
 * The days chosen on the calendar, as time stamps of midnight. At first only `end` is set, to today. While the user is
 * choosing a period, only `start` is set.
 */
export interface ChosenDays {
  start?: number;
  end?: number;
}

/** Answers the chosen days after a press on a day. It begins a period, extends it, or selects one of its days. */
export function pressDay({ start, end }: ChosenDays, day: number): ChosenDays {
  if (start === undefined) return { start: day };
  const last = end ?? start;
  if (day < start) return { start: day, end: last };
  return day > last ? { start, end: day } : { start: day, end: day };
}

/** The first and the last of the chosen days, also while there is only one. */
const limitsOf = ({ start, end }: ChosenDays) => [start ?? end, end ?? start] as const;

/** Marks the chosen days as one period. Each day keeps its dots. */
export function markPeriod(days: ChosenDays, dots: MarkedDates, look: { color: string; frameColor: string }) {
  const marks: MarkedDates = { ...dots };
  const [first, last] = limitsOf(days);
  for (
    let day = dateTime(first);
    last !== undefined && day.valueOf() <= last;
    // Where clocks go forward at midnight, a day begins at 01:00. The next one doesn't.
    day = day.add(1, 'day').startOf('day')
  ) {
    const key = toDayKey(day.valueOf());
    const startingDay = day.valueOf() === first;
    // While the user has only chosen a start, the period has no end.
    const endingDay = day.valueOf() === last && days.end !== undefined;
    marks[key] = { ...marks[key], ...look, startingDay, endingDay };
  }
  return marks;
}

/**
 * The dots for the days with times: one for each status of the day. A day has a check mark instead if all its times are
 * approved or need no approval.
 */
export function markStatuses(times: Time[], needsApproval: boolean, colors: { [status: string]: string }) {
  const { APPROVED } = TimeConfirmationStatus;
  const days = groupBy(times, ({ StartDate }) => toDayKey(StartDate));
  return Object.fromEntries(
    Array.from(days, ([day, held]): [string, { dots: Dot[] }] => {
      const statuses = [...new Set(held.map(({ ChangeControl }) => ChangeControl?.Status ?? ''))];
      const isDone = !needsApproval || statuses.every(status => status === APPROVED);
      const toDot = (key: string, color = ''): Dot => ({ key, color, selectedDotColor: color });
      if (!isDone)
        return [day, { dots: statuses.flatMap(key => (colors[key] ? toDot(key, colors[key]) : [])) }];
      const color = colors[needsApproval ? APPROVED : TimeConfirmationStatus.CREATED];
      return [day, { dots: [{ ...toDot(APPROVED, color), icon: 'check' }] }];
    }),
  );
}
