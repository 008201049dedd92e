import { dateTime } from '~/core/dateTime';
import { getActivityUnit, KM, LONGEST_TIME, splitTimeConfirmationRanges } from '~/core/helpers/times';
import { type RecordOf, TimeConfirmationField } from '~/schema';
import { convertTime, isTimeUnit, isWholeDay } from './amounts';
import { atTimeOf, countMinutes, toMoment } from './moments';

/** The values that the form for times passes on. */
export interface TimeEntry {
  /** The id of the booking to change. Without it new bookings are created. */
  TimeConfirmationId?: string;
  ActivityType: string;
  /** How the amount is entered, as `selectActivityType` says. */
  Type: string;
  /** The day; for a capture the moment at which the timer began. */
  Date: number;
  /** For a capture of the running timer: the moment up to which it books, at which its form was opened. */
  capturedUntil?: number;
  /** Times of day: a time stamp, or minutes since midnight. Only in a capture do time stamps also name their days. */
  StartDate?: number | null;
  EndDate?: number | null;
  /** Minutes if the user has picked hours and minutes; otherwise the number as it was entered. */
  Duration?: number | string | null;
  IsOverNight?: boolean;
  TaskId?: string;
  Text?: string;
  /** The values of the customer's own fields, by name. Other fields are not changed. */
  extensions?: Record<string, unknown>;
}

type Time = RecordOf<'TimeConfirmation'>;
type Piece = Required<Pick<Time, 'StartDate' | 'EndDate' | 'Duration'>>;

const { TIME_FIELD_CHECKBOX, TIME_FIELD_DROPDOWN, TIME_FIELD_NUMBER, TIME_FIELD_RANGE } =
  TimeConfirmationField;

/** How the amount of a booking was entered, as its values tell. Where they don't, its activity does. */
export function findKind(time: Time, ofActivity: string): string {
  const { StartDate = 0, EndDate = 0, IsOverNight = false } = time;
  const unit = getActivityUnit(time.ActivityType, time.Unit);
  const isTime = isTimeUnit(unit);
  // The office can also give an end to a distance.
  if (EndDate > StartDate && !isWholeDay(time)) return unit === KM ? TIME_FIELD_NUMBER : TIME_FIELD_RANGE;
  if (ofActivity in TimeConfirmationField) return ofActivity;
  if (IsOverNight) return TIME_FIELD_CHECKBOX;
  if (isWholeDay(time)) return isTime ? TIME_FIELD_DROPDOWN : TIME_FIELD_NUMBER;
  return isTime ? TIME_FIELD_RANGE : ofActivity;
}

/** Numbers are entered in the unit of their activity type; what is picked or measured comes in minutes. */
const unitOfInput = (type: string, unit: string) => (type === TIME_FIELD_NUMBER ? unit : 'MIN');

/** Whether the amount is typed in a unit that measures no time, such as kilometres. No timer can tell it. */
export const isCounted = ({ Type, Unit }: { Type: string; Unit: string }) =>
  Type === TIME_FIELD_NUMBER && !isTimeUnit(Unit);

/** What the form shows as the duration of a booking, or of the minutes that the timer has measured. */
export function fillDuration(
  { Duration = '', Unit }: Pick<Time, 'Duration' | 'Unit'>,
  activityType: { Type: string; Unit: string },
): number | string {
  const amount = convertTime(Duration, Unit || 'MIN', unitOfInput(activityType.Type, activityType.Unit));
  // Only whole minutes can be picked.
  const isPicked = activityType.Type === TIME_FIELD_DROPDOWN && typeof amount === 'number';
  return isPicked ? Math.round(amount) : amount;
}

/** Whether the user enters an amount for the day, and no start and end. */
const isTyped = ({ Type }: TimeEntry) => Type === TIME_FIELD_DROPDOWN || Type === TIME_FIELD_NUMBER;

/** Divides an entry into one piece for each day. Only the time of the running timer can cover several days. */
export function toPieces(entry: TimeEntry, unit: string): Piece[] {
  const { Type, Date: date, capturedUntil = date } = entry;
  if (isTyped(entry)) return toDays(entry, unit);
  const isRange = Type === TIME_FIELD_RANGE;
  const isCapture = entry.capturedUntil !== undefined;
  const start = isRange ? toMoment(date, entry.StartDate, isCapture) : date;
  const end = isRange ? toMoment(capturedUntil, entry.EndDate, isCapture) : capturedUntil;
  return splitTimeConfirmationRanges(start, end).map(range => ({
    StartDate: range.start,
    EndDate: range.end,
    Duration: isRange || isTimeUnit(unit) ? inUnit(countMinutes(range), unit) : String(entry.Duration ?? ''),
  }));
}

/** Whether the user has left day, start and end of a booking as they were. */
export const hasTimesOf = (
  held: Time,
  entry: Pick<TimeEntry, 'ActivityType' | 'Date' | 'StartDate' | 'EndDate'>,
) =>
  held.ActivityType === entry.ActivityType &&
  held.StartDate === entry.Date &&
  held.StartDate === entry.StartDate &&
  held.EndDate === entry.EndDate;

/**
 * The same for an existing booking. If its activity has no input for the time, the measured time is kept, on the day of the
 * entry.
 */
export function changePiece(entry: TimeEntry, unit: string, held: Time): Piece | undefined {
  const { StartDate = 0, EndDate = 0 } = held;
  // The office may have given the activity another unit since.
  const Duration = String(convertTime(held.Duration ?? '', held.Unit || 'MIN', unit));
  const [piece] = toPieces(entry, unit);
  if (!piece || held.ActivityType !== entry.ActivityType) return piece;
  // In another time zone these moments can be on another day, so they must not be made again from day and time.
  if (hasTimesOf(held, entry))
    return { StartDate, EndDate, Duration: isTyped(entry) ? piece.Duration : Duration };
  if (isTyped(entry) || entry.Type === TIME_FIELD_RANGE) return piece;
  return { StartDate: atTimeOf(entry.Date, StartDate), EndDate: atTimeOf(entry.Date, EndDate), Duration };
}

/** For activities that have a day but no start and end. Each day gets its own minutes of the running timer. */
function toDays({ Type, Date: date, capturedUntil, Duration }: TimeEntry, unit: string): Piece[] {
  const entered = unitOfInput(Type, unit);
  if (!capturedUntil || !isTimeUnit(unit))
    return [toDay(date, String(convertTime(Duration ?? '', entered, unit)))];

  const ranges = splitTimeConfirmationRanges(date, capturedUntil);
  let left = Math.min(Number(convertTime(Duration ?? '', entered, 'MIN')) || 1, LONGEST_TIME);
  return ranges.flatMap(({ start, end }, index) => {
    const passed = index === ranges.length - 1 ? left : Math.round((end - start) / 60_000);
    const minutes = Math.min(passed, left);
    left -= minutes;
    return minutes ? toDay(start, inUnit(minutes, unit)) : [];
  });
}

function toDay(time: number, Duration: string): Piece {
  const StartDate = dateTime(time).startOf('day').valueOf();
  return { StartDate, EndDate: StartDate + 1, Duration };
}

/** Each booking lasts at least one minute. */
const inUnit = (minutes: number, unit: string) => String(convertTime(Math.max(minutes, 1), 'MIN', unit));
