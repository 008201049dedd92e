import * as models from '~/app/models';
import { registerDialogs } from '~/core/dialogs';
import { createStore, persistor, store, waitForPersistor } from '~/core/store';
import { stateChecks } from '~/core/store/checks';
import { type DeviceOptions, startDevice } from './device';

const checks = import.meta.env.MODE === 'benchmark' ? [] : [stateChecks];

/** Starts the app's store on the present host, for this user. */
export async function startStore(user?: string) {
  createStore(models, checks);
  await waitForPersistor();
  await store.dispatch.pools.getPools();
  if (user) await store.dispatch.app.getUser(user);
}

/** Closes the app. The kept slices are otherwise written a moment after a change. */
export async function closeStore() {
  await persistor.flush();
  persistor.pause();
}

/** Starts a device and the app's store. The device's user is also the app's current user. */
export async function startApp(options: DeviceOptions = {}) {
  const device = await startDevice(options);
  /** The toasts that the models have shown. */
  const reports: { kind: 'info' | 'error'; text: string }[] = [];
  registerDialogs({ showToast: (kind, text) => void reports.push({ kind, text }) });

  const { user = 'ada@example.com' } = options;
  const start = () => startStore(typeof user === 'string' ? user : user?.Email);
  await start();

  return {
    device,
    reports,
    /** The store since the last restart. */
    get store() {
      return store;
    },
    /** Closes the app and starts it again. */
    async restart() {
      await closeStore();
      await device.restart();
      await start();
    },
    /** Closes the app, before another device starts its own. */
    close: closeStore,
    async stop() {
      await closeStore();
      device.stop();
    },
  };
}
