import * as models from '~/app/models';
import { registerDialogs } from '~/core/dialogs';
import { createStore, persistor, store, waitForPersistor } from '~/core/store';
import { stateChecks } from '~/core/store/checks';
import { type DeviceOptions, startDevice } from './device';

const checks = import.meta.env.MODE === 'benchmark' ? [] : [stateChecks];

/** Starts a device and the app's store on it. Whoever is signed in on the device is the app's current user, too. */
export async function startApp(options: DeviceOptions = {}) {
  const device = await startDevice(options);
  /** What the models told the user. */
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

  /** The kept slices are written a moment after they changed. */
  async function end() {
    await persistor.flush();
    persistor.pause();
  }

  return {
    device,
    reports,
    /** The store of the present run. */
    get store() {
      return store;
    },
    /** Ends the app and starts it again. */
    async restart() {
      await end();
      await device.restart();
      await start();
    },
    async stop() {
      await end();
      device.stop();
    },
  };
}
