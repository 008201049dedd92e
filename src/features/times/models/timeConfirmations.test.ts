/*
 * Runs bookings through the real store, the storage of the device and a cloud kept by the test
 * setup. The first tests add bookings, also while the app is killed between writes. Others follow
 * timers that end on another device, corrections that meet a newer version from the office, and
 * fields that a change must leave alone. The last one checks how the times of an order are grouped
 * for display. Each test starts its own app, which is stopped afterwards.
 */
import { afterEach, expect, it, test } from 'vitest';
import { Api, save } from '~/core/api';
import { ESync } from '~/core/sync';
import { captureTime } from '~/features/orders/models/workSteps';
import { timerChangeOf } from '~/models/orders/inWork/storedTimer';
import { registerBookingOffer, type Timer } from '~/models/orders/inWork/time';
import { setSelection } from '~/models/orders/selection';
import { MobileStatuses, type RecordOf, TimeConfirmationField } from '~/schema';
import { startWithOrder } from '~tests/order';
import {
  selectHasTimeConfirmations,
  selectTimeConfirmation,
  selectTimeConfirmationsSections,
} from './timeConfirmations';
import type { Booking } from './writeTimes';

type Time = RecordOf<'TimeConfirmation'>;

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const [ADA, BOB] = ['ada@example.com', 'bob@example.com'];
const at = (text: string) => new Date(`2026-03-${text.replace(' ', 'T')}`).getTime();

/**
 * Two hours for two people. It has no duration of its own, so the 120 minutes expected below come
 * from the range.
 */
const repair: Booking = {
  ActivityType: '1',
  Type: TimeConfirmationField.TIME_FIELD_RANGE,
  Date: at('05 12:00'),
  StartDate: at('05 08:00'),
  EndDate: at('05 10:00'),
  Users: [{ Email: ADA }, { Email: BOB, MainOrganizationId: 'south' }],
};

/**
 * Reads the storage of the device and not the state of the store, so it also shows what a failed
 * booking left behind.
 */
const stored = async () => [...((await Api.get('TimeConfirmation'))?.values() ?? [])];
const summary = (times: Time[]) => times.map(({ UserId, Duration }) => `${UserId} ${Duration}`);
/**
 * Only the prefix of the time messages is cut off. A message from elsewhere, such as the general
 * error, keeps its full key.
 */
const told = () => app.reports.map(({ text }) => text.replace('notifications:time.', ''));

it('books once for each person, or for a tool, and the cloud hears of it', async () => {
  // This activity counts in hours, so the 90 minutes booked below are stored as 1.5.
  app = await startWithOrder({ ActivityType: [{ ActivityTypeId: 'LIFT', Unit: 'H' }] });
  const { timeConfirmations } = app.store.dispatch;
  await timeConfirmations.addTimeConfirmation({
    ...repair,
    Text: 'Leaks',
    extensions: { ExtensionFieldOne: 'red', ExtensionFieldTwo: '' },
  });
  await timeConfirmations.addTimeConfirmation({
    ...repair,
    ActivityType: 'LIFT',
    Type: TimeConfirmationField.TIME_FIELD_DROPDOWN,
    Duration: 90,
    Tools: [{ ToolId: 'lift' }],
  });
  // Shared by all three records. It hides the constant of the same name further down, which has
  // fewer fields.
  const own = {
    OrderId: 'pump',
    ObjectId: 'pump',
    ObjectType: 'WorkOrder',
    OrganizationId: 'north',
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    IsNonWorkOrderTime: false,
  };
  // The extension was given as a plain string and is stored as a list.
  const work = {
    ...own,
    ToolId: null,
    Duration: '120',
    Unit: 'MIN',
    Text: 'Leaks',
    ExtensionFieldOne: ['red'],
  };
  // One record for each person, but only a single one for the tool, in Ada's name, although
  // `repair` names two people.
  const expected = [
    { ...work, UserId: ADA },
    { ...work, UserId: BOB },
    { ...own, ToolId: 'lift', UserId: ADA, Duration: '1.5', Unit: 'H' },
  ];
  // `toMatchObject` compares the length and the order of the list, but ignores fields that aren't
  // named in `expected`.
  expect(await stored()).toMatchObject(expected);
  await app.sync();
  expect(app.device.cloud.records.list('TimeConfirmation')).toMatchObject(expected);
});

it('books for all people or for nobody', async () => {
  app = await startWithOrder();
  const { addTimeConfirmation } = app.store.dispatch.timeConfirmations;
  // The device gives out after one write, in the middle of the booking.
  app.device.killAfter(1);
  await expect(addTimeConfirmation(repair)).rejects.toThrow();
  app.device.killAfter(Number.POSITIVE_INFINITY);
  // Neither person may have a time now, and the user has been told of the error.
  expect([summary(await stored()), told()]).toEqual([[], ['screens:Error.description']]);

  // The second try has another end. Both records show 60 minutes and there are only two of them,
  // so nothing is left of the first try.
  await addTimeConfirmation({ ...repair, EndDate: at('05 09:00') });
  expect([summary(await stored()), told().at(-1)]).toEqual([[`${ADA} 60`, `${BOB} 60`], 'added']);
  // After a success the next booking gets a record of its own instead of overwriting one.
  await addTimeConfirmation({ ...repair, Users: [{ Email: BOB }] });
  expect(summary(await stored())).toEqual([`${ADA} 60`, `${BOB} 60`, `${BOB} 120`]);
});

// Each round lets the app make one more write before it is killed, until a round gets through
// alive. In this way every possible point of failure is tried once.
it('books all of a capture or nothing, and the timer knows, wherever the app is killed', async () => {
  app = await startWithOrder();
  app.device.goOffline();
  const [start, end] = [at('05 08:00'), at('05 09:00')];
  // `capturedUntil` makes this a booking of the running timer, which has to move on to 09:00
  // together with the records.
  const capture: Booking = { ...repair, Type: '', Date: start, capturedUntil: end };
  // A set, because many rounds end alike and only the distinct outcomes matter.
  const ends = new Set<string>();
  let isAlive = false;
  for (let writes = 0; !isAlive; writes++) {
    const { time, timeConfirmations } = app.store.dispatch;
    setSelection('pump-ada');
    await time.startTime(MobileStatuses.IN_PROGRESS);
    // Moves the start of the timer to 08:00, whatever the clock says.
    await save([await timerChangeOf({ ...(app.store.getState().time as Timer), timestamp: start })]);
    app.device.killAfter(writes);
    // A killed round rejects, which is expected here. What counts is the state after the restart.
    await captureTime(() => timeConfirmations.addTimeConfirmation(capture).then(() => true)).catch(() => {});
    // Has to be asked before the restart, which brings the app back in any case.
    isAlive = app.device.isAlive();

    await app.restart();
    await app.store.dispatch.app.syncAppData(ESync.FULL);
    const times = await stored();
    ends.add(`${times.length} ${app.store.getState().time.timestamp}`);
    // Bookings and timer are cleared, so that the next round starts like the first one.
    for (const { TimeConfirmationId = '' } of times) await Api.delete('TimeConfirmation', TimeConfirmationId);
    await app.store.dispatch.time.stopTime();
  }
  // Only two outcomes are allowed, in this order: no records and a timer still at its start, or
  // both records and a timer that goes on from the end. One record alone, or records without a
  // moved timer, would add a third.
  expect([...ends]).toEqual([`0 ${start}`, `2 ${end}`]);
});

it('offers the time up to the moment in which the user has paused the work on another device', async () => {
  app = await startWithOrder({
    MobileSettings: [
      {
        MobileSettingsId: 'all',
        Organizations: ['north'],
        AutoTimeConfirmationCreation: { IsVisible: true },
      },
    ],
  });
  const { status } = app.store.dispatch;
  const offers = new Set<number | undefined>();
  registerBookingOffer(() => offers.add(app.store.getState().time.endedAt));
  // The work has been running for an hour, so there is time to offer once it is paused.
  await status.storeStatus({ id: 'pump-ada', status: 'IN_PROGRESS', startedAt: Date.now() - 3_600_000 });
  await app.sync();
  await app.sync();
  // Syncing alone must not offer anything as long as the work goes on.
  expect(offers).toEqual(new Set());

  const { records } = app.device.cloud;
  const held = records.get('Status', 'pump-ada');
  // One millisecond ahead, so that this status is newer than the one the app has just sent.
  const TimeStamp = Date.now() + 1;
  const ChangeControl = { ...held?.ChangeControl, TimeStamp };
  records.put('Status', { ...held, MobileStatus: 'PAUSED', ChangeControl });
  // Waits until the clock has reached that moment. An end that lies ahead of the clock would be
  // cut to the time of the device, and the comparison below would fail.
  await expect.poll(Date.now).toBeGreaterThanOrEqual(TimeStamp);
  await app.sync();
  expect(offers).toEqual(new Set([TimeStamp]));
});

// The changes are wrapped in functions, because `app` is assigned only when the test runs.
it.each<[string, (id: string) => unknown]>([
  [
    'corrected',
    id => app.store.dispatch.timeConfirmations.addTimeConfirmation({ ...repair, TimeConfirmationId: id }),
  ],
  ['deleted', id => app.store.dispatch.timeConfirmations.deleteTimeConfirmation(id)],
])(
  'shows the version of the office again if a time was %s that it has closed meanwhile',
  async (_, change) => {
    const time = {
      ...own,
      TimeConfirmationId: 'old',
      Duration: '45',
      ChangeControl: { UserId: ADA, Status: 'CREATED' },
    };
    app = await startWithOrder({ TimeConfirmation: [time] });
    // Offline, the change waits on the device while the office approves the same time in the
    // cloud.
    app.device.goOffline();
    await change('old');
    const { records } = app.device.cloud;
    records.put('TimeConfirmation', {
      ...time,
      Duration: '40',
      ChangeControl: { UserId: ADA, Status: 'APPROVED' },
    });
    app.device.goOnline();
    await app.sync();
    // The 40 minutes of the office win over both the correction to 120 and the deletion. The
    // conflict doesn't count as a failed sync either.
    expect(summary(await stored())).toEqual([`${ADA} 40`]);
    expect(app.store.getState().appError.syncError).toBe(false);
  },
);

it('offers the time up to the moment in which a colleague has ended the order', async () => {
  app = await startWithOrder();
  const { dispatch, getState } = app.store;
  const [start, end] = [at('05 08:00'), at('05 09:00')];
  await dispatch.time.startTime(MobileStatuses.IN_PROGRESS);
  await save([await timerChangeOf({ ...(getState().time as Timer), timestamp: start })]);
  const offers = new Set<number | undefined>();
  registerBookingOffer(() => offers.add(getState().time.endedAt));
  app.device.cloud.records.put('Status', {
    StatusId: 'pump-ada',
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    MobileStatus: 'FINISHED',
    ChangeControl: { UserId: BOB, TimeStamp: end },
  });
  await app.sync();
  // The timer keeps its start after the offer. It is emptied only when the user books or discards
  // the time.
  expect([...offers, getState().time.timestamp]).toEqual([end, start]);

  const capture: Booking = { ...repair, Type: '', Date: start, capturedUntil: end };
  await dispatch.timeConfirmations.addTimeConfirmation({ ...capture, Users: [{ Email: ADA }] });
  await app.sync();
  // The second sync brings the same finished status, but must not offer the time again.
  expect([summary(await stored()), getState().time, ...offers]).toEqual([[`${ADA} 60`], {}, end]);
});

/**
 * A change control as the office leaves it after rejecting a time.
 */
const sent = { ChangeControl: { Source: 'BAC', TimeStamp: 1, Status: 'REJECTED', UserId: BOB } };
const own = {
  OrderId: 'pump',
  WorkOrderSchedulingAssignmentId: 'pump-ada',
  UserId: ADA,
  Unit: 'MIN',
  ActivityType: '1',
};

it('changes what the form shows, and nothing else', async () => {
  // The person and the tool differ from those the app would fill in, which shows whether a
  // correction leaves them alone.
  const held: Time = {
    ...own,
    ...sent,
    TimeConfirmationId: 'old',
    UserId: 'gone@example.com',
    ToolId: 'gone',
    IsFinal: true,
    Text: 'Wet',
    ExtensionFieldOne: ['red'],
    ExtensionFieldTwo: ['big'],
    ExtensionFieldThree: ['old'],
  };
  app = await startWithOrder({ TimeConfirmation: [held] });
  const { timeConfirmations } = app.store.dispatch;
  const change: Booking = {
    ...repair,
    TimeConfirmationId: 'old',
    extensions: { ExtensionFieldOne: ['blue'], ExtensionFieldTwo: '' },
  };
  // The id stays the same, so the record was corrected and no new one was added, although `repair`
  // lists two people.
  expect(await timeConfirmations.addTimeConfirmation(change)).toEqual(['old']);
  // A field that the form left empty is cleared: the text becomes empty and the second extension
  // null. The third one wasn't part of the change and stays. The rejected time is back at
  // `CREATED`, so it can be released again.
  expect(await stored()).toMatchObject([
    {
      ...held,
      Text: '',
      ExtensionFieldOne: ['blue'],
      ExtensionFieldTwo: null,
      Duration: '120',
      ChangeControl: { Source: 'MOB', Status: 'CREATED' },
    },
  ]);
  expect(told()).toEqual(['changed']);

  // The office has approved it meanwhile.
  await Api.patch('TimeConfirmation', { ...held, ChangeControl: { Status: 'APPROVED' } }, 'old');
  // An approved time can be neither corrected nor deleted, and the record stays as the office left
  // it.
  await expect(timeConfirmations.addTimeConfirmation(change)).rejects.toThrow();
  await expect(timeConfirmations.deleteTimeConfirmation('old')).rejects.toThrow();
  expect(await stored()).toMatchObject([{ Text: 'Wet', ChangeControl: { Status: 'APPROVED' } }]);
});

it('keeps the day and the times of a booking whose comment changes', async () => {
  const { TIME_FIELD_DROPDOWN, TIME_FIELD_RANGE } = TimeConfirmationField;
  // The first one ends at midnight. The second one was made in a time zone where the day begins an hour earlier.
  const times = [
    { Type: TIME_FIELD_RANGE, StartDate: at('05 22:00'), EndDate: at('05 23:59:59.999'), Duration: '119' },
    { Type: TIME_FIELD_DROPDOWN, StartDate: at('05 23:00'), EndDate: at('05 23:00') + 1, Duration: '90' },
  ];
  // `Type` isn't a field of the record. It is taken out and used as the id, by which the loop
  // below finds each time again.
  const held = times.map(({ Type, ...time }) => ({
    ...own,
    ...time,
    TimeConfirmationId: Type,
    TimeZone: { Offset: '+2', Zone: 'EET' },
  }));
  app = await startWithOrder({ TimeConfirmation: held });
  const { addTimeConfirmation } = app.store.dispatch.timeConfirmations;
  for (const time of times)
    await addTimeConfirmation({
      ...time,
      TimeConfirmationId: time.Type,
      ActivityType: '1',
      Date: time.StartDate,
      Text: 'Wet',
    });
  expect(await stored()).toMatchObject(held.map(time => ({ ...time, Text: 'Wet' })));
});

// The last column is the stored amount and unit. The number stays 12 in each case. The unit
// follows the activity if the device knows it, and otherwise stays as it was.
it.each<[string, Time, stored: string]>([
  ['kilometres that name a unit of their own', { ActivityType: '4', Unit: 'KM' }, '12 MIN'],
  ['kilometres that name hours', { ActivityType: '4', Unit: 'H' }, '12 MIN'],
  ['kilometres whose activity has left the device', { ActivityType: '9', Unit: 'KM' }, '12 KM'],
  ['an amount whose activity has left the device', { ActivityType: 'DETOUR', Unit: 'KM' }, '12 KM'],
])('keeps %s if the comment changes', async (_, time, expected) => {
  // An end one millisecond after the start stands for an amount on that day without clock times.
  const held = { ...own, StartDate: at('05 00:00'), EndDate: at('05 00:00') + 1, Duration: '12', ...time };
  app = await startWithOrder({
    ActivityType: [{ ActivityTypeId: '4' }],
    TimeConfirmation: [{ ...held, TimeConfirmationId: 'old' }],
  });
  await app.store.dispatch.timeConfirmations.addTimeConfirmation({
    TimeConfirmationId: 'old',
    ActivityType: held.ActivityType ?? '',
    Type: '',
    Date: held.StartDate,
    Text: 'Wet',
  });
  expect((await stored()).map(({ Duration, Unit }) => `${Duration} ${Unit}`)).toEqual([expected]);
});

test('an order shows its times by day, and reports them by person and task', async () => {
  const time = (TimeConfirmationId: string, start: string, more: Time): Time => ({
    ...own,
    TimeConfirmationId,
    StartDate: at(start),
    Duration: '60',
    ...more,
  });
  // The last two records test the filters: one belongs to a tool, the other to another assignment
  // and must not appear in either list.
  app = await startWithOrder({
    TimeConfirmation: [
      time('train', '05 07:00', { ActivityType: 'TRAINING' }),
      time('post', '05 08:00', { ActivityType: '10' }),
      time('work', '05 09:00', { ActivityType: '1' }),
      time('far', '05 10:00', { Unit: 'KM', ActivityType: '4', UserId: BOB, TaskId: 'pump-0020' }),
      time('later', '11 08:00', {}),
      time('lift', '12 08:00', { ToolId: 'lift' }),
      time('other', '12 08:00', { WorkOrderSchedulingAssignmentId: 'lamp-ada' }),
    ],
  });
  const { dispatch, getState } = app.store;
  const show = (isTool: boolean) =>
    selectTimeConfirmationsSections(getState(), isTool).map(({ title, total, data }) => [
      title,
      total,
      ...data.map(({ TimeConfirmationId }) => TimeConfirmationId),
    ]);
  // Nothing is shown until the times of the order have been loaded.
  expect([show(false), selectHasTimeConfirmations(getState())]).toEqual([[], false]);
  await dispatch.timeConfirmations.getTimeConfirmations();
  expect(show(true)).toEqual([['12/03/2026', 60, 'lift']]);
  // The newest day comes first, and within a day the times follow their start. The total is 180
  // and not 240, as the kilometres of `far` don't count as minutes.
  expect(show(false)).toEqual([
    ['11/03/2026', 60, 'later'],
    ['05/03/2026', 180, 'train', 'post', 'work', 'far'],
  ]);
  // The report is nested by day, person and task, with an empty key for times without a task. Here
  // the order isn't that of the start: `work` began last and comes first.
  const day = selectTimeConfirmation(getState(), false).get('05/03/2026');
  expect(
    day
      ?.get(ADA)
      ?.get('')
      ?.map(({ TimeConfirmationId }) => TimeConfirmationId),
  ).toEqual(['work', 'post', 'train']);
  expect(day?.get(BOB)?.get('pump-0020')).toHaveLength(1);

  expect(selectHasTimeConfirmations(getState())).toBe(true);
  // Loaded times must not be shown to another user, so they are gone once the user changes.
  dispatch.app.setUser({ Email: 'a@example.com' });
  expect(selectHasTimeConfirmations(getState())).toBe(false);
});
