/*
 * Runs the working timer through the store's effects and checks both places that hold it, the
 * slice and the host's variable "timer". Each test starts its own app and selects the pump's
 * assignment, since a new timer takes its order and assignment from that selection. The two copies
 * agree while the device works. After a restart only the stored one is left, until a sync takes it
 * up.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { GlobalContext } from '~/core/globalContext';
import { ActivityTypes, MobileStatuses } from '~/schema';
import { startApp } from '~tests/app';
import { selectIsCurrentWorkingTime } from './time';

const stored = () => GlobalContext.read('timer');
const getTime = () => app.store.getState().time;

let app: Awaited<ReturnType<typeof startApp>>;

/** What a reload brings, and the order that the technician opens then. */
function reload() {
  const { orders, workOrderSchedulingAssignment } = app.store.dispatch;
  orders.setOrders({ pump: { OrderId: 'pump', ExternalId: '4711' }, lift: { OrderId: 'lift' } });
  workOrderSchedulingAssignment.setAssignments({
    'pump-1': { OrderId: 'pump' },
    'lift-1': { OrderId: 'lift' },
  });
  orders.setSelectedId('pump');
  workOrderSchedulingAssignment.setSelectedId('pump-1');
}

beforeEach(async () => {
  app = await startApp();
  reload();
});
afterEach(() => app.stop());

it('runs for one activity at a time, from start to stop', async () => {
  const { time } = app.store.dispatch;
  expect(selectIsCurrentWorkingTime(app.store.getState())).toBe(false);
  // These statuses have no entry in `activityTypes`, so `startTime` answers before it syncs or
  // stores anything.
  for (const status of [MobileStatuses.OPEN, MobileStatuses.PAUSED, MobileStatuses.FINISHED])
    expect(await time.startTime(status)).toBe(false);
  expect(await stored()).toBeUndefined();

  // Both calls find the slice empty and wait for `syncTime`. The first to go on fills the slice
  // right after its second check, so the other finds a timestamp there and answers false.
  const starts = [MobileStatuses.TRAVEL_TO, MobileStatuses.IN_PROGRESS].map(time.startTime);
  expect(await Promise.all(starts)).toEqual([true, false]);
  expect(getTime()).toEqual({
    status: MobileStatuses.TRAVEL_TO,
    activityType: ActivityTypes.TRAVEL_TO,
    timestamp: expect.any(Number),
    userId: 'ada@example.com',
    orderId: 'pump',
    externalId: '4711',
    wosaId: 'pump-1',
  });
  expect(await stored()).toEqual(getTime());
  expect(selectIsCurrentWorkingTime(app.store.getState())).toBe(true);

  await time.stopTime();
  expect([getTime(), await stored()]).toEqual([{}, undefined]);
});

it('runs on over a restart, even if the next activity is begun before the stored one is read', async () => {
  await app.store.dispatch.time.startTime(MobileStatuses.IN_PROGRESS);
  const running = getTime();
  await app.restart();
  expect(getTime()).toEqual({});
  reload();
  // `startTime` syncs first, which takes up the stored timer, so its second check refuses the new
  // activity.
  expect(await app.store.dispatch.time.startTime(MobileStatuses.TRAVEL_BACK)).toBe(false);
  expect(getTime()).toEqual(running);
});

// A missing order ends the timer only if orders and assignments both have entries and no error is
// known. With `{ lift: {} }` the pump counts as gone, with `{}` nothing is concluded.
it.each<[string, () => void, boolean]>([
  ['finished', () => app.store.dispatch.status.setStatus({ 'pump-1': { MobileStatus: 'FINISHED' } }), false],
  ['gone', () => app.store.dispatch.orders.setOrders({ lift: {} }), false],
  ['not to be read, like all others', () => app.store.dispatch.orders.setOrders({}), true],
  [
    'missing after a failed sync',
    () => {
      app.store.dispatch.orders.setOrders({ lift: {} });
      app.store.dispatch.appError.setSyncError(true);
    },
    true,
  ],
])('after a reload in which its order is %s', async (_, change, runsOn) => {
  await app.store.dispatch.time.startTime(MobileStatuses.IN_PROGRESS);
  const running = getTime();
  change();
  // The answer means that a usable timer was stored, not that it still runs.
  expect(await app.store.dispatch.time.syncTime()).toBe(true);
  expect(getTime()).toEqual(runsOn ? running : {});
  expect(await stored()).toEqual(runsOn ? running : undefined);
});

it('says so when the device could not note that it runs, or that it has ended', async () => {
  const { time } = app.store.dispatch;
  app.device.broken.add('setGlobalContextData').add('deleteGlobalContextData');
  expect(await time.startTime(MobileStatuses.IN_PROGRESS)).toBe(true);
  // `stopTime` clears the stored timer before the slice, so its failure leaves the timer running
  // in the store.
  await expect(time.stopTime()).rejects.toThrow();
  expect(app.reports.map(({ kind }) => kind)).toEqual(['error', 'error']);
  expect(selectIsCurrentWorkingTime(app.store.getState())).toBe(true);
});
