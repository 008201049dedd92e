import type { HostEvents, LaunchProperties } from './calls';

/** A call to the host. */
export interface HostCall {
  version: number;
  manager: string;
  method: string;
  parameters?: Record<string, unknown>;
}

/**
 * The connection to the host, which defines it under this name before it starts a bundle. Only plain data pass through
 * it, since the host may run in a worker, as native code or in the same process.
 */
export interface HostBridge {
  /** The properties with which the host has started this bundle. */
  readonly launch: LaunchProperties;
  /** Sends the call. Later exactly one of the two functions is called. */
  call(call: HostCall, onSuccess: (answer: unknown) => void, onFailure: (error: unknown) => void): void;
  /** Listens to an event of the host until the returned function is called. */
  listen<Event extends keyof HostEvents>(
    event: Event,
    listener: (data: HostEvents[Event]) => void,
  ): () => void;
}

declare global {
  var hostBridge: HostBridge | undefined;
}

export function bridge(): HostBridge {
  if (!globalThis.hostBridge)
    throw new Error('There is no host: it lays its bridge before it starts a bundle.');
  return globalThis.hostBridge;
}

export const ClientBridge = {
  generateCallParams: (
    version: number,
    manager: string,
    method: string,
    parameters?: Record<string, unknown>,
  ): HostCall => ({ version, manager, method, ...(parameters && { parameters }) }),

  callMethodAsynchronous: (
    call: HostCall,
    onSuccess: (answer: unknown) => void,
    onFailure: (error: unknown) => void,
  ) => bridge().call(call, onSuccess, onFailure),
};
