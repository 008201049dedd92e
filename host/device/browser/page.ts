import type { HostCall, LaunchProperties } from '~/platform';
import type { Launch } from '..';
import { createBridge, type Tell } from '../bridge';
import { fetchFiles, findNewer } from './installation';
import type { ToHost, ToPage } from './messages';
import { removeNotice, showNotice, startAgain } from './recovery';

const platforms: readonly string[] = ['android', 'ios', 'windows'] satisfies LaunchProperties['platform'][];

/**
 * The bundle and the platform of this tab. It starts with the start-up bundle. The address can choose the platform to
 * imitate: `?platform=ios`.
 */
function readLaunch(): Launch {
  const asked = new URLSearchParams(location.search).get('platform') ?? '';
  const platform = (platforms.includes(asked) ? asked : 'android') as Launch['platform'];
  const isTablet = Math.min(screen.width, screen.height) >= 600;
  return {
    platform,
    bundlename: readKeptName(),
    device: { name: 'Browser', type: isTablet ? 'Tablet' : 'Handset', hasNotch: platform === 'ios' },
    // OpenStreetMap allows this only for trying things out. Whoever serves the built app needs tiles of their own.
    mapTiles: import.meta.env.DEV ? openStreetMap : undefined,
  };
}

const openStreetMap: LaunchProperties['mapTiles'] = {
  address: 'https://tile.openstreetmap.org/{z}/{x}/{y}.png',
  credit: '© OpenStreetMap contributors',
  creditLink: 'https://www.openstreetmap.org/copyright',
};

/** Loads the page again, which starts a new host with this bundle. */
function start(bundlename: string | null) {
  keepName(bundlename);
  isRestarting = true;
  location.reload();
}

function readKeptName() {
  try {
    return sessionStorage.getItem('bundle');
  } catch {
    // All cookies are blocked. The worker has no storage either, and tells the user.
    return null;
  }
}

function keepName(bundlename: string | null) {
  try {
    if (bundlename === null) sessionStorage.removeItem('bundle');
    else sessionStorage.setItem('bundle', bundlename);
  } catch {
    // The browser can't store it. The next page then begins with the start-up bundle, which leads to the app.
  }
}

/** The app has asked for a restart itself, so the browser must not ask about unsaved input. */
let isRestarting = false;

/**
 * Starts the host in a worker and connects the page to it. Afterwards the page can run the app. A change of the bundle loads
 * the page again. Only the app can follow the start-up bundle on the same page, with the same host: then `runNext` is called.
 */
export async function startHost(runNext?: () => void): Promise<void> {
  const worker = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' });
  const post = (message: ToHost) => worker.postMessage(message);
  const tellConnection = () => post({ connected: navigator.onLine });

  post({ launch: readLaunch() });
  // The first listener can stop those of the app.
  addEventListener('beforeunload', event => isRestarting && event.stopImmediatePropagation());
  let tell: Tell = () => undefined;
  let hasEnded = false;
  // For its back button, Safari keeps a page that the user has left. The worker would go on holding the device, and the next page
  // would wait for a tab that nobody can close. Chromium gives up the kept page as soon as another one asks for the device.
  window.addEventListener('pagehide', ({ persisted }) => {
    if (!persisted || 'userAgentData' in navigator) return;
    hasEnded = true;
    worker.terminate();
    isRestarting = true;
    addEventListener('pageshow', () => location.reload());
  });
  const launch = await launched(worker, async () => {
    if (hasEnded) return;
    hasEnded = true;
    if (!(await startAgain())) tell('onHostEnd', undefined);
  });
  let { bundlename } = launch;
  tell = connect();
  tellConnection();
  addEventListener('online', tellConnection);
  addEventListener('offline', tellConnection);
  document.addEventListener('visibilitychange', () => {
    // In the background the page may have missed a change.
    tellConnection();
    tell('onAppStateChange', document.hidden ? 'background' : 'active');
  });

  const open = new Map<number, { resolve: (answer: unknown) => void; reject: (failure: unknown) => void }>();
  let lastId = 0;
  function ask(call: HostCall) {
    if (hasEnded && call.method === 'restartCurrentBundle') start(bundlename);
    return new Promise((resolve, reject) => {
      open.set(++lastId, { resolve, reject });
      post({ id: lastId, call });
    });
  }
  worker.onmessage = ({ data }: MessageEvent<ToPage>) => {
    if ('answer' in data) open.get(data.id)?.resolve(data.answer);
    else if ('failure' in data) open.get(data.id)?.reject(data.failure);
    else if ('event' in data) tell(data.event, data.data);
    else if ('start' in data) startNext(data.start);
    else if ('files' in data) fetchFiles(data.isUsed).then(areHere => data.files.postMessage(areHere));
    if ('id' in data) open.delete(data.id);
  };

  /** Each run of a bundle has a bridge of its own, so nobody hears the events of the next run. */
  function connect() {
    const { bridge, tell } = createBridge({ ...launch, bundlename }, ask);
    globalThis.hostBridge = bridge;
    return tell;
  }

  const splash = document.getElementById('splash');

  async function startNext(next: string | null) {
    if (!runNext || bundlename !== null || next === null || (await findNewer())) return start(next);
    bundlename = next;
    keepName(next);
    post({ next });
    tell = connect();
    runNext();
    // It lies over the page again until the app has something to show. The start-up bundle can't close it any more.
    if (splash) document.body.append(splash);
  }
}

/** Waits until the host runs. Until then the page shows why it can't start. `onEnd` hears if the worker dies at any time. */
function launched(worker: Worker, onEnd: () => void) {
  return new Promise<LaunchProperties>(resolve => {
    // A broken connection has cut off the worker's script.
    worker.onerror = () => startAgain();
    worker.onmessage = ({ data }: MessageEvent<ToPage>) => {
      if ('lock' in data) navigator.locks.request(data.lock, onEnd);
      else if ('notice' in data) showNotice(data.notice);
      else if ('start' in data) start(data.start);
      else if ('defect' in data) startAgain(data.defect);
      else if ('launch' in data) {
        worker.onerror = null;
        removeNotice();
        resolve(data.launch);
      }
    };
  });
}
