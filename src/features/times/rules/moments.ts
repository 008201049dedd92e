import { dateTime } from '~/core/dateTime';

/** The day at the hour and minute of the other value. */
export const atTimeOf = (day: number, time?: number | null) =>
  dateTime(day)
    .atTime(time ?? 0)
    .valueOf();

/** The moment of a "From" or "Till". Those of a capture name their days, since the timer can have begun days ago. */
export const toMoment = (day: number, time?: number | null, isCapture = false) =>
  isCapture && time && time > 24 * 60 ? startOfMinute(time) : atTimeOf(day, time);

/** Where an hour comes twice, the date library would answer the first one. */
export const startOfMinute = (time: number) => time - (time % 60_000);

/** Whole minutes; seconds don't count. */
export const countMinutes = ({ start = 0, end = 0 }: { start?: number; end?: number }) =>
  (startOfMinute(end) - startOfMinute(start)) / 60_000;

/**
 * Finds the day of a corrected "From" of the running time, which may have begun on an earlier day: it is such a time that is
 * nearest to the start of the timer.
 */
export function correctStart(time: number, since: number): number {
  const days = [0, -1, 1].map(days => atTimeOf(dateTime(since).add(days, 'day').valueOf(), time));
  return days.reduce((one, other) => (Math.abs(other - since) < Math.abs(one - since) ? other : one));
}

/**
 * The same for "Till": it is the first such time after "From", but never on a later day than the end of the timer. Otherwise
 * a time that lies before "From" by mistake would be that of the next day, and nearly a whole day would be booked.
 */
export function correctEnd(time: number, start: number, until: number): number {
  const first = startOfMinute(start);
  const nextDay = dateTime(first).add(1, 'day').valueOf();
  if (first <= time && time < nextDay) return time;
  const sameDay = atTimeOf(first, time);
  return Math.min(first <= sameDay ? sameDay : atTimeOf(nextDay, time), atTimeOf(until, time));
}
