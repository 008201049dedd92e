import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect } from 'vitest';
import { testIds } from '~/components/testIds';
import { PASSWORD } from '~host/demo/people';
import { chromium as findChromium } from '../tools/chromium.mjs';
import { cameraArguments, showToCamera } from './fakeCamera';
import { startServer } from './server';

const sizes = { phone: { width: 390, height: 844 }, tablet: { width: 1280, height: 800 } };
type Size = keyof typeof sizes;

/** Prepares the tests of one file, which can run at the same time. */
export function prepareJourneys() {
  let profiles: string;
  const browsers: BrowserContext[] = [];
  const servers: { stop(): Promise<void> }[] = [];
  /** Messages of the browser that the content-security policy has blocked something. */
  const violations: string[] = [];
  beforeAll(async () => {
    profiles = await mkdtemp(join(tmpdir(), 'journeys-'));
  });
  afterEach(() => expect(violations.splice(0)).toEqual([]));
  afterAll(async () => {
    await Promise.all(browsers.map(browser => browser.close()));
    await Promise.all(servers.map(server => server.stop()));
    await rm(profiles, { recursive: true, force: true });
  });

  /**
   * Starts the built app on a new device with its own cloud. The device has a camera, which the app may use. `show`
   * holds a QR code with this text before it, or takes it away; call it before the camera opens. `join` starts another
   * device with the same cloud. `gateway` can answer in place of the server. The app comes from the folder, if one is
   * given.
   */
  return async (size: Size, options?: BrowserContextOptions, folder?: string) => {
    const server = await startServer(undefined, folder);
    servers.push(server);
    const join = (size: Size) => startDevice(server.url, size);
    return {
      ...(await startDevice(server.url, size, options)),
      cloud: server.cloud,
      gateway: server.gateway,
      join,
    };
  };

  async function startDevice(url: string, size: Size, options?: BrowserContextOptions) {
    // Without a profile of its own, the browser takes many times longer for each access to the device's databases.
    const profile = await mkdtemp(join(profiles, 'device-'));
    const camera = join(profile, 'camera.y4m');
    const show = (code?: string) => showToCamera(camera, code);
    await show();
    const browser = await chromium.launchPersistentContext(profile, {
      executablePath: findChromium(),
      // As on phones, a finger that pulls the page down loads it again.
      args: [...cameraArguments(camera), '--pull-to-refresh=1'],
      permissions: ['camera'],
      // On Windows, Chrome ignores TZ.
      timezoneId: process.env.TZ,
      viewport: sizes[size],
      ...options,
    });
    browsers.push(browser);
    const [blank = await browser.newPage()] = browser.pages();
    const page = await browser.newPage();
    page.setDefaultTimeout(30_000);
    page.on('console', message => {
      if (message.text().includes('Content Security Policy')) violations.push(message.text());
    });
    // Otherwise the app would warn of unsent work. Browsers grant this to pages that are used often. The page itself must
    // have no session, or it doesn't notice when it is offline.
    const debug = await browser.newCDPSession(blank);
    await debug.send('Browser.setPermission', {
      permission: { name: 'persistent-storage' },
      setting: 'granted',
      origin: new URL(url).origin,
    });
    await page.goto(url);
    return { page, show };
  }
}

/** Kills the app and starts it again. Like a real device this begins with the start-up bundle. */
export async function restart(page: Page) {
  await page.evaluate(() => sessionStorage.clear());
  await page.reload();
}

/**
 * Ends the app as phones do: some time after the user has gone to another one, and without telling the page. Answers the page on
 * which it starts again, after what the user does elsewhere.
 */
export async function endInBackground(page: Page, elsewhere?: () => Promise<void>) {
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  // The device answers once it has done what the app has asked for before.
  await askDevice(page, 'generateUUID', {}, 'UtilsManager');
  const next = await page.context().newPage();
  const ended = page.waitForEvent('crash');
  page.goto('chrome://crash').catch(() => undefined);
  await ended;
  await elsewhere?.();
  await next.goto(new URL(page.url()).origin);
  await page.close();
  return next;
}

/** Logs in by password. */
export async function logIn(page: Page, email: string, password = PASSWORD) {
  const { fields, submit } = testIds.login;
  await page.getByTestId(fields.username).fill(email);
  await page.getByTestId(submit).click();
  await page.getByTestId(fields.password).fill(password);
  await page.getByTestId(submit).click();
}

/** Waits until the app is open and has loaded everything. */
export async function untilReady(page: Page) {
  await page.getByTestId(testIds.header.syncButton).first().waitFor();
  await page.getByTestId(testIds.root.loading).waitFor({ state: 'detached' });
}

/** Waits until the device has the files that the app may need without a connection. */
export async function untilFetched(page: Page) {
  await page.waitForFunction(() => navigator.serviceWorker.controller?.state === 'activated');
}

/** Calls the device, by default its record store, as screens do. */
export const askDevice = (
  page: Page,
  method: string,
  parameters: Record<string, unknown>,
  manager = 'DataManager',
) =>
  page.evaluate(
    ([method, parameters, manager]) =>
      new Promise<string>((resolve, reject) => {
        const call = { version: 2, manager, method, parameters };
        const answer = (found: unknown) =>
          resolve(JSON.stringify([...((found as Map<string, object>) ?? [])]));
        globalThis.hostBridge?.call(call, answer, reject);
      }),
    [method, parameters, manager] as const,
  );

/** Waits until this text can be seen. Of several, the last one counts, which lies on top. */
export const see = (page: Page, text: string) =>
  page.getByText(text).filter({ visible: true }).last().waitFor();

/** Waits for a message and closes it. */
export async function dismiss(page: Page, text: string) {
  await page.getByText(text).waitFor();
  await page.getByText('Close', { exact: true }).click();
}

/** Presses the button with this name that lies on top. One that shows a spinner ignores presses until it is ready. */
export const pressButton = (page: Page, name: string | RegExp) =>
  page
    .getByRole('button', { name, exact: true })
    .and(page.locator(':not([aria-busy=true])'))
    .filter({ visible: true })
    .last()
    .click();

export async function openMenu(page: Page) {
  await page.getByTestId(testIds.header.burgerMenuButton).first().click();
}

/** Goes through the steps of an order's report and sends it. Signatures are left out. */
export async function sendReport(page: Page) {
  const next = page.getByRole('button', { name: 'Next' });
  const send = page.getByRole('button', { name: 'SEND' });
  while (!(await send.isVisible())) await next.click();
  await send.click();
  await send.waitFor({ state: 'detached' });
}
