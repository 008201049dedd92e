/*
 * Checks which pools are emptied and filled again after an update, and what is noted about it
 * under MIGRATIONS. findDueMigrations is tested as a plain function, while the other tests run
 * whole syncs against a simulated device and cloud. They break the session, an upload or the
 * connection at chosen moments, and then compare what was kept, emptied or left for the next sync.
 */
import { expect, it } from 'vitest';
import { bridge } from '~/platform';
import { startApp } from '~tests/app';
import { PASSWORD } from '~tests/device';
import { startWithOrder } from '~tests/order';
import { Api } from './api';
import { GlobalContext } from './globalContext';
import { Integration } from './integration';
import { logIn } from './login';
import { findDueMigrations } from './migrations';
import { ESync } from './sync';

const done = { success: true, timestamp: 1 } as const;
const former = {
  version_3_13_0: done,
  version_3_14_0: done,
  version_3_14_17: done,
  version_3_14_18: done,
  version_3_14_19: done,
};

// The entries in former name no users, so they hold for all, and just 3.14.25 is due after them.
// In the last case the entry for 3.14.0 names only bob, so this migration is still due for ada.
it.each([
  ['a first sync', '3.14.25', {}, ['3.13.0', '3.14.0', '3.14.17', '3.14.18', '3.14.19', '3.14.25']],
  ['an update', '3.14.25', former, ['3.14.25']],
  ['a later minor version', '3.15.0', former, ['3.14.25']],
  ['an older app', '3.14.17', {}, ['3.13.0', '3.14.0', '3.14.17']],
  ['another user', '3.14.0', { ...former, version_3_14_0: { ...done, users: ['bob'] } }, ['3.14.0']],
])('what is due at %s', (_, version, applied, due) =>
  expect(findDueMigrations(version, applied, 'ada').map(migration => migration.version)).toEqual(due),
);

it('empties no pool that holds unsent records or could not be filled again, and notes whose it emptied', async () => {
  const bob = 'bob@example.com';
  const app = await startApp({
    records: { Ticket: [{ TicketId: 'old' }], ReadingNote: [{ ReadingNoteId: 'old' }] },
    cloud: {
      users: { [bob]: PASSWORD },
      records: { User: [{ Email: bob, Settings: { IsUserActive: true } }] },
    },
  });
  const { device, store } = app;
  const sync = () => store.dispatch.app.syncApp();
  const signIn = async (email: string) => {
    // Goes around logIn, which would call PoolMigrator.begin before the check under test.
    await Integration.call('login-user', { email, password: PASSWORD }, true);
    await store.dispatch.app.getUser(email);
  };
  const keys = async (pool: 'Ticket' | 'ReadingNote') =>
    [...((await Api.get(pool)) ?? [])].map(([key]) => key);
  const applied = async () => JSON.parse((await GlobalContext.read<string>('MIGRATIONS')) ?? '{}');

  device.cloud.endSessions();
  sync();
  await expect.poll(() => store.getState().app.user).toEqual({});
  await signIn('ada@example.com');
  // refill downloads before it empties anything, so without a session it can't get as far as the
  // pools.
  expect(await keys('ReadingNote')).toEqual(['old']);

  await Api.patch('Ticket', { TicketId: 'new' }, 'new');
  device.cloud.refuse.new = 422;
  await sync();
  // 3.14.0 has Ticket among its four pools, so the refused ticket holds back the whole migration.
  // 3.14.25 has just ReadingNote, which is emptied, and the cloud has no notes to send.
  expect([await keys('Ticket'), await keys('ReadingNote')]).toEqual([['old', 'new'], []]);
  expect(Object.keys(await applied())).not.toContain('version_3_14_0');

  device.cloud.refuse = {};
  await sync();
  expect(await keys('Ticket')).toEqual(['new']);
  await signIn(bob);
  await sync();
  expect((await applied()).version_3_14_0).toMatchObject({ users: ['ada@example.com', bob] });
  await app.stop();
});

it('keeps the orders on the screen if the connection breaks, and goes on with the next one', async () => {
  const app = await startWithOrder({ Asset: [{ AssetId: 'pump' }] });
  const { device, store } = app;
  const titles = () => Object.values(store.getState().orders.byId).map(({ Title }) => Title);
  const { call } = bridge();
  const emptied: string[] = [];
  // Notes the pools of each reset and passes every call on. The connection breaks before the first
  // reset is passed on, so the download that follows it fails.
  bridge().call = (asked, ...answer) => {
    if (asked.method === 'resetBusinessObjectPools') {
      const { pools } = asked.parameters as { pools: { poolname: string }[] };
      emptied.push(pools.map(({ poolname }) => poolname).join());
      // The connection breaks the first time.
      device.cloud.offline = emptied.length === 1;
    }
    call(asked, ...answer);
  };
  // As after an update of the app.
  await GlobalContext.clear('MIGRATIONS');
  await app.sync().catch(() => undefined);
  await store.dispatch.app.syncAppData(ESync.FULL);
  expect([emptied, titles()]).toEqual([['WorkOrder,WorkOrderTask'], ['Mend the pump']]);
  expect(store.getState().app.isSynced).toBe(false);

  device.cloud.offline = false;
  await app.sync();
  // The order pools are noted under emptiedOf(user), so this sync leaves them out and empties just
  // the other seven.
  expect(emptied.slice(1)).toEqual([
    'Asset,Ticket,SmartFormQuestion,SmartForm,SmartFormSection,SmartFormData,ReadingNote',
  ]);
  expect([emptied.length, titles(), await Api.count('Asset')]).toEqual([2, ['Mend the pump'], 1]);
  expect(store.getState().app.isSynced).toBe(true);
  await app.stop();
});

it('empties nothing on a device that has just been filled for the first time', async () => {
  const email = 'ada@example.com';
  const app = await startApp({
    user: null,
    cloud: {
      users: { [email]: PASSWORD },
      records: {
        User: [{ Email: email, Settings: { IsUserActive: true } }],
        WorkOrder: [{ OrderId: 'pump' }],
      },
    },
  });
  // PoolMigrator.begin finds the pools empty before the first download and notes the migrations at
  // once. A later attempt to empty a pool would fail here and leave an error.
  app.device.broken.add('resetBusinessObjectPools');
  await logIn({ email, password: PASSWORD });
  await app.store.dispatch.app.syncApp();
  expect(app.device.errors).toEqual([]);
  expect(Object.keys(JSON.parse((await GlobalContext.read<string>('MIGRATIONS')) ?? '{}'))).toHaveLength(6);
  await app.stop();
});
