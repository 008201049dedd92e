import type { CloudAnswer, CloudRequest } from '../../protocol';
import { type Launch, startDevice } from '..';
import { openBrowserDisk } from './disk';
import type { ToHost, ToPage } from './messages';

const post = (message: ToPage) => postMessage(message);

async function cloud(request: CloudRequest, onProgress = () => {}): Promise<CloudAnswer> {
  const { ok, body } = await fetch('/cloud', { method: 'POST', body: JSON.stringify(request) });
  const parts = body?.pipeThrough(
    new TransformStream({
      transform(part, passed) {
        onProgress();
        passed.enqueue(part);
      },
    }),
  );
  const answer = await new Response(parts).json();
  // The cloud always answers 200, with its own status in the text. All else comes from a gateway or a guest network.
  if (!ok || typeof answer?.status !== 'number') throw new Error('The cloud was not reached.');
  return answer;
}

/** Only the page can install the app's files. */
const fetchFiles = (isUsed: boolean) =>
  new Promise<boolean>(resolve => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = ({ data }) => resolve(data);
    postMessage({ files: port2, isUsed } satisfies ToPage, [port2]);
  });

/** Waits until no other tab uses the device, and reserves it until this tab is closed. */
async function holdDevice() {
  const hold = (options: LockOptions) =>
    new Promise<boolean>(resolve => {
      navigator.locks.request('device', options, lock => {
        resolve(!!lock);
        return lock && new Promise(() => undefined);
      });
    });
  if (await hold({ ifAvailable: true })) return;
  post({ notice: 'The app is open in another tab. It starts here as soon as that tab is closed.' });
  await hold({});
}

async function start(launch: Launch) {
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

addEventListener('message', async ({ data }: MessageEvent<ToHost>) => {
  if ('launch' in data) {
    device = start(data.launch);
    device.catch(error => post({ notice: `The device can't start: ${error}` }));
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
