/*
 * Tests the host in Chromium against a development server, with a cloud in the tests' own process
 * whose answers they can delay or change. Two addresses are answered by the browser's routes:
 * device starts the host and then exposes the platform, and bare is an empty page of the same
 * origin that reaches the files without a host. The tests share one profile, server and cloud, and
 * later ones find the login and records that earlier ones left, so their order matters. Failures
 * of a browser are imitated by scripts put in front of the worker's own.
 */
import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, type Page, chromium as playwright } from 'playwright-core';
import { createServer, type ViteDevServer } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createCloud } from '~host/cloud';
import { cloudServer } from '~host/cloud/server';
import { chromium } from '../../../tools/chromium.mjs';

const ADA = 'ada@example.com';
const others = ['bob@example.com', 'cleo@example.com'];
const cloud = createCloud({
  records: { User: [ADA, ...others].map(Email => ({ Email, Settings: { IsUserActive: true } })) },
  users: Object.fromEntries([ADA, ...others].map(user => [user, 'secret'])),
  answers: { 'write-work-orders-mobile': () => ({ OrderIds: ['N'] }) },
});

/** A page that starts the host and, in place of the app, loads the calls to it. */
const html = `<!doctype html><body><div id="splash"></div><script type="module">
  import { startHost } from '/host/device/browser/page.ts';
  await startHost();
  document.getElementById('splash').remove();
  globalThis.platform = await import('/src/platform/index.ts');
</script>`;

let server: ViteDevServer;
let browser: BrowserContext;
let profile: string;

beforeAll(async () => {
  // Without hot updates and the discovery of dependencies Vite has no reason to reload a page in
  // the middle of a test.
  server = await createServer({
    plugins: [{ ...cloudServer(cloud), enforce: 'pre' }],
    server: { port: 4173, hmr: false },
    optimizeDeps: { noDiscovery: true },
    // A running `npm start` would lose the files in the other one.
    cacheDir: 'node_modules/.vite/browser',
    logLevel: 'error',
  });
  await server.listen();
  profile = await mkdtemp(join(tmpdir(), 'browser-'));
  await startBrowser();
});

/**
 * The last test calls this again after it has closed the browser. The files in the profile stay,
 * but routes belong to the browser context and have to be set anew.
 */
async function startBrowser() {
  browser = await playwright.launchPersistentContext(profile, {
    executablePath: chromium(),
    // It would answer the pages below, which no server has.
    serviceWorkers: 'block',
  });
  await browser.route('**/device', route => route.fulfill({ contentType: 'text/html', body: html }));
  await browser.route('**/bare', route => route.fulfill({ contentType: 'text/html', body: '' }));
}

afterAll(async () => {
  await browser?.close();
  await server?.close();
  await rm(profile, { recursive: true, force: true });
});

declare const platform: typeof import('~/platform');

/**
 * Returns when the page has loaded, which can be long before the host runs: a second tab has
 * loaded, too, while it waits for the first.
 */
async function openTab(): Promise<Page> {
  const page = await browser.newPage();
  await page.goto(`${server.resolvedUrls?.local[0]}device`);
  return page;
}
/**
 * The page's script sets platform last, after startHost has finished, so its presence shows that
 * the host runs.
 */
const started = (page: Page) => page.waitForFunction(() => 'platform' in globalThis);

/** Waits for the host, too, and fails if the user is told why that takes time. */
function startedUnnoticed(page: Page) {
  const notice = page.getByRole('status').waitFor();
  // If the start wins, the wait for the notice goes on and fails later, at the latest when the
  // page closes. The race has subscribed to it, so that isn't an unhandled rejection.
  return Promise.race([started(page), notice.then(() => expect.fail('The page tells why it waits.'))]);
}

test('records survive a reload, reach the cloud and come back; a second tab waits until the first is closed', async () => {
  const page = await openTab();
  await started(page);
  await page.evaluate(async () => {
    const login = new platform.IntegrationCallDataBuilder('login-user');
    login.setPayload({ email: 'ada@example.com', password: 'secret' });
    await platform.SyncManager.callIntegration(login.build(), true);
    const record = {
      CommentId: 'C',
      ObjectId: 'ada@example.com',
      Text: 'Leaks',
      ChangeControl: { Source: 'MOB', UserId: 'ada@example.com' },
    };
    await platform.DataManager.insertOrUpdateBusinessObject('Comment', null, 'C', record);
    // Reloads the page, which runs the script again.
    await platform.SyncManager.startSync(platform.SyncType.DownloadBundlesOnly);
    // Not awaited, because the reload ends this script, and an evaluation that still waits for a
    // result would fail with it.
    void platform.BundleManager.callBundle('lmf-mobile');
  });
  // In the old page platform is set already, so started alone could be satisfied before the
  // reload. The new bundle name tells the two pages apart.
  await page.waitForFunction(() => globalThis.hostBridge?.launch.bundlename === 'lmf-mobile');
  await started(page);

  const text = await page.evaluate(async () => {
    const { DataManager, SyncManager, IntegrationCallDataBuilder, SyncType } = platform;
    const record = await DataManager.queryBusinessObject('Comment', null, 'C');
    const payload = [{ key: 'C', poolname: 'Comment', data: JSON.stringify(record) }];
    await SyncManager.callIntegration(
      new IntegrationCallDataBuilder('create-update-bo').setPayload(payload).build(),
    );
    await SyncManager.startSync(SyncType.FullSync);
    return JSON.stringify([record, await DataManager.queryBusinessObject('Comment', null, 'C')]);
  });
  // MOB marks the record as the page wrote it, and BAC the one that came back from the cloud. The
  // second entry thus shows that the sync has replaced the local copy.
  expect(JSON.parse(text)).toMatchObject([
    { Text: 'Leaks', ChangeControl: { Source: 'MOB' } },
    { Text: 'Leaks', ChangeControl: { Source: 'BAC' } },
  ]);

  const second = await openTab();
  await second.getByText('The app is open in another tab.').waitFor();
  await page.close();
  await started(second);
  expect(
    await second.evaluate(() => platform.DataManager.queryBusinessObject('Comment', null, 'C')),
  ).toBeTruthy();
  await second.close();
});

/** Tells the page that the browser now keeps it for the back button, or shows it again. */
const turn = (page: Page, type: 'pagehide' | 'pageshow') =>
  page.evaluate(type => void dispatchEvent(new PageTransitionEvent(type, { persisted: true })), type);

test('a page that Safari keeps for its back button leaves the device to others, and starts again when it is back', async () => {
  const kept = await openTab();
  // Chromium gives up such a page itself, so there the host lives on.
  await started(kept);
  await turn(kept, 'pagehide');
  await turn(kept, 'pageshow');
  await kept.evaluate(() => platform.ask('Storage', 'setItem', { key: 'notes', value: 'x' }));

  // Safari has no userAgentData, so without it this page looks like one in Safari. It has to be
  // gone before the page's own scripts run, hence the init script and the reload.
  await kept.addInitScript(() => Reflect.deleteProperty(Navigator.prototype, 'userAgentData'));
  await kept.reload();
  await started(kept);
  await kept.evaluate(() => {
    // The app does this while the user has unsaved input. Browsers only ask if the user has pressed something.
    addEventListener('beforeunload', event => event.preventDefault());
    globalThis.hostBridge?.listen('onHostEnd', () => document.body.append('The host has died.'));
  });
  await kept.mouse.click(9, 9);
  // To dismiss this question means to stay on the page, so a reload about which the browser asks
  // doesn't happen.
  kept.on('dialog', question => question.dismiss());
  await turn(kept, 'pagehide');
  const second = await openTab();
  await startedUnnoticed(second);
  // The listener above would have written this. Giving the device to another tab mustn't look to
  // the app like the death of its host.
  expect(await kept.textContent('body')).not.toContain('died');

  await turn(kept, 'pageshow');
  await kept.getByText('The app is open in another tab.').waitFor();
  // Now the browser keeps a page that still waits.
  await turn(kept, 'pagehide');
  // If the kept page still stood in line, it would get the device now, and the third tab would
  // have to wait behind it.
  await second.close();
  const third = await openTab();
  await startedUnnoticed(third);
  await third.close();
  await turn(kept, 'pageshow');
  await startedUnnoticed(kept);
  await kept.close();
});

test('a page that has slept through changes of the network tells them when it is shown, and nothing else', async () => {
  const page = await openTab();
  await started(page);
  const told = await page.evaluate(async () => {
    const { isNetworkAvailable } = platform.SyncManager;
    const told = [await isNetworkAvailable()];
    globalThis.hostBridge?.listen('onNetworkChange', connected => told.push(connected));
    // The list begins with the first answer, true. Of the four values only the second and the
    // fourth differ from the one before, so just false and true are added, although the page is
    // shown four times.
    for (const isOnline of [true, false, false, true]) {
      // A property of the object itself hides the getter of its prototype. It must be
      // configurable, or the next round couldn't define it again.
      Object.defineProperty(navigator, 'onLine', { configurable: true, value: isOnline });
      document.dispatchEvent(new Event('visibilitychange'));
      // By its answer the host has told the change.
      await isNetworkAvailable();
    }
    return told;
  });
  expect(told).toEqual([true, false, true]);
  await page.close();
});

test('any number of answers can get lost without blocking the line, and records go on after their time-out', async () => {
  const page = await openTab();
  await started(page);
  const aborted: string[] = [];
  page.on('requestfailed', request => aborted.push(request.postDataJSON().body.calls[0].name));
  const call = (name: string, payload: unknown) =>
    page.evaluate(
      async ([name, payload]) => {
        const call = new platform.IntegrationCallDataBuilder(name).setPayload(payload).build();
        // A failed call rejects with a JSON text, so it is turned into the parsed error here.
        // Otherwise Promise.all would end at the first failure and not wait for all six.
        const ask = () => platform.SyncManager.callIntegration(call).then(() => 'answered', JSON.parse);
        return Promise.all(Array.from({ length: 6 }, ask));
      },
      [name, payload] as const,
    );
  const setLimit = (seconds: number) =>
    page.evaluate(seconds => platform.SyncManager.setDefaultSyncReadTimeout(seconds), seconds);

  // This promise never settles, so only the time-out can end a request.
  cloud.delay = () => new Promise(() => undefined);
  await setLimit(0.5);
  const comment = { key: 'L', poolname: 'Comment', data: '{ "CommentId": "L" }' };
  const lost = Array(6).fill(expect.objectContaining({ ErrorCode: 455 }));
  expect(await call('create-update-bo', [comment])).toEqual(lost);
  expect(await call('read-user-mobile', { key: ADA })).toEqual(lost);
  cloud.delay = undefined;
  await setLimit(10);
  await page.evaluate(() => platform.SyncManager.startSync(platform.SyncType.FullSync));
  // All twelve calls failed, but of the six with records only three show up as broken requests,
  // while each of the six questions does. As this is compared after the full sync, it also shows
  // that nothing was broken off once the cloud answered again.
  const [records, questions] = [Array(3).fill('create-update-bo'), Array(6).fill('read-user-mobile')];
  expect(aborted).toEqual([...records, ...questions]);
  await page.close();
});

const note = ['create-update-bo', [{ key: 'N', poolname: 'Comment', data: '{ "CommentId": "N" }' }]] as const;
const newOrder = ['write-work-orders-mobile', { workOrderTasks: [{ taskId: 'N' }] }] as const;
const login = ['login-user', { email: ADA, password: 'secret' }] as const;

// Each row has a call, the status with which it is refused, and what the app hears in the three
// rounds that the title names. The note with 403 ends with 403 if it is refused each time, but
// with 200 if only once, so by then it has been sent again.
test.each([
  ['a note', note, 403, [403, 200, 455]],
  ['a note that is too large', note, 413, [413, 413, 455]],
  ['a note for which there is no time', note, 504, [504, 504, 455]],
  ['a note that breaks off the line', note, 0, [503, 503, 455]],
  ['a new order', newOrder, 500, [500, 200, 455]],
  ['a note without a session', note, 401, [455, 455, 455]],
  ['a login', login, 403, [455, 455, 455]],
])(
  'what the app hears if %s is refused each time, only once, and by a guest network',
  async (_, call, status, heard) => {
    const page = await openTab();
    await started(page);
    const send = () =>
      page.evaluate(([name, payload]) => {
        const call = new platform.IntegrationCallDataBuilder(name).setPayload(payload).build();
        // An answer is reduced to the status within it and a failure to its error code, so that
        // one list of numbers can hold both.
        return platform.SyncManager.callIntegration(call).then(
          answer => answer?.integrationCallResult?.responseObject?.status,
          failure => JSON.parse(failure).ErrorCode,
        );
      }, call);
    /** Refuses requests with this text, and all that aren't sent as JSON. */
    const refuse = (text: string, times?: number) =>
      page.route(
        '**/cloud',
        route => {
          const request = route.request();
          const isJson = request.headers()['content-type'] === 'application/json';
          if (isJson && !request.postData()?.includes(text)) return route.continue();
          // Status 0 means no answer at all: the request is broken off. The others come with an
          // HTML page, as something between the app and the cloud would send it, and not with the
          // cloud's JSON.
          return status
            ? route.fulfill({ status, contentType: 'text/html', body: '<h1>Forbidden</h1>' })
            : route.abort();
        },
        { times },
      );
    await refuse(call[0]);
    const ends = [await send()];
    // The refusal of one round would otherwise still be in force in the next.
    await page.unrouteAll();
    await refuse(call[0], 1);
    ends.push(await send());
    await refuse('');
    ends.push(await send());
    expect(ends).toEqual(heard);
    await page.close();
  },
);

test('removed downloads are gone from the files of the browser, too', async () => {
  cloud.records.put('Comment', { CommentId: 'D', ObjectId: ADA, Text: 'Downloaded words' });
  const page = await openTab();
  await started(page);
  await page.evaluate(async () => {
    await platform.SyncManager.startSync(platform.SyncType.FullSync);
    const record = { CommentId: 'U', Text: 'Unsent words', ChangeControl: { Source: 'MOB' } };
    await platform.DataManager.insertOrUpdateBusinessObject('Comment', null, 'U', record);
  });
  await page.close();
  // Both texts have to be found first. Only this shows that the search works, without which their
  // absence further down would prove nothing.
  expect(await readDisk()).toEqual(['Downloaded words', 'Unsent words']);

  const next = await openTab();
  await started(next);
  await next.evaluate(() => platform.ask('Accounts', 'removeDownloads'));
  await next.close();
  expect(await readDisk()).toEqual(['Unsent words']);
});

/** Has the worker run this script first, which imitates a browser's failures. `times` is for how many starts. */
const changeWorker = (change: string, times?: number) =>
  browser.route(
    '**/browser/worker.ts?*',
    async route => {
      // This asks the server itself, not the routes of earlier tests, and the route set last comes
      // first, so changes don't add up. Without a number of times, though, a change stays in force
      // for later tests until another one replaces it or the browser is closed.
      const response = await route.fetch();
      // The status and the headers stay those of the real response, so the browser still takes the
      // changed text for a script.
      await route.fulfill({ response, body: change + (await response.text()) });
    },
    { times },
  );

/** Names the failure to open a file that is in use as Safari does. */
const safarisName = `
  const { createSyncAccessHandle } = FileSystemFileHandle.prototype;
  FileSystemFileHandle.prototype.createSyncAccessHandle = function () {
    return createSyncAccessHandle.call(this).catch(() => {
      throw new DOMException('In use', 'InvalidStateError');
    });
  };`;

test.each([
  ['Chromium', ''],
  ['Safari', safarisName],
])('unsent records survive a start while %s still closes the files of the last page', async (_, change) => {
  await changeWorker(change);
  const last = await browser.newPage();
  await last.goto(`${server.resolvedUrls?.local[0]}bare`);
  // Plays the part of the last page: a worker opens the host's files and keeps them, so the next
  // start finds them in use. It has to be a worker, because browsers offer these access handles
  // nowhere else.
  await last.evaluate(async () => {
    const hold = async () => {
      const held = [];
      const folder = await (await navigator.storage.getDirectory()).getDirectoryHandle('device');
      for await (const file of (await folder.getDirectoryHandle('.opaque')).values())
        if (file instanceof FileSystemFileHandle) held.push(await file.createSyncAccessHandle());
      postMessage('held');
      // Something has to refer to the handles after the function has ended, or they could be
      // collected as garbage.
      Object.assign(globalThis, { held });
    };
    // The function goes to the worker as its source text, so it may use nothing from outside
    // itself.
    const worker = new Worker(URL.createObjectURL(new Blob([`(${hold})()`])));
    await new Promise(resolve => worker.addEventListener('message', resolve));
    // The end of the worker frees the files. The page opened below has to get through these four
    // seconds without telling the user that it waits.
    setTimeout(() => worker.terminate(), 4000);
  });
  const page = await openTab();
  await startedUnnoticed(page);
  await page.close();
  await last.close();
  expect(await readDisk()).toEqual(['Unsent words']);
});

/**
 * Closes all files and folders upon a message, as Safari does in the background when the device needs memory. After the message
 * "twice" it closes all files but the first once more, when the last of them has just been opened again.
 */
const closesFiles = `
  const files = [];
  const folders = [];
  const closed = new WeakSet();
  let nextTime;
  const closeFrom = first => {
    nextTime = undefined;
    for (const file of files.splice(first)) file.close();
  };
  const watch = (type, method, opened) => {
    const open = type.prototype[method];
    type.prototype[method] = async function (...given) {
      if (closed.has(this)) throw new DOMException('Closed', 'InvalidStateError');
      const result = await open.apply(this, given);
      opened.push(result);
      if (files.length === nextTime) closeFrom(1);
      return result;
    };
  };
  watch(StorageManager, 'getDirectory', folders);
  watch(FileSystemDirectoryHandle, 'getDirectoryHandle', folders);
  watch(FileSystemDirectoryHandle, 'getFileHandle', folders);
  watch(FileSystemFileHandle, 'createSyncAccessHandle', files);
  const memory = new BroadcastChannel('memory');
  memory.onmessage = ({ data }) => {
    const count = files.length;
    closeFrom(0);
    if (data === 'twice') nextTime = count;
    for (const folder of folders.splice(0)) closed.add(folder);
    memory.postMessage('');
  };`;

test('records are stored after the browser has closed the files, also during a sync', async () => {
  await changeWorker(closesFiles);
  const page = await openTab();
  await started(page);
  // Returns only after the worker has closed its files, so what a test does next is sure to meet
  // closed ones.
  const closeFiles = (times = 'once') =>
    page.evaluate(async times => {
      const memory = new BroadcastChannel('memory');
      memory.postMessage(times);
      // A channel doesn't hear what it has sent itself, so this is the worker's answer and not the
      // message above.
      await new Promise(resolve => memory.addEventListener('message', resolve));
    }, times);
  const store = (text: string) =>
    page.evaluate(
      text =>
        platform.DataManager.insertOrUpdateBusinessObject('Comment', null, text, {
          CommentId: text,
          Text: text,
        }),
      text,
    );
  await closeFiles();
  // Each of these logins opens another database.
  await page.evaluate(
    async users => {
      for (const email of users) {
        const login = new platform.IntegrationCallDataBuilder('login-user');
        login.setPayload({ email, password: 'secret' });
        await platform.SyncManager.callIntegration(login.build(), true);
      }
    },
    [ADA, ...others],
  );
  await store('One');
  await closeFiles();
  // Two saves at once find the files closed. Both have to succeed, as the failure of either would
  // end the test.
  await Promise.all([store('Two'), store('Three')]);
  // The worker notes how many files were open. If there were eight, it closes them all, and once
  // the eighth is open again, it closes the second to the eighth once more, in the middle of the
  // recovery.
  await closeFiles('twice');
  // Only the call that is hit may fail.
  await store('Four').catch(() => undefined);
  await store('Four');
  // The cloud holds back its answer until the files are closed, so the sync has to store what it
  // gets without them. The delay removes itself first and thus hits a single answer.
  cloud.delay = () => {
    cloud.delay = undefined;
    return closeFiles();
  };
  await page.evaluate(() => platform.SyncManager.startSync(platform.SyncType.FullSync));
  // A new version is noted after the page has looked for its files.
  cloud.bundles = cloud.bundles.map(bundle => ({ ...bundle, version: '99.0.0' }));
  // Lets the page call this function, though it runs in the tests' process, which then sends the
  // message from the page.
  await page.exposeFunction('closeFiles', closeFiles);
  await page.evaluate(() => {
    const { closeFiles } = globalThis as unknown as { closeFiles(): Promise<undefined> };
    // The page hears that no service worker is registered, as closeFiles returns nothing, but only
    // after its files have been closed.
    navigator.serviceWorker.getRegistration = async () => {
      // By then the cloud has answered.
      await new Promise(resolve => setTimeout(resolve, 1000));
      return closeFiles();
    };
    return platform.SyncManager.startSync(platform.SyncType.DownloadBundlesOnly);
  });
  // After the reload the records can only come from the disk, not from the memory of the old
  // worker.
  await page.reload();
  await started(page);
  const texts = await page.evaluate(() =>
    Promise.all(
      ['One', 'Two', 'Three', 'Four'].map(key =>
        platform.DataManager.queryBusinessObject('Comment', null, key),
      ),
    ),
  );
  expect(texts).toMatchObject([{ Text: 'One' }, { Text: 'Two' }, { Text: 'Three' }, { Text: 'Four' }]);
  await page.close();
});

/** After each message, SQLite breaks off in the middle of one of the next saves, or at once, since its functions are gone. */
const breaksOff = `
  let functions;
  let savesLeft;
  let writes;
  const { instantiateStreaming } = WebAssembly;
  WebAssembly.instantiateStreaming = async (...given) => {
    const started = await instantiateStreaming(...given);
    functions = started.instance.exports.__indirect_function_table;
    return started;
  };
  const breakOff = () => {
    for (let place = 0; place < functions.length; place++) functions.set(place, null);
  };
  const { write, flush } = FileSystemSyncAccessHandle.prototype;
  FileSystemSyncAccessHandle.prototype.write = function (...given) {
    // The first write still belongs to the last save.
    if (savesLeft === 0 && ++writes === 3) breakOff();
    return write.apply(this, given);
  };
  FileSystemSyncAccessHandle.prototype.flush = function () {
    savesLeft--;
    writes = 0;
    flush.call(this);
  };
  const crash = new BroadcastChannel('crash');
  crash.onmessage = ({ data }) => {
    if (data === 'at once') breakOff();
    else savesLeft = 10;
    crash.postMessage('');
  };`;

test('of many waiting saves only the one fails in whose middle SQLite breaks off, and no read', async () => {
  await changeWorker(breaksOff);
  const page = await openTab();
  await started(page);
  const saveMany = (round: number) =>
    page.evaluate(async round => {
      const crash = new BroadcastChannel('crash');
      // This message allows ten more flushes. The third write after the tenth flush then clears
      // the function table of SQLite, so a save is hit in its middle while others of the forty
      // still wait.
      crash.postMessage('');
      await new Promise(resolve => crash.addEventListener('message', resolve));
      const keys = Array.from({ length: 40 }, (_, index) => `${round}.${index}`);
      const saves = keys.map(key =>
        platform.DataManager.insertOrUpdateBusinessObject('Comment', null, key, {
          CommentId: key,
          Text: key,
        }),
      );
      // One of the saves is expected to fail, so all are waited for, and the keys of those that
      // succeeded are kept to be compared with the stored ones.
      const ends = await Promise.allSettled(saves);
      return keys.filter((_, index) => ends[index]?.status === 'fulfilled');
    }, round);
  // The first round leaves SQLite without its functions, so the second can only succeed if the
  // worker has instantiated it again. That also gives the imitation a new table to clear.
  const saved = [await saveMany(1), await saveMany(2)];
  expect(saved.map(({ length }) => length)).toEqual([39, 39]);

  await page.reload();
  await started(page);
  const found = await page.evaluate(async () => {
    const crash = new BroadcastChannel('crash');
    crash.postMessage('at once');
    await new Promise(resolve => crash.addEventListener('message', resolve));
    // The keys of this test consist of round and index, from 1.0 to 2.39. The dot in the pattern
    // leaves out the comments of other tests, such as One.
    const query = new platform.BOQueryBuilder('Comment').setSelection("CommentId LIKE '%.%'").build();
    return [...(await platform.DataManager.queryBusinessObjects(query)).keys()];
  });
  // Equal lists prove two things: no save that was reported as done is lost, and the one that
  // failed has left no record behind.
  expect(found.sort()).toEqual(saved.flat().sort());
  await page.close();
});

/** Without a single free byte Chromium can't even open its storage. */
const withoutRoom = `
  const { getDirectory } = StorageManager.prototype;
  StorageManager.prototype.getDirectory = async function () {
    if ((await this.estimate()).quota < 5000) throw new DOMException('No room', 'InvalidStateError');
    return getDirectory.call(this);
  };`;

test('a full disk is told as such, and the start goes on once there is room', async () => {
  const page = await openTab();
  await started(page);
  // Gives undefined if the text was stored, and the parsed error if it wasn't.
  const write = (size: number) =>
    page.evaluate(
      size => platform.ask('Storage', 'setItem', { key: 'notes', value: 'x'.repeat(size) }).catch(JSON.parse),
      size,
    );
  await write(5);
  const origin = new URL(page.url()).origin;
  const debug = await browser.newCDPSession(page);
  // This is less than the 5,000 bytes below which the changed worker can't open its storage, so
  // that failure lasts exactly as long as the small quota.
  await debug.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1000 });
  expect(await write(30_000_000)).toMatchObject({ ErrorCode: 28 });

  await changeWorker(withoutRoom);
  await page.reload();
  await page.getByText('This device has no storage left.').waitFor();
  // Without a size the override ends, and the page that waits has to go on by itself, without a
  // reload.
  await debug.send('Storage.overrideQuotaForOrigin', { origin });
  await started(page);
  // The large text was meant for the same key. The five letters from before show that the failed
  // write hasn't damaged the old value.
  expect(await page.evaluate(() => platform.ask('Storage', 'getItem', { key: 'notes' }))).toBe('xxxxx');
  expect(await write(10)).toBeUndefined();
  await page.close();
});

test('the page hears that its worker has died, and can restart', async () => {
  const page = await browser.newPage();
  await page.addInitScript(() => {
    // The page makes its worker itself, so the test gets hold of it through the constructor. Each
    // new worker replaces killHost, which therefore ends the latest one.
    globalThis.Worker = class extends Worker {
      constructor(...given: ConstructorParameters<typeof Worker>) {
        super(...given);
        Object.assign(globalThis, { killHost: () => this.terminate() });
      }
    };
  });
  await page.goto(`${server.resolvedUrls?.local[0]}device`);
  await started(page);
  // The wait begins before the restart is caused, since a load event that came earlier would be
  // missed.
  const restarted = page.waitForEvent('load');
  await page.evaluate(async () => {
    const ended = new Promise(resolve => globalThis.hostBridge?.listen('onHostEnd', resolve));
    (globalThis as unknown as { killHost(): void }).killHost();
    await ended;
    // This call must have answered before the page goes.
    setTimeout(() => platform.BundleManager.restartCurrentBundle());
  });
  await restarted;

  // The splash screen goes while the page waits to start again. So the app asks after all.
  await started(page);
  await page.evaluate(async () => {
    const ended = new Promise(resolve => globalThis.hostBridge?.listen('onHostEnd', resolve));
    document.body.insertAdjacentHTML('beforeend', '<div id="splash"></div>');
    (globalThis as unknown as { killHost(): void }).killHost();
    setTimeout(() => document.getElementById('splash')?.remove(), 500);
    await ended;
  });
  await page.reload();

  // Under the splash screen the app can't ask yet, so the page starts again by itself, and soon tells the user.
  const killAtStart = async () => {
    await started(page);
    await page.evaluate(() => {
      document.body.insertAdjacentHTML('beforeend', '<div id="splash"></div>');
      (globalThis as unknown as { killHost(): void }).killHost();
    });
  };
  // The first death under the splash screen has to lead to another load. After the second, which
  // follows at once, the page has to show the notice.
  const startedAgain = page.waitForEvent('load');
  await killAtStart();
  await startedAgain;
  await killAtStart();
  await page.getByText("The app couldn't start. It will try again in a moment.").waitFor();
  await page.close();
});

/** Passes time ten times as fast. */
const isFast = `
  const { setTimeout } = globalThis;
  globalThis.setTimeout = (run, time) => setTimeout(run, time / 10);`;

test('the page loads again if IndexedDB never answers', async () => {
  // The object returned in place of a request never fires an event, so whoever waits for the
  // database waits forever. The change is for one start only, and the worker of the next load gets
  // an IndexedDB that answers.
  await changeWorker(`${isFast} IDBFactory.prototype.open = () => ({});`, 1);
  const page = await openTab();
  // openTab has already waited for the first load event, so this is the one of the reload.
  await page.waitForEvent('load');
  await started(page);
  await page.close();
});

test('a device with a damaged IndexedDB starts after a minute, and a login lasts', async () => {
  await browser.close();
  // Chromium keeps IndexedDB in LevelDB, which can't open a database normally without its
  // manifest. The browser has to be closed meanwhile, as it uses these files.
  for (const file of await readdir(profile, { recursive: true }))
    if (/IndexedDB.*MANIFEST/.test(file)) await rm(join(profile, file));
  await startBrowser();
  // Init scripts run in pages and not in workers, so here it is the page's time that passes
  // faster; in the test before it was the worker's.
  await browser.addInitScript(isFast);
  const page = await openTab();
  await page.getByText('It will try again in a moment.').waitFor();
  await started(page);
  const readUser = () => page.evaluate(() => platform.ask('Accounts', 'getUser'));
  expect(await readUser()).toBe('');

  await page.evaluate(email => {
    const login = new platform.IntegrationCallDataBuilder('login-user');
    return platform.SyncManager.callIntegration(login.setPayload({ email, password: 'secret' }).build());
  }, ADA);
  // The reload shows that the login was written to the disk and not just remembered by the running
  // host.
  await page.reload();
  await started(page);
  expect(await readUser()).toBe(ADA);
  await page.close();
});

/** The words that occur in any of the files that the browser keeps for the app. */
async function readDisk() {
  const page = await browser.newPage();
  await page.goto(`${server.resolvedUrls?.local[0]}bare`);
  const found = await page.evaluate(async () => {
    const words = new Set<string>();
    // Reads the files as raw text and not through SQLite. So it would also find the words of
    // deleted rows whose bytes are still in the file, which a query no longer shows.
    async function search(folder: FileSystemDirectoryHandle) {
      for await (const entry of folder.values()) {
        if (entry instanceof FileSystemDirectoryHandle) await search(entry);
        else if (entry instanceof FileSystemFileHandle)
          for (const [word] of (await (await entry.getFile()).text()).matchAll(/(Downloaded|Unsent) words/g))
            words.add(word);
      }
    }
    await search(await navigator.storage.getDirectory());
    // The order in which a folder lists its files mustn't matter to the comparisons, so the words
    // are sorted: Downloaded comes before Unsent.
    return [...words].sort();
  });
  await page.close();
  return found;
}
