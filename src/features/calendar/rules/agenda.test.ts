/*
 * Checks the rules of the calendar at two levels: which days a recurring rule falls on, and what a
 * whole month then lists and marks. Most cases spread their own fields over one shared weekly
 * rule, so a change to that rule moves many of the expected days. Days are compared as whole
 * numbers and times as the local clock shows them, which is what makes the changes of the clock
 * testable.
 */
import { afterEach, expect, test } from 'vitest';
import { getAgenda } from './agenda';
import { getOccurrences, toDay, toNumber, toTime } from './occurrences';

const zone = process.env.TZ;
afterEach(() => {
  process.env.TZ = zone;
});

/**
 * A text with a time is read in the local time zone, but a bare date such as '2025-03-30' is read
 * as midnight UTC.
 */
const time = (text: string) => new Date(text).getTime();
const january = [
  toNumber({ year: 2025, month: 0, date: 1 }),
  toNumber({ year: 2025, month: 0, date: 31 }),
] as const;
/**
 * Takes place on Mondays from 23 December 2024 until 1 June 2025, at 08:00 for an hour. The dates
 * are at noon UTC, so that they stay on the same day in time zones well to the east and west.
 */
const rule = {
  StartDate: Date.UTC(2024, 11, 23, 12),
  RecurrenceEndDate: Date.UTC(2025, 5, 1, 12),
  StartTime: 480,
  Duration: 60,
};

// Weeks count from Monday 23 December. With `RepeatEvery: 2` the weeks of 6 and 20 January are 2
// and 4 weeks later and match, while that of 13 January is 3 weeks later and doesn't. An end of 0
// falls back to `EndDate`, just like a missing one. The last four rules lack something that they
// need, and give no days instead of an error.
test.each([
  [{ RepeatEvery: 2, WorkingDays: [0, 1, 2, 3, 4] }, [6, 7, 8, 9, 10, 20, 21, 22, 23, 24]],
  [{ WorkingDays: [0, 4], ExceptionDates: [Date.UTC(2025, 0, 6, 12)] }, [3, 10, 13, 17, 20, 24, 27, 31]],
  [{}, [6, 13, 20, 27]],
  [{ EventType: 'MultiDayEvent', RecurrenceEndDate: Date.UTC(2025, 0, 3, 12) }, [1, 2, 3]],
  [{ RecurrenceEndDate: undefined, EndDate: Date.UTC(2025, 0, 7, 12) }, [6]],
  [{ RecurrenceEndDate: 0, EndDate: Date.UTC(2025, 0, 7, 12), WorkingDays: [4] }, [3]],
  [{ RecurrenceEndDate: undefined }, []],
  [{ Duration: 0 }, []],
  [{ StartTime: '8' }, []],
  [{ RepeatEvery: 0 }, []],
])('a rule with %o takes place on %o January', (more, days) => {
  const found = getOccurrences(...january, { ...rule, ...more } as typeof rule);
  // Turns the numbers of days into dates of January: the first day of the month gives 1.
  expect(found.map(day => day - january[0] + 1)).toEqual(days);
});

test.each([
  ['Europe/Berlin', '2025-03-30', '2025-10-26'],
  ['America/New_York', '2025-03-09', '2025-11-02'],
])('in %s, events keep their time when the clock changes', (TZ, ...changes) => {
  process.env.TZ = TZ;
  for (const change of changes) {
    const day = toNumber(toDay(time(`${change}T12:00`)));
    // The days before and after are checked too, because an error of one hour can also move a time
    // into a neighbouring day.
    for (const near of [day - 1, day, day + 1]) {
      const start = new Date(toTime(near, 7 * 60 + 30));
      expect([start.getHours(), start.getMinutes(), toNumber(toDay(start.getTime()))]).toEqual([7, 30, near]);
    }
    const daily = {
      ...rule,
      StartDate: time(`${change}T00:00`) - 86_400_000 * 3,
      WorkingDays: [0, 1, 2, 3, 4, 5, 6],
    };
    const found = getOccurrences(day - 2, day + 2, { ...daily, RecurrenceEndDate: time('2026-01-01T00:00') });
    // Five days in a row show that the change neither skips a day nor lists one twice.
    expect(found).toEqual([day - 2, day - 1, day, day + 1, day + 2]);
  }
});

// The end follows the clock and not the time that has passed. Eight hours after 01:00 is 09:00 on
// both days, though only seven hours pass in between in March and nine in October, where the clock
// changes on them.
test.each([
  ['2025-03-30', 8 * 60, '2025-03-30T09:00'],
  ['2025-10-26', 8 * 60, '2025-10-26T09:00'],
  ['2025-10-01', 6 * 7 * 24 * 60, '2025-11-12T01:00'],
])(
  'an event that begins on %s at 01:00 and lasts %i minutes ends when the clock shows it: %s',
  (day, Duration, end) => {
    const StartDate = time(day);
    // The recurrence ends on the day on which it starts, so the event takes place once.
    const event = { StartDate, RecurrenceEndDate: StartDate, StartTime: 60, Duration };
    const { sections } = getAgenda(StartDate, { shifts: [], assignments: [], events: [event] });
    const shown = sections.flatMap(({ data }) => data.filter(({ type }) => type === 'Event'));
    expect(shown).toEqual([{ type: 'Event', event, start: time(`${day}T01:00`), end: time(end) }]);
  },
);

test('a month shows shifts, assignments and events, also those that reach over its edges', () => {
  // Its Fridays are 27 December and 3 January, since the shift ends on 8 January. The other shift
  // has no working days and so stands on each day until 2 January.
  const nights = { ...rule, UserShiftId: 'nights', WorkingDays: [4], EndDate: time('2025-01-08T08:00') };
  const shifts = [
    { ...nights, RecurrenceEndDate: undefined },
    { ...rule, UserShiftId: 'long', RecurrenceEndDate: undefined, EndDate: time('2025-01-02T08:00') },
  ];
  const assignments = [
    {
      WorkOrderSchedulingAssignmentId: 'A',
      StartDate: time('2024-12-31T08:00'),
      EndDate: time('2025-01-03T10:00'),
    },
    { WorkOrderSchedulingAssignmentId: 'C', StartDate: time('2025-02-01T08:00') },
    {
      WorkOrderSchedulingAssignmentId: 'B',
      StartDate: time('2025-01-31T22:00'),
      EndDate: time('2025-02-02T10:00'),
    },
  ];
  const events = [{ ...rule, UserEventId: 'E', WorkingDays: [4] }];
  const { sections, marks } = getAgenda(time('2025-01-15T18:00'), { shifts, assignments, events });
  const shown = sections.map(({ title, data }) => [
    title.slice(-2),
    data.map(item => ('shift' in item ? item.shift.UserShiftId : item.type)).join(' '),
  ]);
  // The order within a day is fixed: shifts, assignments, events. A day without entries holds one
  // of type 'EMPTY'.
  expect(shown.slice(0, 4)).toEqual([
    ['01', 'long Assignment'],
    ['02', 'long Assignment'],
    ['03', 'nights Assignment Event'],
    ['04', 'EMPTY'],
  ]);
  expect(shown.at(-1)).toEqual(['31', 'Assignment Event']);
  // An assignment is marked only where it begins. 'A' began on 31 December, so 1 January has just
  // the shift's mark, and 1 February has its mark from 'C'. 27 December is outside the month, but
  // within the six days before it that are marked as well.
  const marked = ['2025-01-31', '2025-01-01', '2025-02-01', '2024-12-27'].map(day => [...(marks[day] ?? [])]);
  expect(marked).toEqual([['Assignment', 'Event'], ['on-call'], ['Assignment'], ['on-call', 'Event']]);
});

test('an order or a shift that ends before its start stands on its first day', () => {
  // Without a start time and a duration the shift gives no occurrences. Its day comes only from
  // the span between its two dates.
  const confused = { StartDate: time('2025-01-04T08:00'), EndDate: time('2025-01-01T10:00') };
  const entries = { shifts: [confused], assignments: [confused], events: [] };
  const days = getAgenda(time('2025-01-15T18:00'), entries).sections.map(({ title, data }) =>
    [title, ...data.map(({ type }) => type)].join(' '),
  );
  expect(days.filter(day => !day.endsWith('EMPTY'))).toEqual(['2025-01-04 on-call Assignment']);
});

test('dates beyond the last one that there is take no other entry away', () => {
  const start = time('2025-01-04T08:00');
  // A `Date` ends at 8.64e15 milliseconds, so 1.8e18 gives NaN as its day. An assignment with such
  // a start is left out, and one with only such an end stands on its first day.
  const assignments = [1.8e18, start].map((StartDate, place) => ({
    WorkOrderSchedulingAssignmentId: `${place}`,
    StartDate,
    EndDate: 1.8e18,
  }));
  const days = getAgenda(start, {
    shifts: [],
    assignments,
    events: [{ ...rule, StartDate: 1.8e18 }],
  }).sections;
  expect(days.filter(({ data }) => data[0]?.type !== 'EMPTY')).toEqual([
    { title: '2025-01-04', data: [{ type: 'Assignment', assignmentId: '1' }] },
  ]);
});
