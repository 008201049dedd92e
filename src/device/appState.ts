import { type AppState, bridge } from '~/platform';

/** Calls the listener when the user switches to the app or away from it. */
export const watchAppState = (listener: (state: AppState) => void) =>
  bridge().listen('onAppStateChange', listener);
