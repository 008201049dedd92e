/*
 * Checks how presses on days become a period, and how periods and statuses become marks for the
 * calendar. Time stamps of local midnights go in and marks by day key come out, so the time zone
 * matters; one test sets a zone whose clocks change at midnight.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { dateTime } from '~/core/dateTime';
import type { RecordOf } from '~/schema';
import { type ChosenDays, markPeriod, markStatuses, pressDay } from './chosenDays';

const day = (date: number) => dateTime(`2026-12-${date}`).startOf('day').valueOf();

it.each<[string, ChosenDays, number[], ChosenDays]>([
  ['today at first, then today as a start', { end: day(23) }, [23], { start: day(23) }],
  ['the same day twice', { end: day(23) }, [23, 23], { start: day(23), end: day(23) }],
  ['earlier days', { start: day(10), end: day(12) }, [8, 5], { start: day(5), end: day(12) }],
  [
    'a day within, then a later one',
    { start: day(10), end: day(12) },
    [11, 15],
    { start: day(11), end: day(15) },
  ],
  ['an earlier day after a start', { end: day(23) }, [10, 8], { start: day(8), end: day(10) }],
])('chooses days by presses: %s', (_, first, presses, chosen) => {
  // Each press works on the answer to the one before. From 10 to 12, a press on 11 selects 11
  // alone, and 15 then extends that to 11 to 15.
  expect(presses.map(day).reduce(pressDay, first)).toEqual(chosen);
});

it('marks a period from its first to its last day', () => {
  const look = { color: 'green', frameColor: 'black' };
  const dots = { '2026-12-11': { dots: [{ key: 'CREATED', color: 'grey' }] } };
  expect(markPeriod({ start: day(10), end: day(12) }, dots, look)).toEqual({
    '2026-12-10': { ...look, startingDay: true, endingDay: false },
    '2026-12-11': { ...look, ...dots['2026-12-11'], startingDay: false, endingDay: false },
    '2026-12-12': { ...look, startingDay: false, endingDay: true },
  });
  expect(markPeriod({ end: day(23) }, {}, look)['2026-12-23']).toMatchObject({
    startingDay: true,
    endingDay: true,
  });
  // The last day falls back to the start here, but without a chosen end it must not close the
  // period.
  expect(markPeriod({ start: day(23) }, {}, look)['2026-12-23']).toMatchObject({ endingDay: false });
});

it('marks the last day also after one that begins at 01:00', () => {
  vi.stubEnv('TZ', 'Africa/Cairo');
  onTestFinished(() => void vi.unstubAllEnvs());
  // Midnights depend on the zone, so they are made after it is set.
  const [start, end] = ['2026-04-23', '2026-04-25'].map(day => dateTime(day).valueOf());
  const marks = markPeriod({ start, end }, {}, { color: 'green', frameColor: 'black' });
  // The 24th begins at 01:00. A day later it is 01:00 on the 25th, already past the last midnight,
  // so the loop would stop too early if it didn't return to the start of the day.
  expect(marks['2026-04-25']?.endingDay).toBe(true);
});

it('shows the statuses of a day, and a check mark where all is approved', () => {
  const time = (date: number, Status: string): RecordOf<'TimeConfirmation'> => ({
    StartDate: day(date) + 3_600_000,
    ChangeControl: { Status },
  });
  const times = [
    time(1, 'APPROVED'),
    time(1, 'APPROVED'),
    time(2, 'CREATED'),
    time(2, 'REJECTED'),
    time(2, '?'),
  ];
  const colors = { APPROVED: 'green', CREATED: 'grey', REJECTED: 'red' };
  const shown = (needsApproval: boolean) =>
    Object.values(markStatuses(times, needsApproval, colors)).map(({ dots }) =>
      dots.map(({ color, icon }) => [color, icon].join(' ').trim()),
    );
  // Equal statuses share one dot, and a status without a color gets none.
  expect(shown(true)).toEqual([['green check'], ['grey', 'red']]);
  expect(shown(false)).toEqual([['grey check'], ['grey check']]);
});
