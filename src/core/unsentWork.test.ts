/*
 * Checks how the guard of unsent work deals with a browser that may delete data: it asks for
 * lasting storage, marks the risk in the store and warns in a dialog. Each test stubs `navigator`,
 * starts its own app and then the guard, which is stopped before the app.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { startApp } from '~tests/app';
import { Api } from './api';
import { registerDialogs } from './dialogs';
import { guardUnsentWork } from './unsentWork';

let app: Awaited<ReturnType<typeof startApp>>;
let stop: () => void;
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
  return app.stop();
});

it('asks the browser to keep the data', async () => {
  let isAsked = false;
  const persist = async () => {
    isAsked = true;
  };
  vi.stubGlobal('navigator', { storage: { persist, persisted: async () => false } });
  app = await startApp();
  stop = guardUnsentWork('ada@example.com');
  await expect.poll(() => isAsked).toBe(true);
});

it('warns of work that the browser may delete, but not of what a running sync is sending', async () => {
  vi.stubGlobal('navigator', { storage: { persist: async () => false, persisted: async () => false } });
  app = await startApp();
  const { cloud } = app.device;
  const shown: string[] = [];
  registerDialogs({ showAlert: title => void shown.push(title) });
  let release = () => {};
  const held = new Promise<void>(resolve => {
    release = resolve;
  });
  // Holds back the cloud's answers, so the sync is still running when the guard first looks.
  cloud.delay = () => held;
  await Api.patch('Comment', { CommentId: 'sent' }, 'sent');
  const sync = app.store.dispatch.app.syncApp();
  stop = guardUnsentWork('ada@example.com');
  // The guard looks a second after it was triggered, which is as long as `expect.poll` waits by
  // default. Hence the longer timeout.
  await expect.poll(() => app.store.getState().app.isAtRisk, { timeout: 5000 }).toBe(true);
  release();
  await sync;
  await expect.poll(() => app.store.getState().app.isAtRisk, { timeout: 5000 }).toBe(false);
  // The warning waits for the end of the sync and then finds nothing unsent.
  expect(shown).toEqual([]);

  // A refused record stays on the device after the sync, so this time the dialog has to appear.
  cloud.refuse.kept = 422;
  await Api.patch('Comment', { CommentId: 'kept' }, 'kept');
  await app.store.dispatch.app.syncApp();
  await expect.poll(() => shown, { timeout: 5000 }).toEqual(['Unsent work']);
});
