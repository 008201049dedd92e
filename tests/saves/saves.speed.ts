/*
 * Compares, in a real browser, how long one save of several records takes with how long the same
 * records take as single writes. A temporary folder holds the built pages and the browser's
 * profile. The worker page opens first and logs a user in, then the second page of the same
 * profile offers `measure` through the promise `started`. For both kinds of content the ratio must
 * stay below 1.5.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium as playwright } from 'playwright-core';
import { build, preview } from 'vite';
import { expect, test } from 'vitest';
import { chromium } from '../../tools/chromium.mjs';
import { type Comparison, compare } from '../compare';
import type { Content, measure } from './store';

/** Set by the pages. */
declare const ask: (job: 'open') => Promise<unknown>;
declare const started: Promise<{ measure: typeof measure }>;

test('a save of several records beside the same single writes', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'saves-'));
  const outDir = join(folder, 'build');
  const input = ['tests/saves/index.html', 'host/device/bench/worker.html'];
  await build({ logLevel: 'error', build: { outDir, rolldownOptions: { input } } });
  const server = await preview({ configFile: false, build: { outDir }, preview: { port: 0 } });
  const browser = await playwright.launchPersistentContext(join(folder, 'profile'), {
    executablePath: chromium(),
  });
  try {
    const page = await browser.newPage();
    const address = server.resolvedUrls?.local[0];
    // Logs somebody in, since the host stores nothing for nobody.
    await page.goto(`${address}host/device/bench/worker.html#host`);
    await page.evaluate(() => ask('open'));
    await page.goto(`${address}tests/saves/index.html`);
    // Answers a function rather than a result, so that `compare` decides when a save runs. The
    // values go along as an argument, since the callback runs in the page and can't see this
    // scope.
    const run = (content: Content, isTogether: boolean) => () =>
      page.evaluate(async ([content, isTogether]) => (await started).measure(content, isTogether), [
        content,
        isTogether,
      ] as const);

    const results: Record<string, Comparison> = {};
    for (const content of ['five records', 'three pictures of 500 kB'] as const)
      results[content] = await compare(31, run(content, false), run(content, true));
    // biome-ignore lint/suspicious/noConsole: the result
    console.table(results);
    for (const { ratio } of Object.values(results)) expect(Number(ratio)).toBeLessThan(1.5);
  } finally {
    // The profile and the build lie in the folder, so the browser and the server close before it
    // is removed.
    await browser.close();
    await server.close();
    await rm(folder, { recursive: true, force: true });
  }
});
