import { dateTime } from '~/core/dateTime';
import { splitTimeConfirmationRanges } from '~/core/helpers/times';
import { type RecordOf, TimeConfirmationField } from '~/schema';
import { convertTime, isTimeUnit } from './amounts';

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
  /** Times of day: a time stamp, or minutes since midnight. */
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
  const { StartDate = 0, EndDate = 0, Unit = 'MIN', IsOverNight = false } = time;
  const isWholeDay = EndDate === StartDate + 1;
  if (EndDate > StartDate && !isWholeDay) return TIME_FIELD_RANGE;
  if (ofActivity in TimeConfirmationField) return ofActivity;
  if (IsOverNight) return TIME_FIELD_CHECKBOX;
  if (isWholeDay) return isTimeUnit(Unit) ? TIME_FIELD_DROPDOWN : TIME_FIELD_NUMBER;
  return isTimeUnit(Unit) ? TIME_FIELD_RANGE : ofActivity;
}

/** Numbers are entered in the unit of their activity type; what is picked or measured comes in minutes. */
const unitOfInput = (type: string, unit: string) => (type === TIME_FIELD_NUMBER ? unit : 'MIN');

/** What the form shows as the duration of a booking, or of the minutes that the timer has measured. */
export const fillDuration = (
  { Duration = '', Unit = 'MIN' }: Pick<Time, 'Duration' | 'Unit'>,
  activityType: { Type: string; Unit: string },
) => convertTime(Duration, Unit, unitOfInput(activityType.Type, activityType.Unit));

/** Divides an entry into one piece for each day. Only the time of the running timer can cover several days. */
export function toPieces(entry: TimeEntry, unit: string): Piece[] {
  const { Type, Date: date, capturedUntil = date } = entry;
  if (Type === TIME_FIELD_DROPDOWN || Type === TIME_FIELD_NUMBER) return toDays(entry, unit);
  const isRange = Type === TIME_FIELD_RANGE;
  const start = isRange ? atTimeOf(date, entry.StartDate) : date;
  const end = isRange ? atTimeOf(capturedUntil, entry.EndDate) : capturedUntil;
  return splitTimeConfirmationRanges(start, end).map(range => ({
    StartDate: range.start,
    EndDate: range.end,
    Duration: isRange || isTimeUnit(unit) ? inUnit(countMinutes(range), unit) : String(entry.Duration ?? ''),
  }));
}

/**
 * The same for an existing booking. If its activity has no input for the time, the measured time is kept, on the day of the
 * entry.
 */
export function changePiece(entry: TimeEntry, unit: string, held: Time): Piece | undefined {
  const hasInput = [TIME_FIELD_RANGE, TIME_FIELD_DROPDOWN, TIME_FIELD_NUMBER].some(
    kind => kind === entry.Type,
  );
  if (hasInput || held.ActivityType !== entry.ActivityType) return toPieces(entry, unit)[0];
  return {
    StartDate: atTimeOf(entry.Date, held.StartDate),
    EndDate: atTimeOf(entry.Date, held.EndDate),
    Duration: held.Duration ?? '',
  };
}

/** For activities that have a day but no start and end. Each day gets its own minutes of the running timer. */
function toDays({ Type, Date: date, capturedUntil, Duration }: TimeEntry, unit: string): Piece[] {
  const entered = unitOfInput(Type, unit);
  if (!capturedUntil || !isTimeUnit(unit))
    return [toDay(date, String(convertTime(Duration ?? '', entered, unit)))];

  const ranges = splitTimeConfirmationRanges(date, capturedUntil);
  let left = Math.min(Number(convertTime(Duration ?? '', entered, 'MIN')) || 1, 24 * 60);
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

/** The day at the hour and minute of the other value. */
export function atTimeOf(day: number, time?: number | null) {
  const minutes = dateTime(time ?? 0)
    .getTimeDuration()
    .asMinutes();
  return dateTime(day).startOf('day').minute(minutes).valueOf();
}

/** Whole minutes; seconds don't count. */
export const countMinutes = ({ start, end }: { start?: number; end?: number }) =>
  dateTime(end).startOf('minute').diff(dateTime(start).startOf('minute'), 'minute');
