import { groupBy } from '~/core/helpers/lists';
import type { RecordOf } from '~/schema';
import { getMinutes } from '../../times/rules/amounts';

type Time = RecordOf<'TimeConfirmation'>;

interface TimeLine {
  userId: string;
  minutes: number;
  hasText: boolean;
}

/**
 * The times of an order by the day on which they were entered. What somebody has entered for a task at once is one line;
 * kilometres and nights add nothing to it.
 */
export function groupTimes(times: Time[], toDay: (stamp: number) => string): [day: string, TimeLine[]][] {
  const stampOf = ({ ChangeControl }: Time) => Number(ChangeControl?.TimeStamp ?? 0);
  const split = (groups: Time[][], read: (time: Time) => unknown) =>
    groups.flatMap(group => [...groupBy(group, read).values()]);
  return Array.from(
    groupBy(times, time => toDay(stampOf(time))),
    ([day, entered]) => {
      const readers = [(time: Time) => time.TaskId, (time: Time) => time.UserId, stampOf];
      const lines = readers.reduce(split, [entered]).map(line => ({
        userId: line[0]?.UserId ?? '',
        minutes: line.reduce((sum, time) => sum + (getMinutes(time) ?? 0), 0),
        hasText: line.some(({ Text }) => Text),
      }));
      return [day, lines];
    },
  );
}
