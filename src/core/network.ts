import { duringSession } from '~/platform';
import { until } from './async';
import { store } from './store';

/** Whether the device has a connection. After the start this waits until the host has reported it. */
export const isOnline = (): Promise<boolean> =>
  duringSession(until(store.subscribe, () => store.getState().app.hasInternet));
