/*
 * Runs the user's own time form and the capture modal in a browser and compares what they show
 * with what is stored. `start` must come first in each test: it fills the shared `app`, which the
 * test uses and `afterEach` stops. The helpers find fields by their accessible names, which
 * include the current value, such as "From 08:00". After saving, the stored times are read through
 * `Api`.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Api } from '~/core/api';
import { setSelection } from '~/models/orders/selection';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute, type RecordOf, TimeConfirmationField } from '~/schema';
import { startWithOrder } from '~tests/order';
import { getRoute, showScreens } from '~tests/showScreens';
import { OwnTimeScreen } from './OwnTimeScreen';
import { TimeCaptureModal } from './TimeCaptureModal';

type Time = RecordOf<'TimeConfirmation'>;

const { TIMES, TIME_CAPTURE_MODAL, TIME_CONFIRMATION_EDIT_FORM } = ERoute;
const { TIME_FIELD_DROPDOWN, TIME_FIELD_RANGE } = TimeConfirmationField;

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(async () => {
  // Real time returns before the app stops, also when a test has failed with a fake date.
  vi.useRealTimers();
  await app.stop();
});

/**
 * Takes a day and time in March 2026, so `at('05 08:00')` is 8:00 on the 5th. Without a zone the
 * text is read as local time, like the times in the form.
 */
const at = (text: string) => new Date(`2026-03-${text.replace(' ', 'T')}`).getTime();

const split = { OrderId: 'pump', GroupId: 'pump', IsSplit: true };

/** Opens an empty screen. The settings of the orders tell how the amount of each activity is entered. */
async function start(times: Time[] = []) {
  // Activity 1 is entered with a start and an end, activity 5 as an amount. The tests therefore
  // use "From" and "Till" for the one and a duration such as "01:30" for the other.
  const Types = [
    { Key: '1', Type: TIME_FIELD_RANGE },
    { Key: '5', Type: TIME_FIELD_DROPDOWN },
  ];
  app = await startWithOrder({
    MobileSettings: [
      {
        MobileSettingsId: 'all',
        Organizations: ['north'],
        AutoTimeConfirmationCreation: { IsEditable: true },
      },
    ],
    WorkOrderSettings: [
      {
        WorkOrderSettingsId: 'repairs',
        Organizations: ['north'],
        RelevantOrderTypes: ['REPAIR'],
        TimeConfirmation: { Types },
      },
    ],
    ActivityType: Types.map(({ Key }) => ({
      ActivityTypeId: Key,
      Descriptions: [{ Language: 'EN', Text: `Activity ${Key}` }],
      Unit: 'MIN',
      IsActive: true,
      IsGlobal: true,
    })),
    // The colleague's part comes first.
    WorkOrderSchedulingAssignment: [
      { WorkOrderSchedulingAssignmentId: '1', UserId: 'bob@example.com', TaskIds: ['pump-0070'], ...split },
      {
        WorkOrderSchedulingAssignmentId: 'pump-ada',
        UserId: 'ada@example.com',
        TaskIds: ['pump-0010'],
        ...split,
      },
    ],
    TimeConfirmation: times,
  });
  await showScreens(app.store, TIMES, {
    [TIME_CONFIRMATION_EDIT_FORM]: OwnTimeScreen,
    [TIME_CAPTURE_MODAL]: TimeCaptureModal,
  });
}

const field = (name: string) => page.getByRole('combobox', { name });

/**
 * Picking an hour also sets the minutes to 00: "09" turns 11:10 into 09:00. Tests that pick again
 * must use the new name.
 */
async function pick(name: string, hour: string) {
  await field(name).click();
  await page.getByRole('listbox', { name: 'Hours' }).getByRole('option', { name: hour }).click();
  await userEvent.keyboard('{Escape}');
}

async function choose(name: string, option: string) {
  // As names include values, "Work Order" can match the type field, once that is chosen, as well
  // as the order field. The last match is the one further down.
  await field(name).last().click();
  await page.getByRole('option', { name: option }).click();
}

async function save() {
  await page.getByRole('button', { name: 'Save' }).click();
  // The form returns to the list of times after saving. Waiting for that ensures that the records
  // aren't read too early.
  await expect.poll(getRoute).toBe(TIMES);
}

test('a rejected time is corrected after its order has left the device', async () => {
  const rejected = {
    OrderId: 'gone',
    WorkOrderSchedulingAssignmentId: 'gone-ada',
    UserId: 'ada@example.com',
    Unit: 'MIN',
    ChangeControl: { Status: 'REJECTED', TimeStamp: 1, UserId: 'ada@example.com' },
  };
  const [work, rest] = [at('05 08:00'), at('05 00:00')];
  await start([
    {
      ...rejected,
      TimeConfirmationId: 'work',
      ActivityType: '1',
      StartDate: work,
      EndDate: at('05 10:00'),
      Duration: '120',
    },
    {
      ...rejected,
      TimeConfirmationId: 'rest',
      ActivityType: '5',
      StartDate: rest,
      EndDate: rest + 1,
      Duration: '90',
    },
  ]);
  // "My times" has no open order.
  setSelection();
  await app.store.dispatch.times.getTimeRange(work);

  navigationRef.navigate(TIME_CONFIRMATION_EDIT_FORM, { timeId: 'work' });
  await expect.element(field('From 08:00')).toBeVisible();
  await pick('Till 10:00', '09');
  await save();
  navigationRef.navigate(TIME_CONFIRMATION_EDIT_FORM, { timeId: 'rest' });
  await pick('01:30', '02');
  await save();
  // From 08:00 to 09:00 makes 60 minutes. For the other activity just the amount changes, from 90
  // to 120 minutes, while its start and its end one millisecond later stay as they were. Both
  // edits work although no order 'gone' is on the device.
  expect(Object.fromEntries((await Api.get('TimeConfirmation')) ?? [])).toMatchObject({
    work: { StartDate: work, EndDate: at('05 09:00'), Duration: '60', OrderId: 'gone' },
    rest: { StartDate: rest, EndDate: rest + 1, Duration: '120' },
  });
});

test("a time is booked on the user's part of the chosen order, which nothing selects", async () => {
  await start();
  setSelection();
  navigationRef.navigate(TIME_CONFIRMATION_EDIT_FORM, { date: at('05 12:00') });
  await choose('Type', 'Work Order');
  await choose('Work Order', 'Mend the pump');
  await choose('Activity Types', 'Activity 1');
  await pick('From', '08');
  await pick('Till', '10');
  // Choosing an order in the form must not select it in the store. The booking still has to find
  // Ada's assignment and task, although the colleague's assignment comes first.
  expect(app.store.getState().orders.selectedId).toBe('');
  await save();
  expect([...((await Api.get('TimeConfirmation'))?.values() ?? [])]).toMatchObject([
    { OrderId: 'pump', WorkOrderSchedulingAssignmentId: 'pump-ada', TaskId: 'pump-0010', Duration: '120' },
  ]);
});

// Each row gives the start of the timer, the time at which the form opens, the hours picked, the
// fields then shown, the stored times with their minutes and, in some, an end from elsewhere. A
// time over midnight becomes two records. From 16:00 to 16:00 the first ends at 23:59:59.999 and
// counts 479 full minutes, the second counts 960. If the clock was set back behind the start, both
// times become the current minute, and the empty span is booked as 1 minute.
test.each<
  [
    string,
    since: string,
    now: string,
    changes: [string, string][],
    shown: string[],
    [string, string, string][],
    endedAt?: string,
  ]
>([
  [
    'corrected the next evening',
    '04 16:00',
    '05 18:00',
    [['Till 05/03/2026 16:00', '17']],
    ['Date 04/03/2026', 'From 16:00', 'Till 17:00'],
    [['04 16:00', '04 17:00', '60']],
  ],
  [
    'corrected the next morning',
    '04 16:00',
    '05 08:00',
    [['Till 05/03/2026 08:00', '17']],
    ['Date 04/03/2026', 'From 16:00', 'Till 17:00'],
    [['04 16:00', '04 17:00', '60']],
  ],
  [
    'not corrected',
    '04 16:00',
    '05 18:00',
    [],
    ['Date 04/03/2026', 'From 16:00', 'Till 05/03/2026 16:00'],
    [
      ['04 16:00', '04 23:59:59.999', '479'],
      ['05 00:00', '05 16:00', '960'],
    ],
  ],
  [
    'that was started too late, after midnight',
    '05 00:10',
    '05 01:00',
    [['From 00:10', '23']],
    ['Date 04/03/2026', 'From 23:00', 'Till 05/03/2026 01:00'],
    [
      ['04 23:00', '04 23:59:59.999', '59'],
      ['05 00:00', '05 01:00', '60'],
    ],
  ],
  [
    'after the clock was set back',
    '05 12:00',
    '05 09:20:30',
    [],
    ['Date 05/03/2026', 'From 09:20', 'Till 09:20'],
    [['05 09:20', '05 09:20', '1']],
  ],
  [
    'corrected after the clock was set back',
    '05 12:00',
    '05 09:20:30',
    [['From 09:20', '08']],
    ['Date 05/03/2026', 'From 08:00', 'Till 09:20'],
    [['05 08:00', '05 09:20', '80']],
  ],
  [
    'that has ended elsewhere, after the clock was set back',
    '05 12:00',
    '01 08:00',
    [],
    ['Date 05/03/2026', 'From 12:00', 'Till 14:00'],
    [['05 12:00', '05 14:00', '120']],
    '05 14:00',
  ],
  [
    'that has ended elsewhere, with an end that was before the start at first',
    '05 09:20',
    '07 08:00',
    [
      ['Till 11:10', '09'],
      ['Till 09:00', '10'],
    ],
    ['Date 05/03/2026', 'From 09:20', 'Till 10:00'],
    [['05 09:20', '05 10:00', '40']],
    '05 11:10',
  ],
])('a timer is booked as the form shows it: %s', async (_, since, now, changes, shown, booked, end) => {
  await start();
  // Just `Date` is faked. Faking the timers too would stall the polling and waiting of the test.
  // The date is set before `startTime`, so that the timer starts at `since`.
  vi.useFakeTimers({ now: at(since), toFake: ['Date'] });
  const { setTime, startTime } = app.store.dispatch.time;
  await startTime('IN_PROGRESS');
  // Puts an end into the running timer, as if it had been stopped on another device. The form then
  // uses this end and not the current time.
  if (end) setTime({ ...app.store.getState().time, endedAt: at(end) });
  vi.setSystemTime(at(now));
  navigationRef.navigate(TIME_CAPTURE_MODAL, {});
  // The changes run in order, since one can depend on the name that the previous one has produced:
  // "Till 09:00" exists after 11:10 has been changed.
  for (const [name, hour] of changes) await pick(name, hour);
  for (const text of shown) await expect.element(field(text)).toBeVisible();
  await save();
  const times = [...((await Api.get('TimeConfirmation'))?.values() ?? [])];
  // Compares the complete list, so a surplus record or a missing half of a split time fails the
  // test.
  expect(times.map(({ StartDate, EndDate, Duration }) => [StartDate, EndDate, Duration])).toEqual(
    booked.map(([start, end, Duration]) => [at(start), at(end), Duration]),
  );
});
