/*
 * Tests two effects of the app model on a simulated device: getUser, which sets the user and the
 * language, and getSourcePath.
 */
import { afterEach, expect, it } from 'vitest';
import { getLanguage } from '~/i18n';
import { startApp } from '~tests/app';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

it("loads the user from the device without the password, and switches to the user's language", async () => {
  app = await startApp({
    records: {
      User: [
        { Email: 'bob@example.com', Language: 'DE', Password: 'hush' } as { Email: string },
        { Email: 'eve@example.com' },
      ],
    },
  });
  const { dispatch, getState } = app.store;
  expect(await dispatch.app.getUser('bob@example.com')).toEqual({ Email: 'bob@example.com', Language: 'DE' });
  expect(getLanguage()).toBe('DE');
  // For an unknown address getUser returns before it calls setUser, so bob stays the current user.
  expect(await dispatch.app.getUser('nobody@example.com')).toBeUndefined();
  expect(getState().app.user.Email).toBe('bob@example.com');
  // Eve's record has no language, so the default replaces bob's.
  await dispatch.app.getUser('eve@example.com');
  expect(getLanguage()).toBe('EN');
});

// On Windows the path is cut after LocalState and gets forward slashes.
it.each([
  ['android', '/bundles/lmf-mobile'],
  ['windows', 'bundles/lmf-mobile'],
] as const)('finds the path of the running bundle on %s', async (platform, path) => {
  app = await startApp({ platform });
  await app.store.dispatch.app.getSourcePath();
  expect(app.store.getState().app.sourcePath).toBe(path);
});
