/*
 * Checks the date and wheel helpers without drawing anything. A fixed clock makes "now" 10 March
 * 2026, which the helpers use for a missing start or end of a period.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { dateTime } from '~/core/dateTime';
import { getDatePayload, getFormatedLabel, getMarkedDates, type Period } from './period';
import { getDuration, getInitialScrollIndex, getJump, getOptions, ITEM_HEIGHT } from './wheel';

// Months count from 0, so 2 is March. Only Date is faked; timers run as usual.
beforeAll(() => void vi.useFakeTimers({ now: new Date(2026, 2, 10, 14), toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

const march = (day: number) => new Date(2026, 2, day, 9).getTime();
const dayOf = (date: Period['start']) => dateTime(date).date();

// Columns: name, old value, pressed day, expected first and last day. With 5 to 15 March, 2 lies
// before the start and moves it, 8 moves the end, and 15 is an end itself, so the period shrinks
// to that day.
test.each([
  ['nothing', undefined, 15, 10, 15],
  ['nothing', undefined, 5, 5, 10],
  ['nothing', undefined, 10, 10, 10],
  ['5 to 15 March', { start: march(5), end: march(15) }, 2, 2, 15],
  ['5 to 15 March', { start: march(5), end: march(15) }, 8, 5, 8],
  ['5 to 15 March', { start: march(5), end: march(15) }, 20, 5, 20],
  ['5 to 15 March', { start: march(5), end: march(15) }, 15, 15, 15],
])('from %s a press changes the period', (_, value, pressed, first, last) => {
  // Padded because the day is compared as text with formatted dates.
  const day = `2026-03-${String(pressed).padStart(2, '0')}`;
  const period = getDatePayload(day, value, true) as Period;
  expect([dayOf(period.start), dayOf(period.end)]).toEqual([first, last]);
  // Both ends are marked too: 5 to 15 March gives 11 keys.
  expect(Object.keys(getMarkedDates(period))).toHaveLength(last - first + 1);
});

test.each([
  [march(5), '05/03/2026'],
  [{ start: march(5), end: march(5) }, '05/03/2026'],
  [{ start: march(5), end: march(12) }, '05/03/2026 - 12/03/2026'],
  [{ start: march(5) }, '05/03/2026 - 10/03/2026'],
  [0, ''],
  ['soon', ''],
])('%j reads %j', (value, label) => expect(getFormatedLabel(value)).toBe(label));

test('a wheel stands on its value wherever it has turned to', () => {
  for (const [count, repeat] of [
    [24, 7],
    [60, 3],
  ] as const)
    for (let value = 0; value < count; value++) {
      // For value 5 of 24 with 7 repeats the first row is 72 + 5 - 3 = 74; the highlighted row is
      // 77, and 77 modulo 24 is 5 again.
      const offset = getInitialScrollIndex(count, repeat, value) * ITEM_HEIGHT;
      const jumped = offset + getJump(count, repeat, offset) * ITEM_HEIGHT;
      expect([getDuration(count, offset), getDuration(count, jumped)]).toEqual([value, value]);
    }
});

test('the hours of half a day name the half', () => {
  const rows = { numberOfItems: 24, repeat: 1, padNumbers: false, type: 'time' } as const;
  const hours = getOptions({ ...rows, is24Hours: false });
  expect([0, 1, 12, 13].map(hour => hours[hour])).toEqual(['12 AM', ' 1 AM', '12 PM', ' 1 PM']);
});
