import { bridge, SyncManager } from '~/platform';
import { watchAppState } from './appState';
import { getPlatform } from './launch';

/** Whether the device has a connection. Undefined until the host has reported it. */
export type Connected = boolean | undefined;

/** Calls the listener with the present state, which may still be undefined, and after every change. */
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
    // In the background iOS doesn't report changes.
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
