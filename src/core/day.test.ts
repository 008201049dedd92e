import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApp } from '~tests/app';
import { PASSWORD, type TestDevice } from '~tests/device';
import { Api } from './api';
import { GlobalContext } from './globalContext';
import { Integration } from './integration';
import { ESync } from './sync';

const user = (Email: string) => ({ Email, Settings: { IsUserActive: true } });
const assignment = (UserId: string, OrderId: string) => ({
  WorkOrderSchedulingAssignmentId: `${OrderId}-1`,
  OrderId,
  UserId,
});
const comment = (CommentId: string, Text: string) => ({ CommentId, ObjectId: 'pump', Text });

const [ada, bob] = ['ada@example.com', 'bob@example.com'];

let app: Awaited<ReturnType<typeof startApp>>;
let device: TestDevice;

beforeEach(async () => {
  app = await startApp({
    user: null,
    cloud: {
      users: { [ada]: PASSWORD, [bob]: PASSWORD },
      records: {
        User: [user(ada), user(bob)],
        WorkOrder: [{ OrderId: 'pump', Title: 'Leaking pump' }, { OrderId: 'lift' }],
        WorkOrderSchedulingAssignment: [assignment(ada, 'pump'), assignment(bob, 'lift')],
      },
    },
  });
  device = app.device;
});
afterEach(() => app.stop());

const sync = async () => {
  await app.store.dispatch.app.syncApp();
  await app.store.dispatch.app.syncAppData(ESync.FULL);
};

async function signIn(email: string) {
  await Integration.call('login-user', { email, password: PASSWORD }, true);
  await app.store.dispatch.app.getUser(email);
  await sync();
}

const orders = async () => [...((await Api.get('WorkOrder')) ?? [])].map(([key]) => key);

it('a day: offline, refused, signed out and somebody else in between, and all work arrives once', async () => {
  const order = { userId: ada, title: 'Replace the seal', workOrderTasks: [{ taskId: 'seal' }] };
  const timer = { userId: ada, orderId: 'pump', wosaId: 'pump-1', timestamp: 1 };

  await signIn(ada);
  expect(await orders()).toEqual(['pump']);

  // In the cellar.
  device.goOffline();
  await Api.patch('Comment', comment('c1', 'The seal is worn'), 'c1');
  await Api.patch('Comment', comment('c2', 'Ordered a new one'), 'c2');
  await GlobalContext.write('WorkOrders', [order]);
  await GlobalContext.write('timer', timer);
  await sync();
  expect(app.store.getState().appError.syncError).toBe(true);

  await app.restart();
  await app.store.dispatch.app.getUser(ada);
  device.cloud.refuse.c2 = 422;
  device.goOnline();
  await sync();
  expect(device.cloud.records.list('Comment').map(({ CommentId }) => CommentId)).toEqual(['c1']);
  expect(app.store.getState().appError.syncError).toBe(true);

  // The session has run out.
  device.cloud.endSessions();
  await expect(sync()).rejects.toContain('401');
  await expect.poll(() => app.store.getState().app.user).toEqual({});
  expect(await GlobalContext.read('WorkOrders')).toBeUndefined();

  await signIn(bob);
  expect(await orders()).toEqual(['lift']);
  expect([await Api.get('Comment'), await GlobalContext.read('WorkOrders')]).toEqual([new Map(), undefined]);
  await app.store.dispatch.app.logoutUser();

  device.cloud.refuse = {};
  await signIn(ada);
  expect(device.cloud.records.list('Comment').map(({ Text }) => Text)).toEqual([
    'The seal is worn',
    'Ordered a new one',
  ]);
  expect([await GlobalContext.read('WorkOrders'), await GlobalContext.read('timer')]).toEqual([
    [order],
    timer,
  ]);
  expect(app.store.getState().appError.syncError).toBe(false);
});
