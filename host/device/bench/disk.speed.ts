/*
 * Measures the benchmark's jobs in Chromium, through the host and with bare SQLite, and prints how
 * they compare; there are no limits that a result could break. The pages are built into a
 * temporary folder, which also holds the browser's profile and is deleted at the end. The jobs run
 * in two pages that stay open, so each job finds what the earlier ones have stored, while a start
 * is measured with a new page each time.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium as playwright } from 'playwright-core';
import { build, type PreviewServer, preview } from 'vite';
import { afterAll, beforeAll, test } from 'vitest';
import { type Comparison, compare } from '~tests/compare';
import { chromium } from '../../../tools/chromium.mjs';
import type { Jobs } from './work';

let folder: string;
let server: PreviewServer;
let browser: BrowserContext;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'speed-'));
  const outDir = join(folder, 'build');
  const input = ['worker', 'start'].map(name => join(import.meta.dirname, `${name}.html`));
  await build({ logLevel: 'error', build: { outDir, rolldownOptions: { input } } });
  // Port 0 has the system choose a free one, so the address is only known from resolvedUrls.
  server = await preview({ configFile: false, build: { outDir }, preview: { port: 0 } });
  // Only with a profile on the disk the browser keeps its files there, too.
  browser = await playwright.launchPersistentContext(join(folder, 'profile'), { executablePath: chromium() });
});

afterAll(async () => {
  // If beforeAll has failed halfway, there may be no browser or server to close.
  await browser?.close();
  await server?.close();
  await rm(folder, { recursive: true, force: true });
});

/** Set by the pages. */
declare const ask: (job: keyof Jobs, text?: string) => Promise<number>;
declare const started: Promise<number>;

async function openPage(name: string) {
  const page = await browser.newPage();
  await page.goto(`${server.resolvedUrls?.local[0]}host/device/bench/${name}`);
  return page;
}

async function openWorker(name: 'bare' | 'host') {
  const page = await openPage(`worker.html#${name}`);
  return {
    do: (job: keyof Jobs, text?: string) =>
      page.evaluate(([job, text]) => ask(job, text), [job, text] as const),
    close: () => page.close(),
  };
}

/** How long after a page was opened it has read the orders. */
async function start(name: string) {
  const page = await openPage(name);
  const time = await page.evaluate(() => started);
  await page.close();
  return time;
}

test('the host beside SQLite with nothing around it', async () => {
  const bare = await openWorker('bare');
  const host = await openWorker('host');
  const both = (runs: number, job: keyof Jobs, text?: string) =>
    compare(
      runs,
      () => bare.do(job, text),
      () => host.do(job, text),
    );
  // Only the time of the store is returned, so emptying the database doesn't count.
  async function storeOnNewDevice(worker: typeof bare) {
    await worker.do('open');
    return worker.do('store', 'orders');
  }

  // The entries are awaited from top to bottom and build on each other: the first leaves the
  // orders that are read, and the searches need the 100,000 assets stored just before them.
  const results: Record<string, Comparison> = {
    'first sync, 20,500 records': await compare(
      7,
      () => storeOnNewDevice(bare),
      () => storeOnNewDevice(host),
    ),
    '2,000 orders read': await both(15, 'read'),
    '500 edits': await both(7, 'edit'),
    'a sync of 100,000 assets': await both(1, 'store', 'assets'),
    'a search in them, few matches': await both(15, 'search', '9999'),
    'a search in them, many matches': await both(15, 'search', '1'),
  };
  // An open worker can keep its files locked, so both have to go before other pages start.
  await bare.close();
  await host.close();
  results['a start that reads 2,000 orders'] = await compare(
    15,
    () => start('worker.html#bare-start'),
    () => start('start.html'),
  );
  console.table(results);
});
