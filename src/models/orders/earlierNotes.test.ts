import { afterEach, beforeEach, expect, it } from 'vitest';
import { Api } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { startWithOrder } from '~tests/order';

const START = Date.parse('2026-03-05T08:00:00Z');
const HOUR = 3_600_000;
const timer = {
  status: 'IN_PROGRESS',
  activityType: '1',
  timestamp: START,
  userId: 'ada@example.com',
  orderId: 'pump',
  wosaId: 'pump-ada',
};

let app: Awaited<ReturnType<typeof startWithOrder>>;
beforeEach(async () => {
  app = await startWithOrder();
});
afterEach(() => app.stop());

/** Starts the app with what an earlier version has left. */
async function update() {
  await app.restart();
  await app.sync();
}

it.each([
  ['finishes a status change of which a part was stored', ['pump-0010'], 'PAUSED', undefined],
  ['drops one of which nothing was stored', [], undefined, START],
])('%s', async (_, stored, status, timestamp) => {
  await GlobalContext.write('timer', timer);
  const changing = ['pump-ada', 'pump-0020', 'pump-0010'];
  const note = { id: 'pump-ada', status: 'PAUSED', startedAt: START + HOUR, changing };
  await GlobalContext.write('statusChange~ada@example.com', note);
  for (const StatusId of stored) await Api.patch('Status', { StatusId, MobileStatus: 'PAUSED' }, StatusId);
  await app.restart();
  app.device.broken.add('deleteGlobalContextData');
  await app.sync().catch(() => undefined);
  expect(app.store.getState().time.timestamp).toBe(START);
  app.device.broken.clear();
  await app.sync();
  expect(app.store.getState().status['pump-ada']?.MobileStatus).toBe(status);
  expect(app.store.getState().time.timestamp).toBe(timestamp);
  expect(await GlobalContext.read('statusChange~ada@example.com')).toBeUndefined();
});

it.each([
  ['books the rest of the times of which some were stored', ['one'], ['one', 'two'], START + HOUR],
  ['drops a booking of which nothing was stored', [], [], START],
])('%s', async (_, stored, booked, timestamp) => {
  const times = ['one', 'two'].map(TimeConfirmationId => ({ TimeConfirmationId, Duration: '60' }));
  await GlobalContext.write('timer', { ...timer, capture: { until: START + HOUR, times } });
  for (const id of stored) await Api.patch('TimeConfirmation', times[0] ?? {}, id);
  await update();
  expect([...((await Api.get('TimeConfirmation')) ?? []).keys()]).toEqual(booked);
  expect(await GlobalContext.read('timer')).toEqual({ ...timer, timestamp });
  expect(app.store.getState().time).toEqual({ ...timer, timestamp });
});
