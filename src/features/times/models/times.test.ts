/*
 * Runs the effects and selectors of "My times" against a started app with a simulated device and
 * cloud. Each test hands its bookings to `start`, which also sets up the approval, the role and
 * two activities, and loads the months around 15 March. A test then chooses days, since the list,
 * the gaps and the totals stay empty without them, and checks what the selectors or the cloud hold
 * after each effect.
 */
import { afterEach, expect, it } from 'vitest';
import {
  ActivityTypes,
  EPERMISSION_LEVEL,
  type RecordOf,
  TimeConfirmationField,
  UnitsOfWork,
} from '~/schema';
import { startWithOrder } from '~tests/order';
import {
  selectCanRelease,
  selectOverlappingTimes,
  selectRangeData,
  selectTime,
  selectTimeGaps,
  selectTimes,
  selectTimesSections,
  selectTotalTimes,
} from './times';

type Time = RecordOf<'TimeConfirmation'>;

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const { TIME_FIELD_RANGE, TIME_FIELD_NUMBER } = TimeConfirmationField;
/**
 * Without an offset the text is read as local time, so "03-10 08:00" is eight in the morning
 * wherever the test runs.
 */
const at = (text: string) => new Date(`2026-${text.replace(' ', 'T')}`).getTime();

/** A time of two hours. */
const time = (TimeConfirmationId: string, start: string, more: Time = {}): Time => ({
  TimeConfirmationId,
  UserId: 'ada@example.com',
  ActivityType: '1',
  StartDate: at(start),
  EndDate: at(start) + 120 * 60_000,
  Duration: '120',
  Unit: UnitsOfWork.MIN,
  ChangeControl: { Source: 'BAC', TimeStamp: 1, Status: 'CREATED' },
  ...more,
});
/**
 * Replaces the whole `ChangeControl` of `time`, as the spread there is shallow. Source and time
 * stamp are therefore repeated.
 */
const status = (Status: string): Time => ({ ChangeControl: { Source: 'BAC', TimeStamp: 1, Status } });

const ids = (times: Time[]) => times.map(({ TimeConfirmationId }) => TimeConfirmationId);

async function start(times: Time[]) {
  app = await startWithOrder({
    GlobalSettings: [{ GlobalSettingsId: 'all', IsTcApprovalEnabled: true }],
    RoleAssignment: [
      {
        RoleAssignmentId: 'staff',
        Type: 'MOBILE',
        Permissions: [{ Name: 'TIMES', Level: EPERMISSION_LEVEL.WRITE }],
      },
    ],
    ActivityType: [
      { ActivityTypeId: '1', Format: TIME_FIELD_RANGE, HasCollisionCheck: true },
      { ActivityTypeId: 'KM', Format: TIME_FIELD_NUMBER, Unit: 'KM' },
    ],
    TimeConfirmation: times,
  });
  const { dispatch, getState } = app.store;
  // The approval setting isn't enough for `selectCanRelease`: the user also needs a role with
  // write access to times.
  dispatch.app.setUser({ ...getState().app.user, Roles: [{ RoleAssignmentId: 'staff' }] });
  // Loads from the start of 15 February to the end of 15 April. No days are chosen yet.
  await dispatch.times.getTimeRange(at('03-15 12:00'));
  return app.store;
}

it('loads two months of own times, and those of the chosen days', async () => {
  const { dispatch, getState } = await start([
    time('end', '04-15 22:00'),
    time('start', '02-15 00:00'),
    time('early', '02-14 23:59'),
    time('late', '04-16 00:00'),
    time('far', '06-15 08:00'),
    time('lift', '03-15 08:00', { ToolId: 'lift' }),
    time('bob', '03-15 08:00', { UserId: 'bob@example.com' }),
  ]);
  expect(ids(selectRangeData(getState()))).toEqual(['start', 'end']);
  dispatch.times.setDays({ start: at('02-15 09:00'), end: at('02-15 09:00') });
  // Choosing days doesn't load anything by itself. This load covers 15 May to 15 July, but is
  // widened back to the chosen 15 February, so `late` in between comes along and `early` is still
  // a minute too soon.
  await dispatch.times.getTimeRange(at('06-15 12:00'));
  expect(ids(selectRangeData(getState()))).toEqual(['start', 'end', 'late', 'far']);
  expect(ids(selectTimes(getState()))).toEqual(['start']);
});

it('finds a gap only after the last end before it', async () => {
  const { dispatch, getState } = await start([
    time('long', '03-10 08:00'),
    time('short', '03-10 08:30', { EndDate: at('03-10 09:00') }),
    time('late', '03-10 11:00'),
  ]);
  dispatch.times.setDays({ start: at('03-10 12:00'), end: at('03-10 12:00') });
  // `long` ends at 10:00 and `short` at 9:00, so the gap before 11:00 lasts 60 minutes, not 120.
  // It is stored under `short`, the last time before it in the list.
  expect(selectTimeGaps(getState())).toEqual({ short: 60 });
});

it.each<[string, Time]>([
  ['a night', { ActivityType: ActivityTypes.OVER_NIGHT }],
  ["a night of the customer's own kind", { IsOverNight: true }],
  ['a distance', { ActivityType: 'KM', Unit: 'KM' }],
  ['a distance whose activity has left the device', { ActivityType: ActivityTypes.DRIVEN_TO }],
  ['a distance of an order that is gone', { ActivityType: 'KM', Unit: 'KM', OrderId: 'gone' }],
])('finds the gaps between times if the office has given an end to %s', async (_, more) => {
  // If this end at 7:00 the next morning counted, it would cover the hour between `first` and
  // `last`, and that gap would be lost.
  const { dispatch, getState } = await start([
    time('other', '03-10 08:00', { EndDate: at('03-11 07:00'), ...more }),
    time('first', '03-10 08:00'),
    time('last', '03-10 11:00'),
    time('next', '03-11 08:00'),
  ]);
  dispatch.times.setDays({ start: at('03-10 12:00'), end: at('03-11 12:00') });
  expect(selectTimeGaps(getState())).toEqual({ first: 60 });
});

it('reviews the chosen days and releases only these', async () => {
  const { dispatch, getState } = await start([
    time('one', '03-10 08:00'),
    time('two', '03-10 09:00'),
    time('three', '03-10 11:30', { IsNonWorkOrderTime: true }),
    time('drive', '03-10 00:00', { ActivityType: 'KM', Unit: 'KM', Duration: '12' }),
    time('sent', '03-11 08:00', status('APPROVED')),
    time('next', '03-12 08:00'),
  ]);
  expect(selectTimes(getState())).toEqual([]);
  dispatch.times.setDays({ start: at('03-10 12:00'), end: at('03-11 00:00') });
  expect(selectTimesSections(getState()).map(({ key, data }) => [key, ...ids(data)])).toEqual([
    ['2026-03-10', 'drive', 'one', 'two', 'three'],
    ['2026-03-11', 'sent'],
  ]);
  // `one` and `two` share the hour from 9:00. The gap runs from the end of `two` at 11:00 to
  // 11:30. Work is `one`, `two` and `sent` with two hours each; the 12 kilometres of `drive` add
  // nothing.
  expect(selectOverlappingTimes(getState())).toEqual({ one: true, two: true });
  expect(selectTimeGaps(getState())).toEqual({ two: 30 });
  expect(selectTotalTimes(getState())).toEqual({ work: '6h 0min', other: '2h 0min' });
  expect(selectCanRelease(getState())).toBe(true);

  const inCloud = () =>
    Object.fromEntries(
      app.device.cloud.records
        .list('TimeConfirmation')
        .map(({ TimeConfirmationId, ChangeControl }) => [TimeConfirmationId, ChangeControl?.Status]),
    );
  // While the upload fails, the release must reject and tell the user, and the cloud must keep the
  // old status.
  app.device.broken.add('insertOrUpdateBusinessObject');
  await expect(dispatch.times.releaseTimes()).rejects.toThrow();
  expect([app.reports.at(-1)?.kind, inCloud().one]).toEqual(['error', 'CREATED']);
  app.device.broken.clear();

  // The office has approved one that the list still shows as new.
  app.device.cloud.records.put('TimeConfirmation', time('two', '03-10 09:00', status('APPROVED')));
  await dispatch.app.syncApp();
  // The release starts from the listed times, where `two` is still new, but checks the stored
  // record again before it changes the status. So the approval survives. `next` lies outside the
  // chosen days and stays as it was.
  await dispatch.times.releaseTimes();
  const [RELEASED, APPROVED, CREATED] = ['RELEASED', 'APPROVED', 'CREATED'];
  expect(inCloud()).toEqual({
    one: RELEASED,
    two: APPROVED,
    three: RELEASED,
    drive: RELEASED,
    sent: APPROVED,
    next: CREATED,
  });
  expect(selectTimes(getState()).map(({ ChangeControl }) => ChangeControl?.Status)).not.toContain(CREATED);
});

it('books time outside of orders, and corrects what was rejected', async () => {
  const { dispatch, getState } = await start([
    time('old', '03-10 08:00', { OrderId: 'pump', ...status('REJECTED') }),
  ]);
  const entry = {
    ActivityType: '1',
    Type: TIME_FIELD_RANGE,
    Date: at('03-10 12:00'),
    StartDate: at('03-10 10:00'),
    EndDate: at('03-10 11:00'),
  };
  // Without an id this creates a booking, and without an assignment it belongs to no order.
  await dispatch.times.updateTime(entry);
  await dispatch.times.updateTime({
    ...entry,
    TimeConfirmationId: 'old',
    StartDate: at('03-10 09:00'),
  });
  // Both writes have loaded the times again. `old` now starts at 9:00, before the new one at
  // 10:00. It keeps its order, and its status goes from rejected back to created, so it can be
  // released again.
  const [old, own] = selectRangeData(getState());
  expect([own, old]).toMatchObject([
    {
      Duration: '60',
      OrderId: '',
      ObjectType: '',
      IsNonWorkOrderTime: true,
      OrganizationId: 'north',
      UserId: 'ada@example.com',
    },
    { Duration: '120', OrderId: 'pump', ChangeControl: { Status: 'CREATED' } },
  ]);
  dispatch.times.setSelectedId('old');
  expect(selectTime(getState())).toEqual(old);
  await dispatch.times.deleteTime('old');
  expect(ids(selectRangeData(getState()))).toEqual([own?.TimeConfirmationId]);
});
