import { dateTime } from '~/core/dateTime';
import { groupBy } from '~/core/helpers/lists';
import type { RecordOf } from '~/schema';
import { getMinutes } from './amounts';

type Time = RecordOf<'TimeConfirmation'>;

/** A day with its bookings, in the order in which they began. */
interface DaySection {
  /** The day, as calendars name it: "2026-12-23" */
  key: string;
  /** The day in the user's date format. */
  title: string;
  /** Minutes. Other units don't count. */
  total: number;
  data: Time[];
}

export const toDayKey = (time?: number) => dateTime(time).format('YYYY-MM-DD');

export const sortByStart = (times: Time[]) =>
  times.toSorted((one, other) => (one.StartDate ?? 0) - (other.StartDate ?? 0));

export const sumMinutes = (times: Time[]) =>
  times.reduce((sum, time) => sum + ((time.Unit === 'MIN' && getMinutes(time)) || 0), 0);

/** The days of the bookings, from the first to the last. */
export function toSections(times: Time[]): DaySection[] {
  const days = groupBy(sortByStart(times), ({ StartDate }) => toDayKey(StartDate));
  return Array.from(days, ([key, data]) => ({
    key,
    title: dateTime(data[0]?.StartDate).toDateFormat(),
    total: sumMinutes(data),
    data,
  }));
}

/** Groups the bookings of a day by person, and then by task. */
export const groupForReport = (times: Time[]) =>
  mapGroups(times, 'UserId', own => mapGroups(own, 'TaskId', sortByActivity));

const mapGroups = <Group>(times: Time[], field: 'UserId' | 'TaskId', map: (times: Time[]) => Group) =>
  new Map(
    Array.from(
      groupBy(times, time => time[field] ?? ''),
      ([key, group]) => [key, map(group)],
    ),
  );

/** Sorts by activity. Bookings that were stored together stay together, at the place of the first one. */
function sortByActivity(times: Time[]): Time[] {
  const sorted = times.toSorted((one, other) => rank(one) - rank(other));
  return [...groupBy(sorted, ({ ChangeControl }) => ChangeControl?.TimeStamp).values()].flat();
}

/** Customers' own activities may have no number. They come last. */
const rank = ({ ActivityType }: Time) => Number(ActivityType) || Number.MAX_SAFE_INTEGER;
