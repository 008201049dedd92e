import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, prepareJourneys, untilReady } from '~tests/journey';

const start = prepareJourneys();

/** Repeats something, and fails if that leaves so many more nodes in memory than the first time. */
async function repeat(act: () => Promise<void>, times: number, page: Page, limit: number) {
  const browser = await page.context().newCDPSession(page);
  const countNodes = async () => {
    await browser.send('HeapProfiler.collectGarbage');
    return (await browser.send('Memory.getDOMCounters')).nodes;
  };
  await act();
  const first = await countNodes();
  for (let time = 0; time < times; time++) await act();
  await expect.poll(countNodes).toBeLessThan(first + limit);
}

test('closed screens and documents leave the memory', async () => {
  const { page } = await start('phone');
  await logIn(page, LENA);
  await untilReady(page);

  // Together these screens have 2500 nodes. The browser may keep the last one for a while.
  const visitScreens = async () => {
    for (const name of ['Requests', 'Inventory', 'My Work Orders']) {
      await press(page, 'Menu');
      await press(page, name);
      await page.getByRole('dialog', { name: 'Menu' }).waitFor({ state: 'detached' });
    }
  };
  await repeat(visitScreens, 3, page, 3000);

  await press(page, 'Pump leaks in the boiler room');
  await press(page, 'Documents');
  // The document has 85.
  const readDocument = async () => {
    await press(page, 'Replacing the shaft seal.pdf');
    await page.locator('.textLayer').waitFor();
    await press(page, 'Close');
    await page.locator('.textLayer').waitFor({ state: 'detached' });
  };
  await repeat(readDocument, 6, page, 250);
});
