/*
 * Checks what the app offers for booking when a timer was ended on another device. `endElsewhere`
 * starts a timer, stores earlier bookings, lets a colleague finish the order in the cloud and
 * collects each part that is offered after the sync. The tests then answer these offers and expect
 * the timer to be empty. Several cases fake the clock, as the end of the timer also depends on the
 * time of the device.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { save } from '~/core/api';
import { timerChangeOf } from '~/models/orders/inWork/storedTimer';
import { registerBookingOffer, type Timer } from '~/models/orders/inWork/time';
import { MobileStatuses, type RecordOf, TimeConfirmationField } from '~/schema';
import { startWithOrder } from '~tests/order';

type Time = RecordOf<'TimeConfirmation'>;

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(async () => {
  await app.stop();
  vi.useRealTimers();
});

const [ADA, BOB] = ['ada@example.com', 'bob@example.com'];
/**
 * Without a zone in the text, the moment is read as local time.
 */
const at = (text: string) => new Date(`2026-03-${text.replace(' ', 'T')}`).getTime();
/**
 * Turns a moment back into the form that `at` takes. It adds one hour and prints UTC, so the two
 * match only where local time is an hour ahead of UTC.
 */
const show = (time = 0) => new Date(time + 3_600_000).toISOString().slice(8, 16).replace('T', ' ');
/**
 * These bookings belong to another order than the timer. They still count, because nobody works on
 * two orders at once.
 */
const booked = (StartDate: string, EndDate: string, more: Time = {}): Time => ({
  UserId: ADA,
  OrderId: 'lamp',
  StartDate: at(StartDate),
  EndDate: at(EndDate),
  Unit: 'MIN',
  ...more,
});
/**
 * Puts a booking on the timer's own order, for the cases that hold an amount instead of clock
 * times.
 */
const work = { OrderId: 'pump', WorkOrderSchedulingAssignmentId: 'pump-ada', ActivityType: '1' };

/** A colleague ends the order on which Ada has worked since 20:00. Answers the parts of her time that she is asked about. */
async function endElsewhere(times: Time[], end: string) {
  // The index serves as the id unless a time brings its own.
  app = await startWithOrder({
    TimeConfirmation: times.map((time, id) => ({ TimeConfirmationId: String(id), ...time })),
  });
  await app.store.dispatch.time.startTime(MobileStatuses.IN_PROGRESS);
  // The timer has just started at the current time of the device. Storing it again with an earlier
  // or later `timestamp` gives all cases the same start.
  await save([await timerChangeOf({ ...(app.store.getState().time as Timer), timestamp: at('05 20:00') })]);
  // Each reload offers the same part again until the user has answered.
  const offers = new Set<string>();
  registerBookingOffer(() => {
    const { timestamp, endedAt } = app.store.getState().time;
    offers.add(`${show(timestamp)} - ${show(endedAt)}`);
  });
  // The status carries the colleague's id and `end` as its time, and reaches the device only with
  // the sync below.
  app.device.cloud.records.put('Status', {
    StatusId: 'pump-ada',
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    MobileStatus: 'FINISHED',
    ChangeControl: { UserId: BOB, TimeStamp: at(end) },
  });
  await app.sync();
  return offers;
}

// Each row has a name, the stored times, the expected offers, the end set by the colleague and the
// clock of the device. An amount counts back from the moment it was stored: 1.5 hours stored at
// 21:30 cover 20:00 to 21:30, and 4 hours stored at 01:55 leave 20:00 to 21:55. After days without
// a booking only the first 24 hours are offered, and a rest of 50 seconds isn't offered at all.
it.each<[string, Time[], string[], end?: string, now?: string]>([
  ['nothing', [], ['05 20:00 - 06 02:00']],
  ['nothing for days', [], ['05 20:00 - 06 20:00'], '09 02:00'],
  ['all of it', [booked('05 19:00', '05 23:59:59.999'), booked('06 00:00', '06 02:00')], []],
  ['all but seconds', [booked('05 20:00', '05 23:59:59.999'), booked('06 00:00', '06 01:59:10')], []],
  ['the time after midnight', [booked('05 20:00', '05 23:59:59.999')], ['06 00:00 - 06 02:00']],
  ['its beginning', [booked('05 20:00', '05 21:15')], ['05 21:15 - 06 02:00']],
  [
    'the time between two breaks',
    [booked('05 21:00', '05 22:00'), booked('05 22:30', '06 02:00')],
    ['05 20:00 - 05 21:00', '05 22:00 - 05 22:30'],
  ],
  [
    'nothing, but a colleague and a tool have, and a booking was deleted',
    [
      booked('05 20:00', '06 02:00', { UserId: BOB }),
      booked('05 20:00', '06 02:00', { ToolId: 'lift' }),
      booked('05 20:00', '06 02:00', { ChangeControl: { Deleted: 'X' } }),
    ],
    ['05 20:00 - 06 02:00'],
  ],
  [
    'an amount for the day',
    [
      {
        ...booked('05 00:00', '05 00:00:00.001', work),
        Duration: '1.5',
        Unit: 'H',
        ChangeControl: { TimeStamp: at('05 21:30') },
      },
    ],
    ['05 21:30 - 06 02:00'],
  ],
  ['nothing, and the clock of who has ended it is fast', [], ['05 20:00 - 06 01:50'], '06 02:00', '06 01:50'],
  [
    'an amount, on a device whose clock is fast',
    [
      {
        ...booked('06 00:00', '06 00:00:00.001', work),
        Duration: '4',
        Unit: 'H',
        ChangeControl: { TimeStamp: at('06 01:55') },
      },
    ],
    ['05 20:00 - 05 21:55'],
    '06 02:00',
    '06 01:50',
  ],
  ['nothing, on a device whose clock was set back', [], ['05 20:00 - 06 02:00'], '06 02:00', '01 08:00'],
  [
    'nothing, on a device whose clock was fast at the start',
    [],
    ['05 19:30 - 05 19:30'],
    '05 19:20',
    '05 19:30',
  ],
])(
  'of a timer that was ended elsewhere, only that is offered which the user has not booked: %s',
  async (_, times, expected, end = '06 02:00', now) => {
    // Only `Date` is faked. Real timers keep running, so waiting code still gets on.
    if (now) vi.useFakeTimers({ now: at(now), toFake: ['Date'] });
    const offers = await endElsewhere(times, end);
    const { dispatch, getState } = app.store;
    // If nothing is expected, the loop doesn't run, and the timer must have been emptied by the
    // sync alone.
    for (const part of expected) {
      // Read anew in each round, since every answer moves the timer on to its next part.
      const { timestamp = 0, endedAt } = getState().time;
      // Whoever discards a break still books the work after it.
      if (part !== expected.at(-1)) await dispatch.time.discardOffered();
      else
        await dispatch.timeConfirmations.addTimeConfirmation({
          ActivityType: '1',
          Type: TimeConfirmationField.TIME_FIELD_RANGE,
          Date: timestamp,
          StartDate: timestamp,
          EndDate: endedAt,
          capturedUntil: endedAt,
        });
    }
    expect([[...offers], getState().time]).toEqual([expected, {}]);
  },
);

it('the noted end of a timer stays, whatever the clock says at later starts', async () => {
  vi.useFakeTimers({ now: at('06 01:50'), toFake: ['Date'] });
  const offers = await endElsewhere([], '06 02:00');
  // The clock now stands before the noted end, before the start of the timer, and well after both.
  // The end stays at 01:50, the time of the device when the news arrived, and not 02:00 as the
  // colleague's clock had it.
  for (const now of ['05 21:00', '01 08:00', '06 07:00']) {
    vi.setSystemTime(at(now));
    await app.restart();
    await app.sync();
    expect([now, app.store.getState().time]).toMatchObject([now, { endedAt: at('06 01:50') }]);
  }
  // Three restarts later there is still only the one offer.
  expect([...offers]).toEqual(['05 20:00 - 06 01:50']);
});

it('no more is offered if the form was already open when the end arrived, on a device whose clock was set back', async () => {
  // This lies days before the start of the timer at 05 20:00. The booking ends there as well, and
  // still has to settle the whole timer.
  const now = at('01 08:00');
  vi.useFakeTimers({ now, toFake: ['Date'] });
  await endElsewhere([], '06 02:00');
  await app.store.dispatch.timeConfirmations.addTimeConfirmation({
    ActivityType: '1',
    Type: TimeConfirmationField.TIME_FIELD_RANGE,
    Date: at('01 06:00'),
    StartDate: at('01 06:00'),
    EndDate: now,
    capturedUntil: now,
  });
  expect(app.store.getState().time).toEqual({});
});
