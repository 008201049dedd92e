import type { HostEvents, LaunchProperties } from './calls';

/** One request to the host: which manager answers it, how it is called and with what. */
export interface HostCall {
  version: number;
  manager: string;
  method: string;
  parameters?: Record<string, unknown>;
}

/**
 * The way to the host. The host lays it under this name before it starts a bundle; only plain data crosses it,
 * so that it may lead into a worker, to a native side or to a host in the same process.
 */
export interface HostBridge {
  /** What the host started this bundle with. */
  readonly launch: LaunchProperties;
  /** Performs the call and later settles it by exactly one of the two continuations. */
  call(call: HostCall, onSuccess: (answer: unknown) => void, onFailure: (error: unknown) => void): void;
  /** Hears an event of the host until the returned function is called. */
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
