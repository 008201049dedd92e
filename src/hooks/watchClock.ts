import { watchAppState } from '~/device/appState';

/**
 * Calls `look` at an interval in milliseconds, and when the user comes back. A timer alone would be late after the device has
 * slept.
 */
export function watchClock(look: () => void, interval: number) {
  const timer = setInterval(look, interval);
  const stop = watchAppState(look);
  return () => {
    clearInterval(timer);
    stop();
  };
}
