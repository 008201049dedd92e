import { ActivityTypes, UnitsOfWork } from '~/schema';
import { dateTime } from '../dateTime';

/** Whether an activity is a distance, whatever its unit says. */
export const isDistance = (activityType?: string) =>
  activityType === ActivityTypes.DRIVEN_TO || activityType === ActivityTypes.DRIVEN_BACK;

/**
 * Kilometres. The back end has no code for them, so the record of a distance names another unit. Only older records have this
 * one, and activities of some customers.
 */
export const KM = 'KM';

/** The unit in which an activity is counted, whatever unit the record of a distance names. */
export const getActivityUnit = (activityType?: string, unit?: string): string =>
  isDistance(activityType) ? KM : unit || UnitsOfWork.MIN;

/** In minutes. A timer that has measured more was forgotten, and only its first day counts. */
export const LONGEST_TIME = 24 * 60;

/** The end of a time that the timer has measured. Where clocks change, its first day has 23 or 25 hours. */
export const limitToDay = (start: number, end: number) =>
  Math.min(end, dateTime(start).add(1, 'day').valueOf());

/**
 * Splits a time range at every midnight. Only its first day counts. A day ends with its last millisecond, as the back end
 * expects it, and only whole minutes count. So 22:00 to 01:00 is meant to become 119 and 60 minutes.
 */
export function splitTimeConfirmationRanges(start: number, end: number): { start: number; end: number }[] {
  const stop = limitToDay(start, end);
  const ranges = [];
  let from = start;
  do {
    const lastOfDay = dateTime(from).endOf('day').valueOf();
    ranges.push({ start: from, end: Math.min(lastOfDay, stop) });
    from = lastOfDay + 1;
  } while (from < stop);
  return ranges;
}
