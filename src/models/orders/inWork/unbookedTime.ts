import { Api } from '~/core/api';
import { dateTime } from '~/core/dateTime';
import { numberOf } from '~/core/helpers/numbers';
import { store } from '~/core/store';
import { type RecordOf, UnitsOfWork } from '~/schema';
import type { Timer } from './time';

interface Span {
  start: number;
  end: number;
}

const MINUTE = 60_000;

/**
 * Finds the first part of an ended timer's time that the user hasn't booked yet, here or on another device. Undefined if
 * less than a minute is left. `endStamp` is the end by the clock of the device on which the order has ended.
 *
 * If the clock was set back, the timer can seem to begin after its end. Nobody knows how long it was then, so the part is empty,
 * and the user enters the time.
 */
export async function findUnbooked(
  timer: Timer,
  endedAt: number,
  endStamp: number,
): Promise<Span | undefined> {
  const { timestamp } = timer;
  if (endedAt < timestamp) return { start: endedAt, end: endedAt };
  const found = await Api.getOrThrow('TimeConfirmation', {
    selection: "StartDate >= ? AND StartDate < ? AND UserId = ? AND (ToolId = '' OR ToolId IS NULL)",
    selectionArgs: [
      dateTime(timestamp).startOf('day').valueOf(),
      endedAt,
      store.getState().app.user.Email ?? '',
    ],
  });
  const booked = Array.from(found.values(), time => toSpan(time, timer, endStamp));
  booked.sort((one, other) => one.start - other.start);
  let start = timestamp;
  for (const next of [...booked, { start: endedAt, end: endedAt }]) {
    const end = Math.min(next.start, endedAt);
    // Only whole minutes are booked, so the one before may have lasted up to a minute longer.
    const least = start === timestamp ? MINUTE : 2 * MINUTE;
    if (end - start >= least) return { start, end };
    start = Math.max(start, next.end);
  }
  return undefined;
}

/**
 * The time that a booking covers. Some only have a day and an amount. If such a one was made for the timer's work while the
 * timer ran, its amount reaches up to that moment.
 */
function toSpan(time: RecordOf<'TimeConfirmation'>, timer: Timer, endStamp: number): Span {
  const { StartDate = 0, EndDate = 0, Duration, Unit, ChangeControl } = time;
  // A time up to midnight ends a millisecond before it.
  if (EndDate > StartDate + 1) return { start: StartDate, end: Math.ceil(EndDate / 1000) * 1000 };
  const end = ChangeControl?.TimeStamp ?? 0;
  const isOfTimer =
    time.WorkOrderSchedulingAssignmentId === timer.wosaId && time.ActivityType === timer.activityType;
  const minutes = (numberOf(Duration) || 0) * (Unit === UnitsOfWork.H ? 60 : 1);
  return isOfTimer && end <= endStamp ? { start: end - minutes * MINUTE, end } : { start: 0, end: 0 };
}
