/*
 * Drives the timer through the store of an app that is started anew for each test, and compares
 * the `time` slice with the host's variable "timer". The two have to agree once a start or stop is
 * through; they differ after a restart, when the slice is empty until a sync reads the variable.
 * `reload` has to come first, as a start takes its order and assignment from the selection.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { GlobalContext } from '~/core/globalContext';
import { ActivityTypes, MobileStatuses } from '~/schema';
import { startApp } from '~tests/app';
import { selectIsCurrentWorkingTime } from './time';

const stored = () => GlobalContext.read('timer');
const getTime = () => app.store.getState().time;

let app: Awaited<ReturnType<typeof startApp>>;

/** Fills the store as a reload does, and opens an order. */
function reload() {
  const { orders, workOrderSchedulingAssignment } = app.store.dispatch;
  orders.setOrders({ pump: { OrderId: 'pump', ExternalId: '4711' }, lift: { OrderId: 'lift' } });
  workOrderSchedulingAssignment.setAssignments({
    'pump-1': { OrderId: 'pump' },
    'lift-1': { OrderId: 'lift' },
  });
  // A start reads the selected assignment and finds the order through it: 'pump-1' leads to 'pump'
  // and so to the external ID '4711'.
  orders.setSelectedId('pump');
  workOrderSchedulingAssignment.setSelectedId('pump-1');
}

beforeEach(async () => {
  app = await startApp();
  reload();
});
afterEach(() => app.stop());

it('measures one activity at a time, from start to stop', async () => {
  const { time } = app.store.dispatch;
  expect(selectIsCurrentWorkingTime(app.store.getState())).toBe(false);
  for (const status of [MobileStatuses.OPEN, MobileStatuses.PAUSED, MobileStatuses.FINISHED])
    expect(await time.startTime(status)).toBe(false);
  expect(await stored()).toBeUndefined();

  // Both starts are called before either is awaited. They take turns, so the second finds the
  // timestamp of the first and answers false.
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

it('continues after a restart, even if the next activity is started before the stored timer is read', async () => {
  await app.store.dispatch.time.startTime(MobileStatuses.IN_PROGRESS);
  const running = getTime();
  await app.restart();
  expect(getTime()).toEqual({});
  reload();
  // The slice is empty here, so the start first syncs, which brings back the stored timer, and
  // then refuses to replace it.
  expect(await app.store.dispatch.time.startTime(MobileStatuses.TRAVEL_BACK)).toBe(false);
  expect(getTime()).toEqual(running);
});

it.each<[string, () => void, boolean]>([
  ['finished', () => app.store.dispatch.status.setStatus({ 'pump-1': { MobileStatus: 'FINISHED' } }), false],
  ['gone', () => app.store.dispatch.orders.setOrders({ lift: {} }), false],
  ['missing because no order could be read', () => app.store.dispatch.orders.setOrders({}), true],
  [
    'missing after a failed sync',
    () => {
      // One order has to remain. With the sync error unset this would be the case 'gone', and the
      // timer would end.
      app.store.dispatch.orders.setOrders({ lift: {} });
      app.store.dispatch.appError.setSyncError(true);
    },
    true,
  ],
])('continues or ends after a reload in which its order is %s', async (_, change, runsOn) => {
  await app.store.dispatch.time.startTime(MobileStatuses.IN_PROGRESS);
  const running = getTime();
  change();
  // The answer only tells that a usable timer was stored, so it is true even if this sync ends it.
  expect(await app.store.dispatch.time.syncTime()).toBe(true);
  expect(getTime()).toEqual(runsOn ? running : {});
  expect(await stored()).toEqual(runsOn ? running : undefined);
});

it('ends with the pause of its order, even if a reload reads it meanwhile', async () => {
  const { status, time } = app.store.dispatch;
  await time.startTime(MobileStatuses.IN_PROGRESS);
  // Moves the timer to `interrupted`, while the variable still holds it as running. A sync that
  // finds `interrupted` leaves the slice alone.
  await time.holdTime();
  let isStored = false;
  const change = status.storeStatus({ id: 'pump-1', status: 'PAUSED' }).finally(() => {
    isStored = true;
  });
  const reloads: Promise<unknown>[] = [];
  // Starts another sync in each round of the event loop until the status is stored, so that some
  // overlap with the save.
  while (!isStored) {
    reloads.push(time.syncTime());
    await new Promise(resolve => setTimeout(resolve));
  }
  await Promise.all([change, ...reloads]);
  expect([getTime(), await stored()]).toEqual([{}, undefined]);
});

it('tells the user if the start or the end of the timer could not be stored, and changes nothing', async () => {
  const { time } = app.store.dispatch;
  const { broken } = app.device;
  broken.add('setGlobalContextData').add('deleteGlobalContextData');
  await expect(time.startTime(MobileStatuses.IN_PROGRESS)).rejects.toThrow();
  expect(getTime()).toEqual({});
  broken.clear();
  await time.startTime(MobileStatuses.IN_PROGRESS);
  broken.add('deleteGlobalContextData');
  await expect(time.stopTime()).rejects.toThrow();
  expect(selectIsCurrentWorkingTime(app.store.getState())).toBe(true);
  // One report for each failed call; the successful start in between adds none.
  expect(app.reports.map(({ kind }) => kind)).toEqual(['error', 'error']);
});
