import { numberOf } from '~/core/helpers/numbers';
import { getActivityUnit, isDistance } from '~/core/helpers/times';
import { ActivityTypes, type RecordOf } from '~/schema';

type Time = RecordOf<'TimeConfirmation'>;

const minutesOf: Record<string, number> = { MIN: 1, H: 60 };

/** Whether the unit measures time. Kilometres and nights don't. */
export const isTimeUnit = (unit: string) => unit in minutesOf;

/**
 * Converts an amount between minutes and the unit of an entry. Use this wherever a duration is stored, edited or shown:
 *
 *     convertTime(90, 'MIN', 'H'); // 1.5
 *
 * Whole minutes can be converted back without a loss. Amounts that are no time or no number are not changed.
 */
export function convertTime<Amount>(amount: Amount, from: string, to: string): Amount | number {
  const [given = 0, wanted = 0] = [minutesOf[from], minutesOf[to]];
  const number = numberOf(amount);
  if (!given || !wanted || !Number.isFinite(number)) return amount;
  if (given === wanted) return number;
  const converted = (number * given) / wanted;
  return to === 'MIN' ? Math.round(converted) : Number(converted.toFixed(4));
}

/** Whether a booking was only ticked, as a night is. Such a one ends when it starts. */
const isTicked = ({ ActivityType, IsOverNight = false, StartDate = 0, EndDate = 0 }: Time) =>
  ActivityType === ActivityTypes.OVER_NIGHT || (IsOverNight && EndDate <= StartDate);

/** Whether only a duration was entered for a day. Such a booking ends one millisecond after its start. */
export const isWholeDay = ({ StartDate = 0, EndDate = 0 }: Time) => EndDate === StartDate + 1;

/** Whether a booking has a start and an end to show. */
export const hasStartAndEnd = (time: Time) =>
  !isDistance(time.ActivityType) && !isTicked(time) && !isWholeDay(time);

/**
 * The whole minutes that lists and reports show for an entry. Undefined for kilometres, nights and the hours of a tool:
 * their `Duration` is shown unchanged.
 */
export function getMinutes(time: Time): number | undefined {
  const unit = getActivityUnit(time.ActivityType, time.Unit);
  const isNight = time.ActivityType === ActivityTypes.OVER_NIGHT;
  if (!isTimeUnit(unit) || isNight || (time.ToolId && unit !== 'MIN')) return undefined;
  return Math.round(Number(convertTime(time.Duration, unit, 'MIN')) || 0);
}
