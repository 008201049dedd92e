import type { CloudAnswer, CloudLine, CloudPaths, CloudRequest } from '../protocol';
import { Failure, noConnection } from './failure';
import { createFileTurns } from './fileTurns';

/**
 * How many seconds may pass until an answer begins, and then between its parts: a slow line isn't stopped while it makes
 * progress. A sync uses the smaller value.
 */
export const defaultTimeouts = { read: 60, sync: 90 };

/**
 * Whether a request brings something that the user has recorded. On a slow line that still arrives after its time-out, and the
 * cloud copes with what comes twice. Of everything else the user hears that it has failed, so it mustn't happen later.
 */
export const bringsWork = (request: CloudRequest) =>
  callsOne(request, 'create-update-bo', 'write-work-orders-mobile');

/** The office's own system has files, too. */
const getsFile = (request: CloudRequest) => request.path === 'blob' || callsOne(request, 'fetch-document');

const callsOne = ({ path, body }: CloudRequest, ...names: string[]) =>
  path === 'integrations' &&
  (body as CloudPaths['integrations']['asks']).calls.some(({ name }) => names.includes(name));

/**
 * How many such requests may go on after their time-out. If their answers are lost, each of them keeps one of the browser's six
 * connections. So a further one is aborted, and the next sync sends its records again.
 */
const MOST_LATE = 3;

/**
 * For how many time-outs such a request goes on. Those whose answers are lost would otherwise keep their places for good, and a
 * picture that takes longer than one time-out would be aborted each time.
 */
const MOST_TIMEOUTS = 10;

export type Connection = ReturnType<typeof createConnection>;

/** The device's connection to its cloud. */
export function createConnection(line: CloudLine, onChange: (connected: boolean) => void) {
  let tellFirst: (connected: boolean) => void;
  let connected: boolean | Promise<boolean> = new Promise<boolean>(resolve => {
    tellFirst = resolve;
  });
  const timeouts = { ...defaultTimeouts };
  /** The requests that go on after their time-out. */
  const late = new Set<AbortController>();
  const files = createFileTurns(late);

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

    /** Ends the downloads of files at a logout. */
    dropFiles: files.drop,

    /** A file for which `seconds` are given comes in the background. */
    async ask<Path extends keyof CloudPaths>(
      path: Path,
      body: CloudPaths[Path]['asks'],
      session?: string,
      seconds?: number,
    ): Promise<CloudAnswer<CloudPaths[Path]['answers']>> {
      if (!(await connected)) throw noConnection();
      const request = { path, session, body };
      const patience = seconds ?? timeouts.read;
      const send = (control: AbortController, onProgress?: () => void) =>
        new Promise<CloudAnswer<CloudPaths[Path]['answers']>>((resolve, reject) => {
          let timer: ReturnType<typeof setTimeout> | undefined;
          const giveUp = () => {
            reject();
            // Without its logout, a session would stay valid in the cloud.
            if (path === 'logout') return;
            if (!bringsWork(request) || late.has(control) || late.size === MOST_LATE) return control.abort();
            late.add(control);
            files.arrange();
            timer = setTimeout(giveUp, MOST_TIMEOUTS * patience * 1000);
          };
          const wait = () => {
            clearTimeout(timer);
            timer = setTimeout(giveUp, patience * 1000);
          };
          const proceed = () => {
            wait();
            onProgress?.();
          };
          const end = () => {
            clearTimeout(timer);
            if (late.delete(control)) files.arrange();
          };
          wait();
          line(request, proceed, control.signal)
            .finally(end)
            .then(answer => resolve(answer as CloudAnswer<never>), reject);
        });
      try {
        return await (getsFile(request)
          ? files.take(JSON.stringify(body), seconds === undefined, send)
          : send(new AbortController()));
      } catch {
        throw noConnection();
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
