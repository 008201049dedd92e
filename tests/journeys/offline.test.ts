import { mkdtemp, rm } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { testIds } from '~/components/testIds';
import { LENA } from '~host/demo/people';
import { deploy } from '~tests/deploy';
import {
  askDevice,
  logIn,
  prepareJourneys,
  pressButton,
  restart,
  untilFetched,
  untilReady,
} from '~tests/journey';

const start = prepareJourneys();

/** What the server serves. */
const folder = await mkdtemp(join(tmpdir(), 'app-'));
afterAll(() => rm(folder, { recursive: true }));

/** Logs in on a new device and waits until it has all files of the first version. */
async function startFirstVersion() {
  deploy(folder, 1);
  const started = await start('phone', {}, folder);
  // Each start takes long while the machine is busy.
  started.page.setDefaultTimeout(90_000);
  await logIn(started.page, LENA);
  await untilReady(started.page);
  await untilFetched(started.page);
  return started;
}

const answer = (status: number, type: string, text: string) => (response: ServerResponse) =>
  response.writeHead(status, { 'Content-Type': type }).end(text);

/** What comes in place of the answers of the app's server and its cloud, and for which paths. */
const lies: [string, RegExp, (response: ServerResponse) => unknown][] = [
  ['a page in place of one script', /assets\/app-/, answer(200, 'text/html', 'Under maintenance')],
  ['a line that breaks after the page', /assets/, response => response.destroy()],
  ['silence', /./, () => undefined],
  ['a gateway that is down', /./, answer(503, 'text/html', 'Try again later')],
  ['the login of a guest network', /./, answer(200, 'text/html', '{ "login": "here" }')],
  ["a gateway's refusal", /cloud/, answer(403, 'application/json', '{ "status": 403 }')],
  ['a cloud that fails at everything', /cloud/, answer(500, 'text/plain', 'Internal Server Error')],
];

/** The version of the files that the page consists of. */
const readVersion = (page: Page) =>
  page.evaluate(() =>
    Number(/-v(\d+)\.js$/.exec(document.querySelector<HTMLScriptElement>('script[src]')?.src ?? '')?.[1]),
  );

/** Waits until the whole version is on the device. The next start shows it, if the page doesn't already. */
const untilArrived = (page: Page, version: number) =>
  page.waitForFunction(async version => {
    const registration = await navigator.serviceWorker.getRegistration();
    return (
      registration?.waiting ||
      document.querySelector<HTMLScriptElement>('script[src]')?.src.endsWith(`-v${version}.js`)
    );
  }, version);

test('the app opens with unsent work whatever the network answers, and new versions come whole or not at all', async () => {
  const { page, cloud, gateway } = await startFirstVersion();
  let version = 1;
  for (const [lie, path, send] of lies) {
    const answered: ServerResponse[] = [];
    gateway.answer = (request, response, next) => {
      if (!path.test(request.url ?? '')) return next();
      answered.push(response);
      send(response);
    };
    deploy(folder, version + 1);
    const ChangeControl = { Source: 'MOB', UserId: LENA };
    const record = { CommentId: lie, ObjectId: LENA, Text: lie, ChangeControl };
    await askDevice(page, 'insertOrUpdateBusinessObject', { poolname: 'Comment', key: lie, record });
    await restart(page);
    await page.getByText('Pump leaks in the boiler room').waitFor();
    expect(await askDevice(page, 'queryBusinessObjects', { poolname: 'Comment' })).toContain(lie);
    // If only the cloud's answers are wrong, the new files may already be here.
    const isNewPossible = !path.test('/assets/app-');
    expect(await readVersion(page), lie).toBeOneOf([version, ...(isNewPossible ? [version + 1] : [])]);

    gateway.answer = undefined;
    for (const response of answered) response.destroy();
    await restart(page);
    await untilReady(page);
    await untilArrived(page, ++version);
    await expect.poll(() => cloud.records.get('Comment', lie)).toBeTruthy();
  }
}, 600_000);

test('a note on which the cloud fails holds up no others, and the user hears of it alone', async () => {
  const { page, cloud } = await startFirstVersion();
  await page.context().route('**/cloud', route => {
    const isBad = route.request().postData()?.includes('Note 7.');
    return isBad ? route.fulfill({ status: 500, body: 'Internal Server Error' }) : route.continue();
  });
  const ChangeControl = { Source: 'MOB', UserId: LENA };
  for (let i = 0; i < 25; i++) {
    const key = `note-${i}`;
    const record = { CommentId: key, ObjectId: LENA, Text: `Note ${i}.`, ChangeControl };
    await askDevice(page, 'insertOrUpdateBusinessObject', { poolname: 'Comment', key, record });
  }
  await page.getByTestId(testIds.header.syncButton).click();
  const message = page.getByText('Something is wrong, try again later');
  await message.first().waitFor();
  expect(await message.allTextContents()).toEqual([
    'Note 7. (Comments): Something is wrong, try again later',
  ]);
  const arrived = cloud.records.list('Comment').filter(({ Text }) => String(Text).startsWith('Note '));
  expect(arrived).toHaveLength(24);
});

test("the app comes from the server if the browser can't read its cache, also when only a newer version is there", async () => {
  const { page } = await startFirstVersion();
  await page
    .context()
    .serviceWorkers()[0]
    ?.evaluate(() => {
      CacheStorage.prototype.match = () => Promise.reject(new DOMException('Damaged', 'UnknownError'));
    });
  for (const version of [1, 2]) {
    deploy(folder, version);
    await restart(page);
    await untilReady(page);
    expect(await readVersion(page)).toBe(version);
  }
});

test.each(['index', 'page'])(
  'without the script "%s", which the browser has lost, a newer version starts once no other tab needs the files',
  async name => {
    const { page } = await startFirstVersion();
    deploy(folder, 2);
    await page.evaluate(async name => {
      await caches.open('pdfjs-1.0.0');
      const [files = ''] = await caches.keys();
      const cache = await caches.open(files);
      const lost = (await cache.keys()).filter(({ url }) => url.includes(`/assets/${name}-`));
      for (const request of lost) await cache.delete(request, { ignoreVary: true });
    }, name);
    const next = await page.context().newPage();
    await next.goto(page.url());
    await untilArrived(page, 2);
    // It tries again.
    for (let tries = 0; tries < 2; tries++) await next.waitForEvent('load');
    expect(await readVersion(page)).toBe(1);

    await page.close();
    await expect.poll(() => readVersion(next).catch(() => undefined)).toBe(2);
    await untilReady(next);
    expect(await next.evaluate(() => caches.has('pdfjs-1.0.0'))).toBe(false);
  },
  300_000,
);

test('the question "App Update" comes once the new files are here, and the restart shows them', async () => {
  const { page, cloud, gateway } = await startFirstVersion();
  const question = page.getByText('A new app version is available.');
  async function sync() {
    await page.getByTestId(testIds.header.syncButton).click();
    await untilReady(page);
  }
  const held: ServerResponse[] = [];
  gateway.answer = ({ url = '' }, response, next) =>
    url.includes('/assets/') ? held.push(response) : next();
  deploy(folder, 2);
  cloud.bundles = cloud.bundles.map(bundle => ({ ...bundle, version: '99.0.0' }));
  await sync();
  expect(await question.isVisible()).toBe(false);

  gateway.answer = undefined;
  for (const response of held) response.destroy();
  await sync();
  await untilArrived(page, 2);
  if (!(await question.isVisible())) await sync();
  await question.waitFor();

  // Another tab must not take the files away from this one.
  const other = await page.context().newPage();
  await other.goto(page.url());
  await other.getByText('The app is open in another tab.').waitFor();
  expect(await readVersion(other)).toBe(1);
  await other.close();

  await pressButton(page, 'Confirm');
  await expect.poll(() => readVersion(page).catch(() => undefined)).toBe(2);
  await untilReady(page);

  // A tab that has waited since an earlier version begins with the newest, too.
  const next = await page.context().newPage();
  await next.goto(page.url());
  await next.getByText('The app is open in another tab.').waitFor();
  deploy(folder, 3);
  await sync();
  await untilArrived(page, 3);
  await page.close();
  await expect.poll(() => readVersion(next).catch(() => undefined)).toBe(3);
  await untilReady(next);
}, 600_000);
