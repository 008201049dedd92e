/*
 * Checks with a single list how groupTimes splits times by day, task, user and moment, and which
 * of them it adds up.
 */
import { expect, test } from 'vitest';
import type { RecordOf } from '~/schema';
import { groupTimes } from './groupTimes';

const time = (
  TimeStamp: number,
  UserId: string,
  Duration: string,
  more: RecordOf<'TimeConfirmation'> = {},
) => ({ UserId, Duration, TaskId: 'A', Unit: 'MIN', ChangeControl: { TimeStamp }, ...more });

test('times entered at once are one line, below the day on which they were entered', () => {
  const times = [
    time(11, 'ada', '30'),
    time(21, 'bob', '5'),
    time(11, 'ada', '1.5', { Unit: 'H', Text: 'Waited for the key' }),
    time(11, 'ada', '18', { Unit: 'KM' }),
    time(12, 'ada', '10'),
    time(11, 'ada', '20', { TaskId: 'B' }),
  ];
  // The stamps 11 and 12 fall on day 1, and 21 on day 2. For task A at 11, 30 minutes and 1.5
  // hours make 120, and the kilometres add 0. Stamp 12 and task B each get a line of their own.
  expect(groupTimes(times, stamp => `day ${Math.floor(stamp / 10)}`)).toEqual([
    [
      'day 1',
      [
        { userId: 'ada', minutes: 120, hasText: true },
        { userId: 'ada', minutes: 10, hasText: false },
        { userId: 'ada', minutes: 20, hasText: false },
      ],
    ],
    ['day 2', [{ userId: 'bob', minutes: 5, hasText: false }]],
  ]);
});
