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
  /** Performs the call and later settles it by exactly one of the two continuations. */
  call(call: HostCall, onSuccess: (answer: unknown) => void, onFailure: (error: unknown) => void): void;
  /** Hears an event of the host until the returned function is called. */
  listen(event: string, listener: (data: unknown) => void): () => void;
}

declare global {
  var hostBridge: HostBridge | undefined;
}
