import { busyStatuses } from '~/platform';
import type { CloudAnswer, CloudLine, CloudRequest } from '../../protocol';
import { type Launch, startDevice } from '..';
import { bodyOf, bringsWork } from '../connection';
import { openBrowserDisk } from './disk';
import type { ToHost, ToPage } from './messages';
import { noticeText } from './notices';
import { isFull, isOfFullDisk, untilRoom } from './room';

const post = (message: ToPage) => postMessage(message);

/** Requests with more characters cost data volume. Most of them contain a picture. */
const LARGE = 100_000;

/** Answers the cloud's answer, or only a status if the request was refused without one. */
async function send(request: CloudRequest, onProgress = () => {}, signal?: AbortSignal) {
  const content = JSON.stringify(request);
  const response = await fetch('/cloud', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: content,
    signal,
  }).catch(failure => {
    if (signal?.aborted || !bringsWork(request)) throw failure;
  });
  // The line broke off. If the cloud answers something else, it has no time for this request.
  if (!response) return { answer: { status: 503 }, isRefused: true, isFinal: true };
  const { ok, status, body } = response;
  const parts = body?.pipeThrough(
    new TransformStream({
      transform(part, passed) {
        onProgress();
        passed.enqueue(part);
      },
    }),
  );
  const answer = await new Response(parts).json().catch(() => undefined);
  if (ok && typeof answer?.status === 'number') return { answer: answer as CloudAnswer, isRefused: false };
  // A guest network can answer a page of its own.
  if (ok || status === 401 || !bringsWork(request)) throw new Error('The cloud was not reached.');
  const isFinal = [413, ...busyStatuses].includes(status) || content.length > LARGE;
  return { answer: { status }, isRefused: true, isFinal };
}

/**
 * The cloud answers 200, with its own status in the text. All else mostly comes from a gateway or a guest network, and counts as no
 * connection. But a firewall can also refuse a single record, and a cloud can fail on one. That must reach the app, or this record
 * would hold up all others. So this asks the cloud something else. If that is answered, it sends the record once more, since a
 * disturbance may just have ended. Only what is large, or for which there was no time, would travel in vain.
 */
const cloud: CloudLine = async (request, ...rest) => {
  const { answer, isRefused, isFinal } = await send(request, ...rest);
  if (!isRefused) return answer;
  bodyOf(await cloud({ ...request, path: 'bundles', body: null }, ...rest));
  return isFinal ? answer : (await send(request, ...rest)).answer;
};

/** Only the page can install the app's files. */
const fetchFiles = (isUsed: boolean) =>
  new Promise<boolean>(resolve => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = ({ data }) => resolve(data);
    postMessage({ files: port2, isUsed } satisfies ToPage, [port2]);
  });

/** Reserves a lock until this worker ends. Answers whether that worked. */
const hold = (name: string, options: LockOptions = {}) =>
  new Promise<boolean>((resolve, reject) => {
    navigator.locks
      .request(name, options, lock => {
        resolve(!!lock);
        return lock && new Promise(() => undefined);
      })
      .catch(failure => (options.signal?.aborted ? resolve(false) : reject(failure)));
  });

/**
 * Waits until no other tab uses the device, and reserves it until this tab is closed. For its back button, a browser can keep a
 * page that the user has left, and the device with it. Only a new request makes it give up that page.
 */
async function holdDevice() {
  if (await hold('device', { ifAvailable: true })) return;
  post({ notice: noticeText('otherTab') });
  while (!(await hold('device', { signal: AbortSignal.timeout(2000) })));
}

async function start(launch: Launch) {
  const lock = `host ${crypto.randomUUID()}`;
  await hold(lock);
  post({ lock });
  // This fails if the browser gives the app no storage. Then it's no use to wait for another tab.
  await navigator.storage.getDirectory();
  await holdDevice();
  const device = await startDevice({
    disk: await openBrowserDisk(),
    cloud,
    fetchFiles,
    launch,
    start: bundlename => post({ start: bundlename }),
    tell: (event, data) => post({ event, data: data as never }),
    log: console.error,
  });
  post({ launch: device.launch });
  return device;
}

let device: ReturnType<typeof start>;

/**
 * Tells why the host can't start. Without HTTPS, browsers lack much of what it needs. Strict security modes turn off WebAssembly,
 * in which the database runs. Some private windows have no storage for the app. No other try would change that. If the disk is
 * full, or was until a moment ago, the page starts again as soon as there is room.
 */
async function explain(failure: unknown, { bundlename }: Launch) {
  if (!isSecureContext) return post({ notice: noticeText('insecure') });
  if (!('WebAssembly' in globalThis)) return post({ notice: noticeText('noWebAssembly') });
  if (failure instanceof DOMException && failure.name === 'SecurityError')
    return post({ notice: noticeText('noStorage') });
  const isRoomMissing = await isFull();
  if (!isRoomMissing && !isOfFullDisk(failure)) return post({ defect: `${failure}` });
  if (isRoomMissing) post({ notice: noticeText('storageFull') });
  await untilRoom();
  post({ start: bundlename });
}

addEventListener('message', async ({ data }: MessageEvent<ToHost>) => {
  if ('launch' in data) {
    device = start(data.launch);
    device.catch(failure => explain(failure, data.launch));
  } else if ('next' in data) {
    (await device).followStartUp(data.next);
  } else if ('connected' in data) {
    (await device).setConnected(data.connected);
  } else {
    const { id, call } = data;
    const { answer } = await device;
    answer(call).then(
      answer => post({ id, answer }),
      failure => post({ id, failure }),
    );
  }
});
