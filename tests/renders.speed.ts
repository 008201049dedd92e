/*
 * Measures how much a slowed browser draws during common actions, and fails if that is far more
 * than what was added to the screen. `countDrawn` runs inside the page and keeps running counts
 * there, and `watch` takes the difference between two readings. The results are printed as a table
 * before they are checked, so they can be seen after a failure, too. An action that adds 200 may
 * draw fewer than 1500, which is 2.5 times 200 plus 1000.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { testIds } from '~/components/testIds';
import { LENA } from '~host/demo/people';
import { type Counts, countDrawn } from './countDrawn';
import { logIn, openMenu, prepareJourneys, pressButton, untilReady } from './journey';

/** What is drawn while `act` runs, and afterwards until nothing more is drawn for a second. */
async function watch(page: Page, act: () => Promise<unknown>): Promise<Counts> {
  const read = () => page.evaluate(() => ({ ...globalThis.counts }));
  const before = await read();
  await act();
  // If the action has changed neither count, this ends at once. Otherwise each round waits a
  // second: with 100 before, then 160, 170 and 170 again, it stops after two rounds and 70 were
  // drawn.
  let [last, now] = [before, await read()];
  while (now.drawn !== last.drawn || now.blocked !== last.blocked) {
    await page.waitForTimeout(1000);
    [last, now] = [now, await read()];
  }
  return {
    drawn: now.drawn - before.drawn,
    added: now.added - before.added,
    blocked: Math.round(now.blocked - before.blocked),
  };
}

const start = prepareJourneys();

test('what a phone with a quarter of this processor draws, beside what is new on the screen', async () => {
  const { page, cloud } = await start('phone');
  const [order] = cloud.records.list('WorkOrder').filter(({ Title }) => Title === 'Overhaul well pump 1');
  // Up to 150 screws are added to the order's own planned parts, so that its list is long enough
  // to show needless drawing.
  const planned = cloud.records
    .list('ProductStock')
    .filter(({ ProductId }) => ProductId?.startsWith('SCREW'))
    .slice(0, 150)
    .map(({ ProductId, StorageLocation }) => ({ ProductId, StorageLocation, Amount: 2 }));
  cloud.records.put('WorkOrder', {
    ...order,
    PlannedProducts: [...(order?.PlannedProducts ?? []), ...planned],
  });
  // The script only runs when a page loads, hence the reload, and the login after it.
  await page.addInitScript(countDrawn);
  await page.reload();
  await logIn(page, LENA);
  await untilReady(page);
  const browser = await page.context().newCDPSession(page);
  // The processor is slowed only now, so the login runs at full speed. The session speaks the
  // DevTools protocol, which needs a Chromium browser.
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 });

  const results: Record<string, Counts> = {};
  const open = (text: string) =>
    page.getByText(text, { exact: true }).filter({ visible: true }).last().click();
  const sync = () => page.getByTestId(testIds.header.syncButton).first().click();
  // The first sync may still bring something. Its counts are dropped, so that the next one has
  // nothing to fetch.
  await watch(page, sync);
  results['sync that brings nothing'] = await watch(page, sync);

  await openMenu(page);
  results['inventory opened'] = await watch(page, () => open('Inventory'));
  // The wheel scrolls what is under the pointer, so this has to be over the list first.
  await page.mouse.move(200, 500);
  results['ten turns of the wheel'] = await watch(page, async () => {
    for (let turn = 0; turn < 10; turn++) {
      await page.mouse.wheel(0, 300);
      await page.waitForTimeout(100);
    }
  });

  await openMenu(page);
  await open('My Work Orders');
  await open('Overhaul well pump 1');
  await pressButton(page, 'start work');
  await page.getByRole('menuitem', { name: 'In work' }).click();
  await page.getByRole('button', { name: 'finish' }).waitFor();
  await open('Spare Parts');
  await open('Shaft seal 32 mm');
  results['one of 155 planned parts taken'] = await watch(page, () => pressButton(page, 'Save'));
  await pressButton(page, 'Add');
  results['parts to add opened'] = await watch(page, () => pressButton(page, 'Add Unplanned Spare Parts'));
  const search = page.getByRole('textbox', { name: 'search for Spare Parts...' });
  // The letters come one by one, 100 milliseconds apart, so that the page can react to each
  // instead of to the whole word.
  results['four letters typed'] = await watch(page, () => search.pressSequentially('scre', { delay: 100 }));

  // biome-ignore lint/suspicious/noConsole: the result
  console.table(results);
  // If rows were drawn again at each turn of the wheel or each letter, this would be several times as many.
  for (const [name, { drawn, added }] of Object.entries(results))
    expect(drawn, name).toBeLessThan(2.5 * added + 1000);
});
