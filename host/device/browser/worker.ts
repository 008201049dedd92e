import type { CloudAnswer, CloudRequest } from '../../protocol';
import { type Launch, startDevice } from '..';
import { openBrowserDisk } from './disk';
import type { ToHost, ToPage } from './messages';

const post = (message: ToPage) => postMessage(message);

async function cloud(request: CloudRequest, onProgress = () => {}): Promise<CloudAnswer> {
  const { body } = await fetch('/cloud', { method: 'POST', body: JSON.stringify(request) });
  const parts = body?.pipeThrough(
    new TransformStream({
      transform(part, passed) {
        onProgress();
        passed.enqueue(part);
      },
    }),
  );
  return new Response(parts).json();
}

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
