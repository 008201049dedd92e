import { bridge, SyncManager } from '~/platform';
import { watchAppState } from './appState';
import { getPlatform } from './launch';

/** Whether the device has a connection; undefined while that is not yet known. */
export type Connected = boolean | undefined;

/** Tells the present state at once, which is "not yet known" at first, and then every change. */
export function watchNetwork(listener: (connected: Connected) => void): () => void {
  let stopped = false;
  let known: Connected;
  const tell = (connected: boolean) => {
    if (stopped || connected === known) return;
    known = connected;
    listener(connected);
  };

  listener(known);
  const stops = [
    bridge().listen('onNetworkChange', tell),
    // iOS tells of no change while the app is in the background.
    watchAppState(state => {
      if (state === 'active' && getPlatform() === 'ios')
        SyncManager.isNetworkAvailable().then(tell, () => undefined);
    }),
  ];
  SyncManager.isNetworkAvailable()
    .catch(() => false)
    .then(first => known === undefined && tell(first));
  return () => {
    stopped = true;
    for (const stop of stops) stop();
  };
}
