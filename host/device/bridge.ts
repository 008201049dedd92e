import type { HostBridge, HostCall, HostEvents, LaunchProperties } from '~/platform';
import { type Found, toRecords } from './pools/found';

export type Tell = <Event extends keyof HostEvents>(event: Event, data: HostEvents[Event]) => void;

/**
 * The bridge that the app calls, and the function with which the host tells it about events. The records that a query
 * found are parsed here, on the app's side.
 */
export function createBridge(launch: LaunchProperties, answer: (call: HostCall) => Promise<unknown>) {
  const listeners = new Map<string, Set<(data: never) => void>>();

  const bridge: HostBridge = {
    launch,
    call: (call, onSuccess, onFailure) =>
      void answer(call)
        .then(answer => (call.method === 'queryBusinessObjects' ? toRecords(answer as Found) : answer))
        .then(onSuccess, onFailure),
    listen(event, listener) {
      const heard = listeners.get(event) ?? new Set();
      listeners.set(event, heard.add(listener));
      return () => void heard.delete(listener);
    },
  };
  const tell: Tell = (event, data) => {
    for (const listener of listeners.get(event) ?? []) listener(data as never);
  };
  return { bridge, tell };
}
