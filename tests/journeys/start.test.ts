import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { AYLIN, LENA } from '~host/demo/people';
import { logIn, prepareJourneys, restart, untilReady } from '~tests/journey';

const start = prepareJourneys();

declare global {
  /** Whether the page has once shown neither the splash screen nor a heading. */
  var wasEmpty: boolean;
  /** The language of the page when it had loaded. */
  var firstLanguage: string;
}

/** Runs in the page before the app, and looks at each of its frames. */
function watchFrames() {
  globalThis.wasEmpty = false;
  const look = () => {
    globalThis.wasEmpty ||= !document.querySelector('#splash, #root [role=heading], #root h1');
    requestAnimationFrame(look);
  };
  addEventListener('DOMContentLoaded', look);
}

test.concurrent('the app follows the start-up bundle on the same page, also after a failure', async ({
  expect,
}) => {
  const { page, cloud } = await start('phone');
  await page.getByTestId(testIds.login.screen).waitFor();
  let loads = 0;
  page.on('load', () => loads++);
  await page.addInitScript(watchFrames);
  const isUnbroken = async () => !(await page.evaluate(() => wasEmpty));

  // Without a connection, a device that doesn't have the app yet can't start it.
  const { origin, href } = new URL(page.url());
  const browser = await page.context().newCDPSession(page);
  await page.goto('about:blank');
  await browser.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
  cloud.offline = true;
  loads = 0;
  await page.goto(href);
  await page.getByTestId(testIds.synchronize.submit).click();
  await page.getByText('Could not communicate with the cloud.').waitFor();
  await page.getByText('Close', { exact: true }).click();
  cloud.offline = false;
  await page.getByTestId(testIds.synchronize.submit).click();
  await page.getByTestId(testIds.login.screen).waitFor();
  expect(await page.getByRole('main').count()).toBe(1);
  expect([loads, await isUnbroken()]).toEqual([1, true]);

  await logIn(page, LENA);
  await untilReady(page);
  await restart(page);
  await untilReady(page);
  expect([loads, await isUnbroken()]).toEqual([2, true]);
  // The browser's own reload leads back to the app.
  await page.reload();
  await untilReady(page);
  expect(await page.evaluate(() => hostBridge?.launch.bundlename)).toBe('lmf-mobile');
});

test.concurrent('the page loads again by itself if a broken connection has cut off a part of the app', async ({
  expect,
}) => {
  const { page } = await start('phone', { serviceWorkers: 'block' });
  let loads = 0;
  page.on('request', request => {
    if (request.isNavigationRequest()) loads++;
  });
  for (const part of [/assets.index-/, /assets.src-/, /assets.app-/, /assets.worker-/]) {
    loads = 0;
    await page.route(part, route => (loads > 1 ? route.continue() : route.abort()));
    await restart(page);
    await page.getByTestId(testIds.login.screen).waitFor();
    expect(loads).toBe(2);
  }
});

/** Runs in the page before the app, and adds a script that never arrives, as an extension or a virus scanner can do. */
function addForeignScript() {
  addEventListener('DOMContentLoaded', () => {
    const script = document.createElement('script');
    script.src = '/scanner.js';
    document.head.append(script);
  });
}

test.concurrent("the page waits for a slow server when its first script is missing, and can do without others' scripts", async ({
  expect,
}) => {
  const { page, gateway } = await start('phone', { serviceWorkers: 'block' });
  let loads = 0;
  page.on('request', request => {
    if (request.isNavigationRequest()) loads++;
  });
  await page.route(/assets.index-/, route => (loads > 1 ? route.continue() : route.abort()));
  await page.route('/scanner.js', route => route.abort());
  await page.addInitScript(addForeignScript);
  gateway.answer = ({ url }, _, next) => (url === '/' ? setTimeout(next, 4000) : next());
  await restart(page);
  await page.getByTestId(testIds.login.screen).waitFor();

  // The page would load again after three seconds.
  gateway.answer = undefined;
  await page.waitForTimeout(5000);
  expect(loads).toBe(2);
});

test.concurrent('the page begins with the language that the app had last', async ({ expect }) => {
  const { page } = await start('phone');
  await page.getByTestId(testIds.login.screen).waitFor();
  await page.addInitScript(() =>
    addEventListener('load', () => {
      globalThis.firstLanguage = document.documentElement.lang;
    }),
  );
  const readLanguages = () => page.evaluate(() => [firstLanguage, document.documentElement.lang]);

  // As on a new device.
  await page.evaluate(() => localStorage.clear());
  await restart(page);
  await page.getByTestId(testIds.login.screen).waitFor();
  expect(await readLanguages()).toEqual(['', 'en']);
  await logIn(page, AYLIN);
  await untilReady(page);
  await restart(page);
  await untilReady(page);
  expect(await readLanguages()).toEqual(['de', 'de']);
});

test.concurrent("the app starts if the browser can't store notes for the page, also at the second try", async () => {
  const { page } = await start('phone');
  await page.addInitScript(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('No room', 'QuotaExceededError');
    };
  });
  await page.route(/assets.worker-/, route => route.abort(), { times: 1 });
  await restart(page);
  await page.getByTestId(testIds.login.screen).waitFor();
});

test.concurrent('without WebAssembly the page says once that it needs it', async ({ expect }) => {
  const { page } = await start('phone', { locale: 'fr-FR' });
  await page.route(/assets.worker-/, async route => {
    const response = await route.fetch();
    await route.fulfill({ response, body: `delete globalThis.WebAssembly; ${await response.text()}` });
  });
  let loads = 0;
  page.on('load', () => loads++);
  await restart(page);
  await page.getByText('a désactivé WebAssembly').waitFor();
  // The first other try would come after a second.
  await page.waitForTimeout(3000);
  expect(loads).toBe(1);
});

test.concurrent('without HTTPS the page says once that it needs it', async ({ expect }) => {
  const { page } = await start('phone', { locale: 'de-DE' });
  const [insecure, { origin }] = ['http://service.example', new URL(page.url())];
  await page.route(`${insecure}/**`, async route => {
    const response = await route.fetch({ url: route.request().url().replace(insecure, origin) });
    await route.fulfill({ response });
  });
  let loads = 0;
  page.on('load', () => loads++);
  await page.goto(insecure);
  await page.getByText('Die Adresse muss mit https beginnen.').waitFor();
  // The first other try would come after a second.
  await page.waitForTimeout(3000);
  expect(loads).toBe(1);
  // On a busy machine some files are still on their way when the browser closes.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});
