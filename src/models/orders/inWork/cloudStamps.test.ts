import { afterEach, expect, it, vi } from 'vitest';
import { registerDialogs } from '~/core/dialogs';
import { store } from '~/core/store';
import { downloadRecords } from '~/core/sync/download';
import type { MobileStatuses } from '~/schema';
import { ADA, BOB, type PlainCloud, startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';
import { startTwoDevices } from '~tests/twoDevices';
import { setSelection } from '../selection';

const PUMP = 'pump-ada';
const HOUR = 3_600_000;

const started: { stop: () => Promise<void> }[] = [];
afterEach(async () => {
  vi.useRealTimers();
  for (const device of started.splice(0)) await device.stop();
});

/** Starts a device of Ada and opens her order on it. */
async function startDevice(cloud: PlainCloud) {
  const device = await startPlainDevice(cloud);
  started.push(device);
  registerDialogs({ showModal: () => undefined });
  device.openOrder();
  return device;
}

const setStatus = (status: MobileStatuses, startedAt?: number) =>
  store.dispatch.status.storeStatus({ id: PUMP, status, startedAt });

async function pauseAndGoOn() {
  await setStatus('PAUSED');
  await setStatus('IN_PROGRESS');
}

it.each([
  ['has just begun', 0, 0],
  ['was begun an hour ago', HOUR, 0],
  ['was begun on a device with a fast clock', HOUR, HOUR],
  ['was begun on a device with a slow clock', HOUR, -HOUR],
])('work that %s goes on until the user goes on on another device', async (_, age, offset) => {
  const cloud = startPlainCloud({}, { hasOwnTimes: true });
  const phone = await startDevice(cloud);
  phone.host.setOnline(false);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + offset });
  const begun = Date.now() - age;
  await setStatus('IN_PROGRESS', begun);
  vi.useRealTimers();
  phone.host.setOnline(true);
  for (let i = 0; i < 2; i++) await phone.sync();
  expect(store.getState().time.timestamp).toBe(begun);
  await phone.start();
  await phone.sync();
  expect(store.getState().time.timestamp).toBe(begun);

  const tablet = await startDevice(cloud);
  await pauseAndGoOn();
  await tablet.sync();
  await phone.start();
  await phone.sync();
  expect(store.getState().time).toEqual({});
});

it('an order that was begun without a timer stays if the office takes it away', async () => {
  const cloud = startPlainCloud({}, { hasOwnTimes: true });
  const device = await startDevice(cloud);
  await setStatus('IN_PROGRESS');
  await store.dispatch.time.stopTime();
  setSelection();
  await device.sync();
  cloud.write('WorkOrderSchedulingAssignment', { WorkOrderSchedulingAssignmentId: PUMP, UserId: BOB });
  await device.sync();
  expect(Object.keys(store.getState().orders.byId)).toEqual(['pump']);
});

it.each(['a download', 'a sync'])(
  'work goes on if the office takes the order away and gives it back after %s',
  async bring => {
    const cloud = startPlainCloud({}, { hasOwnTimes: true });
    const device = await startDevice(cloud);
    const giveTo = (UserId: string) =>
      cloud.write('WorkOrderSchedulingAssignment', { WorkOrderSchedulingAssignmentId: PUMP, UserId });
    await setStatus('IN_PROGRESS');
    await expect.poll(() => cloud.get('Status', PUMP)?.MobileStatus).toBe('IN_PROGRESS');
    const { timestamp } = store.getState().time;
    giveTo(BOB);
    await (bring === 'a sync' ? device.sync() : downloadRecords());
    giveTo(ADA);
    for (let i = 0; i < 2; i++) await device.sync();
    expect([Boolean(timestamp), store.getState().time.timestamp]).toEqual([true, timestamp]);
  },
);

it('a cloud that keeps time stamps can also bring the status from another device first', async () => {
  const AutoTimeConfirmationCreation = { IsVisible: true };
  const MobileSettings = [
    { MobileSettingsId: 'all', Organizations: ['north'], AutoTimeConfirmationCreation },
  ];
  const devices = await startTwoDevices(ADA, { MobileSettings }, []);
  started.push(devices);
  const phone = await devices.on(0);
  await setStatus('TRAVEL_TO');
  await phone.sync();
  await store.dispatch.time.holdTime();
  await setStatus('IN_PROGRESS');
  const { records } = devices.cloud;
  await expect.poll(() => records.get('Status', PUMP)?.MobileStatus).toBe('IN_PROGRESS');
  expect(store.getState().time.status).toBe('IN_PROGRESS');
  const tablet = await devices.on(1);
  await tablet.sync();
  await pauseAndGoOn();
  await tablet.sync();
  await (await devices.on(0)).sync();
  expect(store.getState().time).toEqual({});
});
