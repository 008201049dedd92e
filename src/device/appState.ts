import { type AppState, bridge } from '~/platform';

/** Hears when the app comes to the front or leaves it. */
export const watchAppState = (listener: (state: AppState) => void) =>
  bridge().listen('onAppStateChange', listener);
