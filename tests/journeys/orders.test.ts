import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { AYLIN, LENA, PASSWORD } from '~host/demo/people';
import { startServer } from '~tests/server';
import { chromium as findChromium } from '../../tools/chromium.mjs';

let server: Awaited<ReturnType<typeof startServer>>;
let browser: Browser;

beforeAll(async () => {
  server = await startServer();
  browser = await chromium.launch({ executablePath: findChromium() });
});
afterAll(async () => {
  await browser.close();
  await server.stop();
});

async function logIn(page: Page, email: string) {
  await page.getByPlaceholder('E-mail').fill(email);
  await page.getByPlaceholder('Password').fill(PASSWORD);
  await page.getByText('Log in').click();
}

test('a device keeps the orders of each user, also without the cloud, and shows nobody those of another', async () => {
  const page = await browser.newPage();
  await page.goto(server.url);
  await logIn(page, LENA);
  await page.getByText('Pump leaks in the boiler room').waitFor();

  server.cloud.offline = true;
  await page.reload();
  await page.getByText('Pump leaks in the boiler room').waitFor();
  await page.getByText('Sync').click();
  await page.getByText('The cloud cannot be reached').waitFor();

  server.cloud.offline = false;
  await logIn(page, AYLIN);
  await page.getByText('Chiller of the operating wing').waitFor();
  expect(await page.getByText('Pump leaks in the boiler room').count()).toBe(0);
});
