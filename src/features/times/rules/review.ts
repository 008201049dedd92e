import { groupBy } from '~/core/helpers/lists';
import { isDistance } from '~/core/helpers/times';
import { ActivityTypes, type RecordOf, TimeConfirmationField } from '~/schema';
import { toDayKey } from './days';
import { countMinutes, startOfMinute } from './moments';

type Time = RecordOf<'TimeConfirmation'>;

const { TIME_FIELD_DROPDOWN, TIME_FIELD_NUMBER } = TimeConfirmationField;

/** The ids of the bookings that cover the same minutes as another one of their day. Only measured times can collide. */
export function findOverlaps(times: Time[], canCollide: (time: Time) => boolean): Record<string, true> {
  const spans = times
    .filter(time => time.Unit === 'MIN' && !isDistance(time.ActivityType) && canCollide(time))
    .map(({ TimeConfirmationId: id = '', StartDate = 0, EndDate = 0 }) => ({
      id,
      day: toDayKey(StartDate),
      start: startOfMinute(StartDate),
      end: startOfMinute(EndDate),
    }))
    // A night ends when it starts, or on another day.
    .filter(({ day, start, end }) => start < end && toDayKey(end) === day);
  const days = [...groupBy(spans, ({ day }) => day).values()];
  const overlapping = days.flatMap(spans =>
    spans.filter(one =>
      spans.some(other => other.id !== one.id && one.start < other.end && other.start < one.end),
    ),
  );
  return Object.fromEntries(overlapping.map(({ id }) => [id, true]));
}

/** A booking, with the facts that decide whether a gap after it is shown. */
interface ReviewedTime {
  time: Time;
  /** How its amount is entered. */
  type?: string;
  overlaps: boolean;
}

/** The minutes between a booking and the next one of its day; 0 where no gap is to be shown. */
export function findGap(one: ReviewedTime, next: ReviewedTime | undefined): number {
  const { StartDate: start = 0, EndDate: end } = one.time;
  const nextStart = next?.time.StartDate;
  if (!next || !end || !nextStart || toDayKey(end) !== toDayKey(nextStart)) return 0;
  if ([one, next].some(hasNoTime)) return 0;
  if (one.overlaps && next.overlaps) return 0;
  if ((one.overlaps || next.overlaps) && start < nextStart && nextStart < end) return 0;
  return Math.max(countMinutes({ start: end, end: nextStart }), 0);
}

/** Whether only the day of a booking is known, and no start or end. */
export const hasNoTime = ({ time, type }: ReviewedTime) =>
  time.ActivityType === ActivityTypes.OVER_NIGHT ||
  isDistance(time.ActivityType) ||
  type === TIME_FIELD_DROPDOWN ||
  type === TIME_FIELD_NUMBER;
