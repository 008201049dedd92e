import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll } from 'vitest';
import { PASSWORD } from '~host/demo/people';
import { testIds } from '~/components/testIds';
import { chromium as findChromium } from '../tools/chromium.mjs';
import { startServer } from './server';

const sizes = { phone: { width: 390, height: 844 }, tablet: { width: 1280, height: 800 } };

/** A browser and a server with the built app for the journeys of one file. */
export function prepareJourneys() {
  let server: Awaited<ReturnType<typeof startServer>>;
  let browser: Browser;
  beforeAll(async () => {
    [server, browser] = await Promise.all([
      startServer(),
      chromium.launch({ executablePath: findChromium() }),
    ]);
  });
  afterAll(async () => {
    await browser.close();
    await server.stop();
  });
  …
}
