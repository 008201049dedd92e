import * as models from '~/app/models';
import { registerDialogs } from '~/core/dialogs';
import { createStore, persistor, store, waitForPersistor } from '~/core/store';
import { stateChecks } from '~/core/store/checks';
import { type DeviceOptions, startDevice } from './device';

const checks = import.meta.env.MODE === 'benchmark' ? [] : [stateChecks];

/** Starts a device and the app's store. The device's user is also the app's current user. */
export async function startApp(options: DeviceOptions = {}) {
  const device = await startDevice(options);
  /** The toasts that the models have shown. */
  const reports: { kind: 'info' | 'error'; text: string }[] = [];
  registerDialogs({ showToast: (kind, text) => void reports.push({ kind, text }) });

  const { user = 'ada@example.com' } = options;
  async function start() {
    createStore(models, checks);
    await waitForPersistor();
    await store.dispatch.pools.getPools();
    if (user) await store.dispatch.app.getUser(typeof user === 'string' ? user : user.Email);
  }
  await start();

  /** Writes the kept slices, which otherwise happens a moment after a change. */
  async function end() {
    await persistor.flush();
    persistor.pause();
  }

  return {
    device,
    reports,
    /** The store since the last restart. */
    get store() {
      return store;
    },
    /** Closes the app and starts it again. */
    async restart() {
      await end();
      await device.restart();
      await start();
    },
    /** Closes the app, before another device starts its own. */
    close: end,
    async stop() {
      await end();
      device.stop();
    },
  };
}
