import type { CloudAnswer, CloudLine, CloudPaths } from '../protocol';
import { Failure, noConnection } from './failure';

/**
 * How many seconds may pass until an answer begins, and then between its parts: a slow line isn't stopped while it makes
 * progress. A sync uses the smaller value.
 */
export const defaultTimeouts = { read: 60, sync: 90 };

export type Connection = ReturnType<typeof createConnection>;

/** The device's connection to its cloud. */
export function createConnection(line: CloudLine, onChange: (connected: boolean) => void) {
  let tellFirst: (connected: boolean) => void;
  let connected: boolean | Promise<boolean> = new Promise<boolean>(resolve => {
    tellFirst = resolve;
  });
  const timeouts = { ...defaultTimeouts };

  return {
    timeouts,
    /** How many seconds a sync waits for an answer. */
    patience: () => Math.min(timeouts.read, timeouts.sync),
    /** Waits until the state of the network is known. */
    isConnected: async () => connected,
    setConnected(next: boolean) {
      if (next === connected) return;
      tellFirst(next);
      connected = next;
      onChange(next);
    },

    async ask<Path extends keyof CloudPaths>(
      path: Path,
      body: CloudPaths[Path]['asks'],
      session?: string,
      seconds = timeouts.read,
    ): Promise<CloudAnswer<CloudPaths[Path]['answers']>> {
      if (!(await connected)) throw noConnection();
      let timer: ReturnType<typeof setTimeout> | undefined;
      try {
        return await new Promise((resolve, reject) => {
          const wait = () => {
            clearTimeout(timer);
            timer = setTimeout(reject, seconds * 1000);
          };
          wait();
          line({ path, session, body }, wait).then(answer => resolve(answer as CloudAnswer<never>), reject);
        });
      } catch {
        throw noConnection();
      } finally {
        clearTimeout(timer);
      }
    },
  };
}

/** The body of an answer. A refusal throws with its status, so that callers can recognise a 401. */
export function bodyOf<Body>({ status, message, body }: CloudAnswer<Body>): Body {
  if (status >= 300 || body === undefined)
    throw new Failure(status, message ?? `The cloud answered ${status}.`);
  return body;
}
