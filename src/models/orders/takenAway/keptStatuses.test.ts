/*
 * Plays whole rounds of sync between a plain cloud and a device, to check which status survives
 * when an order goes to another user and comes back. Each test gets a new `cloud` and `device`,
 * which the helpers share. A test first sets a status and syncs, so that the cloud has it, then
 * gives the order away and compares what the store shows with what the cloud holds.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { registerDialogs } from '~/core/dialogs';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import { restoreWorkAfter } from '~/core/sync/download';
import { SyncManager, SyncType } from '~/platform';
import type { MobileStatuses } from '~/schema';
import { ADA, BOB, type PlainCloud, startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';
import { setSelection } from '../selection';

const PUMP = 'pump-ada';

let cloud: PlainCloud;
let device: Awaited<ReturnType<typeof startPlainDevice>>;
afterEach(() => device.stop());

/** Ada has two parts of the order, and the cloud sends her the statuses of all parts with each download. */
beforeEach(async () => {
  const later = { WorkOrderSchedulingAssignmentId: 'pump-later', OrderId: 'pump', UserId: ADA };
  cloud = startPlainCloud({ WorkOrderSchedulingAssignment: [later] });
  // Taken out before the override below, which would otherwise call itself without end.
  const { recordsOf } = cloud;
  cloud.recordsOf = user => {
    const record = cloud.get('Status', PUMP);
    return [...recordsOf(user), ...(record ? [{ pool: 'Status' as const, key: PUMP, record }] : [])];
  };
  device = await startPlainDevice(cloud);
  // `restore` opens a modal when an order was taken away.
  registerDialogs({ showModal: () => undefined });
  device.openOrder();
});

/** Without a timer only the status tells that the user works on the order. */
async function setStatus(status: MobileStatuses) {
  // Storing a status can start the timer, so the stop comes second.
  await store.dispatch.status.storeStatus({ id: PUMP, status });
  await store.dispatch.time.stopTime();
}

const giveTo = (UserId: string) => {
  cloud.write('WorkOrderSchedulingAssignment', { WorkOrderSchedulingAssignmentId: PUMP, UserId });
  return device.sync();
};

/**
 * Undefined if the assignment is gone, even if its status is still in the store.
 */
const shown = () => {
  const { status, workOrderSchedulingAssignment } = store.getState();
  return workOrderSchedulingAssignment.byId[PUMP] && status[PUMP]?.MobileStatus;
};

it.each([
  ['IN_PROGRESS', 'PAUSED', () => undefined],
  ['PAUSED', 'IN_PROGRESS', setSelection],
] as const)(
  'an order that was taken away as %s stays %s until it is given back, and then the cloud gets that',
  async (before, after, leave) => {
    await setStatus(before);
    await device.sync();
    await giveTo(BOB);
    await setStatus(after);
    leave();
    for (let i = 0; i < 2; i++) await device.sync();
    expect([shown(), cloud.get('Status', PUMP)?.MobileStatus]).toEqual([after, before]);
    // The first download only marks the listed status for sending, and a later upload sends it. In
    // the first row the cloud goes from IN_PROGRESS to PAUSED.
    for (let i = 0; i < 2; i++) await giveTo(ADA);
    expect([shown(), cloud.get('Status', PUMP)?.MobileStatus]).toEqual([after, after]);
  },
);

it('a status that is given during a download stays, too, until somebody else changes it', async () => {
  await setStatus('IN_PROGRESS');
  await device.sync();
  await giveTo(BOB);
  await restoreWorkAfter(async () => {
    await setStatus('PAUSED');
    const note = () => GlobalContext.read(`work~${ADA}`).then(JSON.stringify);
    // `storeStatus` doesn't wait for the renewed note. Without this poll the download could start
    // while the note still has IN_PROGRESS.
    await expect.poll(note).toContain('PAUSED');
    await SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly);
  });
  await device.sync();
  expect(shown()).toBe('PAUSED');
  // `layOverAgain` covers the cloud's version only while its time stamp equals that of the one
  // below.
  cloud.write('Status', { StatusId: PUMP, MobileStatus: 'TRAVEL_TO' });
  for (let i = 0; i < 2; i++) await device.sync();
  expect(shown()).toBe('TRAVEL_TO');
});
