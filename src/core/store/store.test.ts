/*
 * Starts the whole app for each test and checks the store from outside: dispatch something, then
 * read the state, the busy flags or the selectors. Some tests call `createStore` a second time on
 * the same device. That also replaces the exported `store` and `persistor`, so `persistor` and
 * `waitForPersistor` then belong to the newer store.
 */
import { afterEach, expect, it } from 'vitest';
import * as models from '~/app/models';
import { setItem } from '~/device/storage';
import { startApp } from '~tests/app';
import { isOnline } from '../network';
import { createStore, persistor, waitForPersistor } from '.';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

it('follows the state of the network, and isOnline waits until it is known', async () => {
  app = await startApp({ online: 'not yet known' });
  const { getState, dispatch } = app.store;
  // Not awaited here, because the answer can only come once `goOffline` below makes the state
  // known.
  const answer = isOnline();
  expect(getState().app.hasInternet).toBeUndefined();
  app.device.goOffline();
  expect(await answer).toBe(false);
  // The network belongs to the device and not to the user, so the reset of a logout must leave
  // this value alone.
  dispatch.app.reset();
  expect(getState().app.hasInternet).toBe(false);
  app.device.goOnline();
  expect(await isOnline()).toBe(true);
});

it('shows which effects are running', async () => {
  app = await startApp();
  const { getState, dispatch } = app.store;
  // Two runs of one effect overlap. The flags are checked without an await in between, so the call
  // itself must set them.
  const running = [dispatch.roleAssignment.getRoleAssignment(), dispatch.roleAssignment.getRoleAssignment()];
  expect(getState().loading).toMatchObject({
    global: true,
    models: { roleAssignment: true, app: false },
    effects: { roleAssignment: { getRoleAssignment: true } },
  });
  await Promise.all(running);
  expect(getState().loading.global).toBe(false);
});

it('keeps what a reload reads again without a change, so that nothing is drawn again', async () => {
  app = await startApp();
  const { getState, dispatch } = app.store;
  const [high, low] = [{ PriorityId: 'high', Color: 'red' }, { PriorityId: 'low' }];
  const load = (priorities: Record<string, object>) => {
    // The clone gives every record a new identity. If an object is the same afterwards, the
    // reducer has kept the old one.
    dispatch.priority.setPriorities(structuredClone(priorities));
    return getState().priority;
  };
  const initial = getState().priority;
  // Even a first load that brings nothing replaces the initial object.
  expect(load({})).not.toBe(initial);
  const first = load({ high, low });
  expect(load({ high, low })).toBe(first);
  const second = load({ high: { ...high, Color: 'blue' }, low });
  expect(second).toEqual({ high: { ...high, Color: 'blue' }, low });
  // Only `high` got another colour, so `low` must stay the same object.
  expect(second.low).toBe(first.low);
  // Another order of the same records counts as a change, too.
  expect(Object.keys(load({ low, high }))).toEqual(['low', 'high']);
  expect(load({ low })).toEqual({ low });
});

it('ignores effects of an earlier session, however late they end', async () => {
  app = await startApp();
  const { getState, dispatch } = app.store;
  // Left running on purpose, so that it ends after the reset.
  const earlier = dispatch.roleAssignment.getRoleAssignment();
  dispatch.app.reset();
  expect(getState().loading.global).toBe(false);
  const later = dispatch.app.syncAppData('ORDER');
  // A plain counter would fail here: the reset sets it to 0, the later effect raises it to 1, and
  // the end of the earlier one lowers it to 0 while the later one still runs.
  await earlier;
  expect(getState().loading.global).toBe(true);
  await later;
  expect(getState().loading.global).toBe(false);
});

it('collects errors, and keeps the sync error when they are reset', async () => {
  app = await startApp();
  const { getState, dispatch, select } = app.store;
  await Promise.all([
    dispatch.appError.setError({ key: 'MissingMobileSettings' }),
    dispatch.appError.setError({ key: 'MissingWorkOrderSettings' }),
  ]);
  dispatch.appError.setSyncError(true);
  expect(select.appError.selectErrors(getState())).toHaveLength(2);
  dispatch.appError.resetError();
  expect(select.appError.selectHasError(getState())).toBe(false);
  expect(getState().appError.syncError).toBe(true);
  // `dev_set` replaces the slice without merging, so this has to be a complete one.
  const replaced = { errors: [{ key: 'x' }], syncError: false, hasUnsentOrders: false };
  dispatch.appError.dev_set(replaced);
  expect(getState().appError).toEqual(replaced);
});

it('restores settings and types after a restart, and nothing else', async () => {
  app = await startApp();
  app.store.dispatch.priority.setPriorities({ high: { PriorityId: 'high' } });
  app.store.dispatch.appError.setSyncError(true);
  await app.restart();
  expect(app.store.getState()).toMatchObject({ priority: { high: {} }, appError: { syncError: false } });

  // Flushing first cancels a waiting write. The purge then takes the present slices as stored, so
  // nothing writes them again before the restart.
  await persistor.flush();
  await persistor.purge();
  await app.restart();
  expect(app.store.getState().priority).toEqual({});
});

// The last two columns are the expected `priority` and `commentTypes`. A load protects only its
// own slice, so `fault` is still restored in the first case. The flush after a logout stops the
// whole restore, so both stay empty in the second.
it.each([
  ['was loaded', { new: {} }, { fault: {} }],
  ['was emptied by a logout', {}, {}],
])(
  'restores the slices that the last run has kept, but none that %s meanwhile',
  async (_, priority, commentTypes) => {
    app = await startApp();
    // Each slice is a JSON text inside the JSON of the whole. The text 'null' is skipped, which
    // leaves `orderTypes` at its initial value.
    const kept = { priority: '{"old":{}}', commentTypes: '{"fault":{}}', orderTypes: 'null' };
    await setItem('persist:root', JSON.stringify(kept));
    // Keeps the first store from writing its own slices over the text prepared above.
    persistor.pause();
    const { dispatch, getState } = createStore(models);
    // There is no await since `createStore`, so these changes come before the restore has its
    // answer from the device.
    if ('new' in priority) {
      dispatch.priority.setPriorities(priority);
    } else {
      dispatch.app.reset();
      persistor.flush();
    }
    await waitForPersistor();
    expect(getState().priority).toEqual(priority);
    expect(getState().commentTypes).toEqual(commentTypes);
    expect(getState().orderTypes).toEqual({});
  },
);

it('lets an extension see every action and bring a model', async () => {
  app = await startApp();
  const seen: string[] = [];
  // A model needs neither effects nor selectors.
  const debug = { state: 'new', reducers: {} };
  const { dispatch, getState } = createStore(models, [
    { models: { debug }, onAction: ({ type }) => void seen.push(type) },
  ]);
  await dispatch.roleAssignment.getRoleAssignment();
  // Other actions, such as 'kept/restored', may be seen as well, so the list isn't compared as a
  // whole.
  expect(seen).toEqual(
    expect.arrayContaining(['roleAssignment/getRoleAssignment', 'roleAssignment/setRoleAssignment']),
  );
  expect(getState()).toMatchObject({ debug: 'new' });
});

it("throws in tests when the state is changed in place or gets a value that JSON can't represent", async () => {
  app = await startApp();
  const { dispatch, getState } = app.store;
  // `Object.assign` throws when it can't write to a property of a frozen object.
  expect(() => Object.assign(getState().app.user, { Email: 'eve@example.com' })).toThrow('read only');
  // The message is built from the action's type and the path to the value.
  expect(() => dispatch.priority.setPriorities(new Map() as never)).toThrow('priority');
});
