/*
 * Follows one configuration entry through saving, a second start and a logout. `Reader` hands the
 * hook's value to the test, which changes entries through it and compares them with what
 * `GlobalContext` holds.
 */
import { Provider } from 'react-redux';
import { expect, test } from 'vitest';
import { GlobalContext } from '~/core/globalContext';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { ConfigProvider, useConfig } from './config';

/**
 * Set anew at each render of `Reader`, so read it afresh after a change instead of keeping a copy.
 */
let config: ReturnType<typeof useConfig>;

function Reader() {
  config = useConfig();
  return null;
}

test('entries are kept after a restart and removed at a logout', async () => {
  const app = await startApp({ user: { Email: 'ada@example.com' } });
  const start = () =>
    show(
      <Provider store={app.store}>
        <ConfigProvider>
          <Reader />
        </ConfigProvider>
      </Provider>,
    );
  const kept = () => expect.poll(() => GlobalContext.read('config'));

  start();
  await expect.poll(() => config).toBeDefined();
  config.setConfig('sorting', 'DATE');
  await kept().toEqual({ sorting: 'DATE' });

  // Drawing the tree again stands for the restart, while the app and its store keep running.
  start();
  await config.getConfig();
  expect(config.selectConfig('sorting')).toBe('DATE');

  await app.store.dispatch.app.logoutUser(false);
  await kept().toBeUndefined();
  // A missing entry reads as null here, though the whole stored configuration is undefined.
  expect(config.selectConfig('sorting')).toBeNull();
  await app.stop();
});
