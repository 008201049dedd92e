/*
 * Checks the rules for bookings with tables of input and expected result: amounts are converted,
 * entries become stored pieces, the form judges its values, and stored bookings are searched for
 * overlaps and gaps. Moments are mostly written as local time in March 2026, so the cases on clock
 * changes need a zone that changes on the days named below, unless they set their own. The judging
 * of the form also needs a fixed clock, since its limits depend on the present moment.
 */
import { describe, expect, it, onTestFinished, test, vi } from 'vitest';
import { ActivityTypes, type RecordOf, TimeConfirmationField } from '~/schema';
import { convertTime, getMinutes } from './amounts';
import { sumMinutes } from './days';
import { changePiece, fillDuration, findKind, type TimeEntry, toPieces } from './entry';
import { fieldSchema } from './fieldSchema';
import { correctEnd, correctStart } from './moments';
import { findGap, findOverlaps } from './review';

type Time = RecordOf<'TimeConfirmation'>;

const { TIME_FIELD_RANGE, TIME_FIELD_NUMBER, TIME_FIELD_DROPDOWN, TIME_FIELD_CHECKBOX, TIME_FIELD_TEXT } =
  TimeConfirmationField;

/** A moment of March 2026, in which the clocks go forward on the 29th. */
const at = (text: string) => new Date(`2026-03-${text.replace(' ', 'T')}`).getTime();

/** A moment of the day on which the clocks go back. 02:40 comes twice: first as 02:40+02:00, then as 02:40+01:00. */
const inAutumn = (time: string) => Date.parse(`2026-10-25T${time}`);

// A unit that measures no time, or an amount that is no number, must give back the very same
// value: the text 12.5 stays a text and null stays null. Between equal units the amount becomes a
// number but isn't rounded, so 7.5 minutes stay 7.5.
test.each([
  [90, 'MIN', 'H', 1.5],
  ['90', 'MIN', 'MIN', 90],
  ['7.5', 'MIN', 'MIN', 7.5],
  ['1.5', 'H', 'MIN', 90],
  ['12.5', 'KM', 'MIN', '12.5'],
  [30, 'MIN', 'KM', 30],
  ['', 'H', 'MIN', ''],
  [null, 'MIN', 'H', null],
  ['abc', 'MIN', 'H', 'abc'],
])('%s %s in %s: %s', (amount, from, to, converted) => expect(convertTime(amount, from, to)).toBe(converted));

// Hours are kept to four decimals. One minute becomes 0.0167 hours, which is 1.002 minutes on the
// way back, and rounding makes that 1 again. The error is at most 0.003 minutes, so each minute of
// a day survives.
test('minutes survive the way to hours and back', () => {
  const minutes = Array.from({ length: 24 * 60 }, (_, minute) => minute);
  expect(minutes.map(minute => convertTime(convertTime(minute, 'MIN', 'H'), 'H', 'MIN'))).toEqual(minutes);
});

// The unit alone doesn't decide. A tool has minutes to show only if its unit is minutes, and a
// drive or a night has none even where its unit says MIN. An empty duration counts as 0, which
// differs from undefined: 0 is shown as minutes, undefined leaves the duration unchanged.
test.each<[Time, number | undefined]>([
  [{ Duration: '90', Unit: 'MIN' }, 90],
  [{ Duration: '1.5', Unit: 'H' }, 90],
  [{ Duration: '1,5', Unit: 'H' }, 90],
  [{ Duration: '90', Unit: 'MIN', ToolId: 'lift' }, 90],
  [{ Duration: '1.5', Unit: 'H', ToolId: 'lift' }, undefined],
  [{ Duration: '12.5', Unit: 'KM' }, undefined],
  [{ Duration: '', Unit: 'MIN' }, 0],
  [{ Duration: '90', Unit: '' }, 90],
  [{ Duration: '18.5', Unit: 'MIN', ActivityType: ActivityTypes.DRIVEN_BACK }, undefined],
  [{ Duration: '1', Unit: 'MIN', ActivityType: ActivityTypes.OVER_NIGHT }, undefined],
])('the minutes that lists show of %o', (time, minutes) => expect(getMinutes(time)).toBe(minutes));

describe('what an entry stores', () => {
  // Start and end come in both allowed forms: a time stamp and minutes since midnight, here 10:30.
  // The stamp is on the 9th, but the pieces must be on the day of the entry, since only its hour
  // and minute count outside a capture.
  const picked = { StartDate: at('09 08:00'), EndDate: 630 };
  // An empty end in the expected pieces stands for a booking of a whole day. From 08:00 to 10:30
  // are 150 minutes or 2.5 hours; a unit that is neither minutes nor hours keeps the 150. On the
  // 29th, 08:00 must stay 08:00 by the clock, though only seven hours have passed since midnight.
  test.each<[string, Partial<TimeEntry>, unit: string, [start: string, end: string, duration: string][]]>([
    ['a range', { Type: TIME_FIELD_RANGE, ...picked }, 'MIN', [['05 08:00', '05 10:30', '150']]],
    ['a range in hours', { Type: TIME_FIELD_RANGE, ...picked }, 'H', [['05 08:00', '05 10:30', '2.5']]],
    [
      'a range in units of effort',
      { Type: TIME_FIELD_RANGE, ...picked },
      'ZLE',
      [['05 08:00', '05 10:30', '150']],
    ],
    [
      'a range on the day on which the clocks change',
      { Type: TIME_FIELD_RANGE, Date: at('29 12:00'), ...picked },
      'MIN',
      [['29 08:00', '29 10:30', '150']],
    ],
    ['picked time', { Type: TIME_FIELD_DROPDOWN, Duration: 90 }, 'MIN', [['05', '', '90']]],
    ['picked time in hours', { Type: TIME_FIELD_DROPDOWN, Duration: 90 }, 'H', [['05', '', '1.5']]],
    ['a number of hours', { Type: TIME_FIELD_NUMBER, Duration: 1.25 }, 'H', [['05', '', '1.25']]],
    ['kilometres', { Type: TIME_FIELD_NUMBER, Duration: 12.5 }, 'KM', [['05', '', '12.5']]],
    ['a night', { Type: TIME_FIELD_CHECKBOX }, 'BOOLEAN', [['05 14:15:16', '05 14:15:16', '']]],
  ])('%s', (_, entry, unit, pieces) => expectPieces({ Date: at('05 14:15:16'), ...entry }, unit, pieces));

  // Three hours on two days: 120 minutes before midnight and 60 after it.
  const lastNight = { Date: at('05 22:00'), capturedUntil: at('06 01:00') };
  // In a capture, time stamps keep their own days. Values up to 1440 are still read as minutes
  // since midnight, as the case within one minute uses them.
  const range = { Type: TIME_FIELD_RANGE, StartDate: lastNight.Date, EndDate: lastNight.capturedUntil };
  // The first piece of a range ends a millisecond before midnight and seconds are cut off, so
  // 22:00 to 23:59 gives 119 minutes. Typed amounts are rounded instead and fill the days in
  // order: 2.5 hours are 150 minutes, 120 for the first day and 30 for the second. With 45 minutes
  // nothing is left for the second day, so it gets no piece. A duration of 0 is booked as one
  // minute.
  test.each<[string, Partial<TimeEntry>, unit: string, [start: string, end: string, duration: string][]]>([
    [
      'past midnight',
      { ...range, ...lastNight },
      'MIN',
      [
        ['05 22:00', '05 23:59:59.999', '119'],
        ['06 00:00', '06 01:00', '60'],
      ],
    ],
    [
      'of a timer that was forgotten',
      { ...range, ...lastNight, Date: at('03 10:00'), StartDate: at('03 10:00') },
      'MIN',
      [
        ['03 10:00', '03 23:59:59.999', '839'],
        ['04 00:00', '04 10:00', '600'],
      ],
    ],
    [
      'within one minute',
      { ...range, Date: at('05 08:00:10'), capturedUntil: at('05 08:00:50'), StartDate: 480, EndDate: 480 },
      'MIN',
      [['05 08:00', '05 08:00', '1']],
    ],
    [
      'as whole days',
      { ...lastNight, Type: TIME_FIELD_DROPDOWN, Duration: 180 },
      'MIN',
      [
        ['05', '', '120'],
        ['06', '', '60'],
      ],
    ],
    [
      'as whole days, with a correction, in hours',
      { ...lastNight, Type: TIME_FIELD_NUMBER, Duration: 2.5 },
      'H',
      [
        ['05', '', '2'],
        ['06', '', '0.5'],
      ],
    ],
    [
      'of which only the first day counts',
      { ...lastNight, Type: TIME_FIELD_DROPDOWN, Duration: 45 },
      'MIN',
      [['05', '', '45']],
    ],
    [
      'of less than a minute',
      { ...lastNight, Date: at('06 00:59:40'), Type: TIME_FIELD_DROPDOWN, Duration: 0 },
      'MIN',
      [['06', '', '1']],
    ],
  ])('a capture %s', (_, entry, unit, pieces) => expectPieces(entry, unit, pieces));

  function expectPieces(entry: Partial<TimeEntry>, unit: string, pieces: string[][]) {
    const expected = pieces.map(([start = '', end, Duration]) => {
      // Without an end the piece begins at midnight and ends one millisecond later, which is how a
      // whole day is recognized.
      const StartDate = at(end ? start : `${start} 00:00`);
      return { StartDate, EndDate: end ? at(end) : StartDate + 1, Duration };
    });
    // The defaults hold no capturedUntil, because an entry that has one is treated as a capture.
    expect(toPieces({ ActivityType: '1', Type: '', Date: 0, ...entry }, unit)).toEqual(expected);
  }
});

// The activity is set up in hours each time. A number field therefore shows 90 minutes as 1.5,
// while a picker always works in minutes and needs whole ones, so 7.5 becomes 8. An empty unit is
// read as minutes.
test.each([
  ['1.5', 'H', TIME_FIELD_DROPDOWN, 90],
  ['1.5', 'H', TIME_FIELD_NUMBER, 1.5],
  ['90', 'MIN', TIME_FIELD_DROPDOWN, 90],
  ['90', '', TIME_FIELD_NUMBER, 1.5],
  ['7.5', 'MIN', TIME_FIELD_DROPDOWN, 8],
  // What the timer has measured comes in minutes.
  ['90', 'MIN', TIME_FIELD_NUMBER, 1.5],
])('the form shows %s %s in a %s as %s', (Duration, Unit, Type, shown) =>
  expect(fillDuration({ Duration, Unit }, { Type, Unit: 'H' })).toBe(shown),
);

// Start and end are both 08:00 unless a case replaces them. A real span wins over the setting of
// the activity; an end one millisecond after the start marks a day with an amount. CUSTOM is no
// known kind, so there the values decide.
test.each<[string, Time, ofActivity: string, kind: string]>([
  ['start and end', { EndDate: at('05 10:00') }, TIME_FIELD_DROPDOWN, TIME_FIELD_RANGE],
  ['a start and an end in the same minute', {}, '', TIME_FIELD_RANGE],
  ['hours and minutes', { EndDate: at('05 08:00') + 1 }, 'CUSTOM', TIME_FIELD_DROPDOWN],
  ['kilometres', { EndDate: at('05 08:00') + 1, Unit: 'KM' }, '', TIME_FIELD_NUMBER],
  [
    'kilometres, though it names minutes',
    { EndDate: at('05 08:00') + 1, Unit: 'MIN', ActivityType: ActivityTypes.DRIVEN_TO },
    '',
    TIME_FIELD_NUMBER,
  ],
  ['a night', { IsOverNight: true }, '', TIME_FIELD_CHECKBOX],
  ['a text', { Unit: 'TEXT' }, TIME_FIELD_TEXT, TIME_FIELD_TEXT],
])('a booking without settings tells that it was entered as %s', (_, time, ofActivity, kind) =>
  expect(findKind({ StartDate: at('05 08:00'), EndDate: at('05 08:00'), ...time }, ofActivity)).toBe(kind),
);

// The picked stamp may be on the wrong day. 12:30 on the 29th is only 23.5 hours after the start,
// yet past 12:00 of the next day, so it moves to the 28th; a fixed span of 24 hours would leave it
// on the 29th. In the fifth case 09:00 lies before the start at 09:20 and would move to the 6th,
// but the timer ended on the 5th, which limits it.
test.each([
  ['later on the same day', '28 12:00', '29 13:00', '29 12:30', '28 12:30'],
  ['on the next day, which has 23 hours', '28 12:00', '29 13:00', '28 11:30', '29 11:30'],
  ['in the minute in which the timer began', '28 12:00:40', '28 12:01', '28 12:00:00', '28 12:00'],
  ['before midnight', '05 22:00', '06 01:30', '06 23:50', '05 23:50'],
  ['not on the day after the timer ended', '05 09:20', '05 11:10', '05 09:00', '05 09:00'],
  ['not on that day after a wrong start either', '06 00:30', '05 22:30', '05 22:30', '05 22:30'],
])('a corrected end of the running time is %s', (_, start, until, picked, end) =>
  expect(correctEnd(at(picked), at(start), at(until))).toBe(at(end)),
);

// The nearest of three days wins. For a timer begun at 00:10, 23:30 on the same day is over 23
// hours away, but on the day before only 40 minutes.
test.each([
  ['on the same day', '05 16:00', '05 15:00', '05 15:00'],
  ['before midnight', '05 00:10', '05 23:30', '04 23:30'],
  ['after midnight', '05 22:00', '05 00:30', '06 00:30'],
])('a corrected start of the running time is %s', (_, since, picked, start) =>
  expect(correctStart(at(picked), at(since))).toBe(at(start)),
);

test.each([
  ['Africa/Cairo', '2026-04-24'],
  ['America/Santiago', '2026-09-06'],
  ['Asia/Beirut', '2026-03-29'],
])('in %s, entered times stay on the day that begins at 01:00', (TZ, day) => {
  // The zone must be set before any moment below is made, as each is read in local time.
  vi.stubEnv('TZ', TZ);
  onTestFinished(() => void vi.unstubAllEnvs());
  const on = (time: string) => new Date(`${day}T${time}`).getTime();
  const entry = { ActivityType: '1', Type: TIME_FIELD_RANGE, Date: on('12:00') } as const;
  // 480 minutes mean 08:00 by the clock. Added to the start of this day, 01:00, they would give
  // 09:00.
  expect(toPieces({ ...entry, StartDate: 8 * 60, EndDate: 9 * 60 + 30 }, 'MIN')).toEqual([
    { StartDate: on('08:00'), EndDate: on('09:30'), Duration: '90' },
  ]);
});

test('a change keeps measured time where there is no input for it', () => {
  const held = { ActivityType: 'ROUND', StartDate: at('05 08:00'), EndDate: at('05 09:30'), Duration: '90' };
  const moved = { StartDate: at('06 08:00'), EndDate: at('06 09:30'), Duration: '90' };
  const entry = { ActivityType: 'ROUND', Type: '', Date: at('06 08:00') } as const;
  // An empty type has no input for the time, so the stored hours move to the new day and the
  // duration stays.
  expect(changePiece(entry, 'MIN', held)).toEqual(moved);
  // Another activity takes nothing over from the held booking. Without a capture the piece starts
  // and ends at the same moment, and its 0 minutes are raised to 1.
  expect(changePiece({ ...entry, ActivityType: 'OTHER' }, 'MIN', held)?.Duration).toBe('1');
});

test('a booking stays in the hour that comes twice when its activity changes', () => {
  const times = { StartDate: inAutumn('02:15+01:00'), EndDate: inAutumn('02:45+01:00') };
  const entry = { ActivityType: 'OTHER', Type: TIME_FIELD_RANGE, Date: times.StartDate, ...times };
  const held = { ActivityType: '1', ...times, Duration: '30' };
  // The other activity means that the held moments aren't simply kept: they are made again from
  // day and time. They must still come out in the second pass of the hour, not one hour earlier.
  expect(changePiece(entry, 'MIN', held)).toEqual({ ...times, Duration: '30' });
});

describe('the form', () => {
  const tooLate = 'From cannot be in the future and must be less or equal to 12:00';
  const endTooLate = tooLate.replace('From', 'Till');
  const endFirst = 'Till must be greater than from';
  const today = { Type: TIME_FIELD_RANGE, Date: at('05 07:00') };
  const capture = { ...today, isCapture: true, Date: at('04 22:00') };

  // At 12:00:30 an end may be as late as 12:00:45, so minute 721, which is 12:01, is refused.
  // Outside a capture, days of picked stamps don't count. On the 29th 02:30 doesn't exist and is
  // taken as later than 03:15, which breaks the order for both fields. Start and end in one minute
  // are allowed only for a capture or a short booking. A kept booking skips the check of the
  // order, since 23:30 and 00:30 put on one day would seem reversed.
  test.each<[string, object, object, messages: string[]]>([
    ['a range', today, { StartDate: 480, EndDate: 600 }, []],
    ['a range picked on other days', today, { StartDate: at('09 08:00'), EndDate: at('01 10:00') }, []],
    ['no start', today, { StartDate: null, EndDate: 600 }, ['From is required']],
    ['no end', today, { StartDate: 480, EndDate: '' }, ['Till is required']],
    ['an end before the start', today, { StartDate: 600, EndDate: 480 }, [endFirst]],
    ['an end at the start', today, { StartDate: 480, EndDate: 480 }, [endFirst]],
    [
      'a start in the hour that the clocks leave out',
      { ...today, Date: at('29 12:00'), IsFutureEnabled: true },
      { StartDate: 150, EndDate: 195 },
      ['From cannot be in the future and must be less or equal to till', endFirst],
    ],
    [
      'a kept booking that is on two days in this time zone',
      { ...today, Date: at('04 23:30'), isUntouched: true },
      { StartDate: at('04 23:30'), EndDate: at('05 00:30') },
      [],
    ],
    ['a booking of less than a minute', { ...today, isShort: true }, { StartDate: 480, EndDate: 480 }, []],
    ['an end in the next minute', today, { StartDate: 480, EndDate: 721 }, [endTooLate]],
    ['a start in the future', today, { StartDate: 730, EndDate: 740 }, [tooLate, endTooLate]],
    [
      'the future, where that is allowed',
      { ...today, IsFutureEnabled: true },
      { StartDate: 730, EndDate: 740 },
      [],
    ],
    ['a capture past midnight', capture, { StartDate: at('04 22:00'), EndDate: at('05 01:00') }, []],
    ['a capture within a minute', capture, { StartDate: at('05 11:59:50'), EndDate: at('05 11:59:55') }, []],
    [
      'a capture of the future',
      capture,
      { StartDate: at('04 22:00'), EndDate: at('05 13:00') },
      [endTooLate],
    ],
    ['picked time', { Type: TIME_FIELD_DROPDOWN }, { Duration: at('05 01:30') }, []],
    ['0:00', { Type: TIME_FIELD_DROPDOWN }, { Duration: at('05 00:00') }, ['Work must be a positive number']],
    ['no time', { Type: TIME_FIELD_DROPDOWN }, { Duration: '' }, ['Work must be a positive number']],
    ['0:00 in a capture', { Type: TIME_FIELD_DROPDOWN, isCapture: true }, { Duration: 0 }, []],
    ['a fraction', { Type: TIME_FIELD_NUMBER }, { Duration: '12,5' }, []],
    ['no number', { Type: TIME_FIELD_NUMBER }, { Duration: 'abc' }, ['Work must be a number']],
    ['nothing', { Type: TIME_FIELD_NUMBER }, { Duration: '' }, ['Work is required']],
    ['0 in a capture', { Type: TIME_FIELD_NUMBER, isCapture: true }, { Duration: '0' }, []],
  ])('judges %s', async (_, kind, values, messages) => {
    // Only the date is faked, so timers keep running while the validation is awaited. The half
    // minute shows that messages name 12:00 while the limits count seconds.
    vi.useFakeTimers({ now: at('05 12:00:30'), toFake: ['Date'] });
    // The kind is also spread into the values, because the rules read the day from the Date beside
    // start and end. Without stopping early, both fields can report their message.
    const judged = fieldSchema({ Type: '', Description: 'Work', ...kind }).validate(
      { ...kind, ...values },
      { abortEarly: false },
    );
    // Valid values give an empty list, and refused ones their messages, compared in order.
    expect(
      await judged.then(
        () => [],
        ({ errors }) => errors,
      ),
    ).toEqual(messages);
    vi.useRealTimers();
  });

  it('hands picked time over in minutes', () => {
    const schema = fieldSchema({ Type: TIME_FIELD_DROPDOWN, Description: 'Work' });
    // The picker hands over a time of day, so 01:30 on any date means 90 minutes.
    expect(schema.cast({ Duration: at('05 01:30') })).toEqual({ Duration: 90 });
  });
});

test('a total only adds minutes', () => {
  const driven = { Duration: '18.5', ActivityType: ActivityTypes.DRIVEN_TO };
  const times = [{ Duration: '90' }, { Duration: '7.5' }, driven].map(time => ({ ...time, Unit: 'MIN' }));
  // 7.5 is rounded to 8 before it is added, so 90 and 8 make 98. The drive has no minutes despite
  // its unit, and the 2 hours are left out rather than converted.
  expect(sumMinutes([...times, { Duration: '2', Unit: 'H' }])).toBe(98);
});

describe('a day', () => {
  // The span serves as the id too, which must differ between bookings, as those with equal ids are
  // never compared. A name such as first gives no valid moments, so its start and end must be
  // passed in the second argument.
  const time = (span: string, more: Time = {}): Time => {
    const [from = '', to = ''] = span.split('-');
    return {
      TimeConfirmationId: span,
      StartDate: at(`05 ${from}`),
      EndDate: at(`05 ${to}`),
      Unit: 'MIN',
      ActivityType: '1',
      ...more,
    };
  };

  // The first booking that overlaps does so by a single minute; meeting at 09:00 is no overlap. In
  // the hour that comes twice, the second booking runs from 02:40 to 02:15 by the clock but lasts
  // 35 minutes, so real moments must be compared. Activity 5 is excluded by the callback.
  it.each<[string, Time[], string[]]>([
    ['meet', [time('08:00-09:00'), time('09:00-10:00')], []],
    [
      'overlap',
      [time('08:00-09:01'), time('09:00-10:00'), time('11:00-12:00')],
      ['08:00-09:01', '09:00-10:00'],
    ],
    [
      'lie on different days',
      [time('08:00-09:00'), { ...time('08:00-10:00'), StartDate: at('06 08:00') }],
      [],
    ],
    ['are no minutes', [time('08:00-10:00', { Unit: 'H' }), time('09:00-10:00')], []],
    [
      'are distances to which the office has given an end',
      [time('08:00-10:00', { ActivityType: ActivityTypes.DRIVEN_TO }), time('09:00-10:00')],
      [],
    ],
    ['end when they start', [time('08:00-10:00'), time('09:00-09:00')], []],
    [
      'lie in the hour that comes twice',
      [
        time('first', { StartDate: inAutumn('00:30+02:00'), EndDate: inAutumn('02:40+02:00') }),
        time('second', { StartDate: inAutumn('02:40+02:00'), EndDate: inAutumn('02:15+01:00') }),
        time('third', { StartDate: inAutumn('02:15+01:00'), EndDate: inAutumn('04:00+01:00') }),
      ],
      [],
    ],
    ['may collide', [time('08:00-10:00', { ActivityType: '5' }), time('09:00-10:00')], []],
  ])('finds bookings that overlap, not those that only %s', (_, times, ids) =>
    expect(Object.keys(findOverlaps(times, ({ ActivityType }) => ActivityType !== '5'))).toEqual(ids),
  );

  const one = { time: time('08:00-10:00'), type: TIME_FIELD_RANGE, overlaps: false };
  const next = { ...one, time: time('11:30-12:00') };
  const within = { ...one, time: time('09:00-09:30') };
  // It has the same span as the next booking, so only its activity can suppress the 90 minutes.
  const night = { ...next, time: time('11:30-12:00', { ActivityType: ActivityTypes.OVER_NIGHT }) };
  // The overlap flags are set by hand and needn't fit the times. Two flagged bookings show no gap
  // even with 90 minutes between them; if only one is flagged, the gap is dropped only where the
  // next one began within the first. From the first 02:15 to the second 02:30 are 75 minutes, not
  // 15.
  it.each([
    ['another time', one, next, 90],
    ['one that follows at once', one, { ...one, time: time('10:00-11:00') }, 0],
    ['nothing', one, undefined, 0],
    ['another day', one, { ...one, time: { StartDate: at('06 11:30') } }, 0],
    ['a night', one, night, 0],
    ['a time that began within it', one, within, 0],
    ['a time that stands for the day', one, { ...next, type: TIME_FIELD_DROPDOWN }, 0],
    ['kilometres', { ...one, type: TIME_FIELD_NUMBER }, next, 0],
    ['an overlapping time, when both do', { ...one, overlaps: true }, { ...next, overlaps: true }, 0],
    ['an overlapping time that began within it', one, { ...within, overlaps: true }, 0],
    ['an overlapping time that began later', one, { ...next, overlaps: true }, 90],
    [
      'a time after the hour that comes twice',
      { ...one, time: { StartDate: inAutumn('00:30+02:00'), EndDate: inAutumn('02:15+02:00') } },
      { ...one, time: { StartDate: inAutumn('02:30+01:00'), EndDate: inAutumn('04:00+01:00') } },
      75,
    ],
  ])('has before %s a gap of the right length', (_, one, next, minutes) =>
    expect(findGap(one, next)).toBe(minutes),
  );
});
