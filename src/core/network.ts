import { duringSession } from '~/platform';
import { until } from './async';
import { store } from './store';

/** Whether the device has a connection; waits for the first reading after the start. */
export const isOnline = (): Promise<boolean> =>
  duringSession(until(store.subscribe, () => store.getState().app.hasInternet));
