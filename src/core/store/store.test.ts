import { afterEach, expect, it } from 'vitest';
import { startApp } from '~tests/app';
import { isOnline } from '../network';
import { persistor } from '.';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

it('follows the network by itself, and lets who asks too early wait', async () => {
  app = await startApp({ online: 'not yet known' });
  const { getState, dispatch } = app.store;
  const answer = isOnline();
  expect(getState().app.hasInternet).toBeUndefined();
  app.device.goOffline();
  expect(await answer).toBe(false);
  dispatch.app.reset();
  expect(getState().app.hasInternet).toBe(false);
  app.device.goOnline();
  expect(await isOnline()).toBe(true);
});

it('shows which effects are running', async () => {
  app = await startApp();
  const { getState, dispatch } = app.store;
  const running = dispatch.roleAssignment.getRoleAssignment();
  expect(getState().loading).toMatchObject({
    global: true,
    models: { roleAssignment: true, app: false },
    effects: { roleAssignment: { getRoleAssignment: true } },
  });
  await running;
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
  dispatch.appError.dev_set({ errors: [{ key: 'x' }], syncError: false });
  expect(getState().appError).toEqual({ errors: [{ key: 'x' }], syncError: false });
});

it('restores settings and types after a restart, and nothing else', async () => {
  app = await startApp();
  app.store.dispatch.priority.setPriorities({ high: { PriorityId: 'high' } });
  app.store.dispatch.appError.setSyncError(true);
  await app.restart();
  expect(app.store.getState()).toMatchObject({ priority: { high: {} }, appError: { syncError: false } });

  await persistor.flush();
  await persistor.purge();
  await app.restart();
  expect(app.store.getState().priority).toEqual({});
});
