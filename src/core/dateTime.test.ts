/*
 * Checks how dates, time stamps, texts and numbers of minutes are read, formatted and compared.
 * The clock stands still at one winter moment, and one app with its store serves all tests,
 * because the formats come from the user in the store. Tests that change the user, the clock or
 * the time zone rely on the hooks here to put them back, so that the next test starts with the
 * default formats and the same moment.
 */
import type { Dayjs } from 'dayjs';
import { afterAll, afterEach, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { startApp } from '~tests/app';
import { dateTime } from './dateTime';
import { store } from './store';

// A winter day in Berlin.
const now = new Date(2024, 0, 15, 14, 5, 30);

let app: Awaited<ReturnType<typeof startApp>>;
beforeAll(async () => {
  app = await startApp();
  // Only `Date` is replaced. Real timers go on, so that whatever waits for one doesn't hang.
  vi.useFakeTimers({ now, toFake: ['Date'] });
});
// A user without settings brings back the default formats, DD/MM/YYYY and HH:mm.
afterEach(() => store.dispatch.app.setUser({}));
afterAll(async () => {
  vi.useRealTimers();
  await app.stop();
});

it("uses the user's formats", () => {
  expect(dateTime(now).toDateTimeFormat()).toBe('15/01/2024 - 14:05');
  store.dispatch.app.setUser({ Settings: { DateFormat: 'MM.DD.YY', TimeFormat: 'hh:mm A' } });
  expect(dateTime(now).toDateTimeFormat()).toBe('01.15.24 - 02:05 PM');
  expect(dateTime('01.17.24').fromFormat().date()).toBe(17);
});

// The time stamp of 1965 is negative, so its size counts without the sign. 20240115 is below
// 100,000,000 and is therefore read as a date, not as a stamp.
it.each([
  [new Date(2024, 0, 15), '15/01/2024'],
  [new Date(1972, 4, 3), '03/05/1972'],
  [new Date(1965, 4, 3), '03/05/1965'],
])('reads a time stamp as a text: %s', (date, shown) => {
  expect(dateTime(String(date.getTime())).toDateFormat()).toBe(shown);
  expect(dateTime(dateTime(date).format('YYYYMMDD')).toDateFormat()).toBe(shown);
});

it.each([
  ['HH:mm', '14', '05'],
  ['H:mm', '14', '05'],
  ['HH.mm', '14', '05'],
  ['h:mm A', '2 PM', '05'],
  ['HH[h]mm', '14', '05'],
])('formats hours and minutes of %s separately', (TimeFormat, hours, minutes) => {
  // For 'h:mm A' the hours are the pieces 'h' and ' A', which give '2 PM'. In 'HH[h]mm' the
  // bracketed letter is dropped, which leaves 14.
  store.dispatch.app.setUser({ Settings: { TimeFormat } });
  const parts = (['hours', 'minutes'] as const).map(part => dateTime(now).toTimeFormat(part));
  expect(parts).toEqual([hours, minutes]);
});

// The columns after the input are its minutes, the duration on a clock, the duration in words and
// the normalised time. 1500 minutes are 25 hours: the words keep them all, while a clock starts
// again and shows 01:00. An input without a number counts as no minutes, but normalises to now,
// 14:05.
it.each([
  ['a count of minutes', 90, 90, '01:30', '1h 30min', '01:30'],
  ['the same as a text', '90', 90, '01:30', '1h 30min', '01:30'],
  ['a fraction of a minute', 10 / 3, 3, '00:03', '0h 3min', '00:03'],
  ['more than a day', 1500, 1500, '01:00', '25h 0min', '01:00'],
  ['a time stamp', now.getTime(), 845, '14:05', '14h 5min', '14:05'],
  ['a time stamp as a text', String(now.getTime()), 845, '14:05', '14h 5min', '14:05'],
  ['a date', new Date(2024, 0, 14, 8, 30), 510, '08:30', '8h 30min', '08:30'],
  ['no number', Number.NaN, 0, '00:00', '00:00', '14:05'],
  ['nothing', undefined, 0, '00:00', '0h 0min', '14:05'],
])('reads %s as a duration', (_, input, minutes, onClock, inWords, time) => {
  const value = dateTime(input);
  expect(Math.trunc(value.getTimeDuration().asMinutes())).toBe(minutes);
  expect(value.getFormatedDuration()).toBe(onClock);
  expect(value.getTotalDuration()).toBe(inWords);
  expect(value.normalize().format('HH:mm')).toBe(time);
});

it('counts the whole minutes from now', () => {
  expect(dateTime(dateTime(now).subtract(90, 'second')).getDurationDiff()).toBe(1);
  // The normalised value keeps the seconds of now, so it is 14:05:30 to 15:00:30, exactly 55
  // minutes.
  expect(dateTime(15 * 60).getDurationDiff()).toBe(55);
});

it('adds to a number of minutes', () => {
  expect(dateTime(90).normalize().add(1, 'hour').getTotalDuration()).toBe('2h 30min');
});

it('names the days around today', () => {
  const day = (days: number, long?: boolean) => dateTime(now).add(days, 'day').getCalendarDay(long);
  expect([-2, -1, 0, 1].map(days => day(days))).toEqual(['13/01/2024', 'Yesterday', 'Today', 'Tomorrow']);
  expect(day(2, true)).toBe('Wednesday, 17. January');
});

it.each([
  ['Africa/Cairo', '2026-04-24', '2026-10-29'],
  ['America/Santiago', '2026-09-06', '2026-04-04'],
  ['Asia/Beirut', '2026-03-29', '2026-10-24'],
])('in %s, where clocks change at midnight, a day keeps its hours and its name', (TZ, spring, autumn) => {
  vi.stubEnv('TZ', TZ);
  // The clock is shared by the whole file, so it has to return to the usual moment even if this
  // test fails.
  onTestFinished(() => {
    vi.unstubAllEnvs();
    vi.setSystemTime(now);
  });
  const show = (value: Dayjs) => value.format('YYYY-MM-DD HH:mm');
  vi.setSystemTime(new Date(`${spring}T12:00`));
  expect(show(dateTime().atTime(8 * 60 + 15))).toBe(`${spring} 08:15`);
  // In spring this day begins at 01:00. Counting 495 minutes from there would give 09:15.
  expect(show(dateTime(8 * 60 + 15).normalize())).toBe(`${spring} 08:15`);
  const names = [-1, 0, 1].map(days => dateTime().add(days, 'day').getCalendarDay());
  // From 01:00 to the next midnight are only 23 hours, or 0.96 of a day. Without rounding,
  // tomorrow would not count as a full day away.
  expect(names).toEqual(['Yesterday', 'Today', 'Tomorrow']);

  // 23:30 comes twice.
  const late = dateTime(`${autumn}T23:30`).valueOf() + 3_600_000;
  // The text stands for the first 23:30, and the added hour leads to the second, which must still
  // belong to the same day.
  expect([show(dateTime(late)), dateTime(late).isSame(dateTime(`${autumn}T12:00`), 'day')]).toEqual([
    `${autumn} 23:30`,
    true,
  ]);
});

it('names the first time zone with the same offset', () => {
  expect([dateTime().getTZOffset(), dateTime().getTimeZone()]).toEqual(['+1', 'BST']);
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-345);
  // No zone in the table has an offset of 5:45 hours, so the name falls back to UTC.
  expect([dateTime().getTZOffset(), dateTime().getTimeZone()]).toEqual(['+5.75', 'UTC']);
  vi.restoreAllMocks();
});
