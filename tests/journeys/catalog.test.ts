/*
 * Takes spare parts from an external shop, shown in a frame inside the app, into an order and
 * checks which confirmations reach the cloud. The first visit only browses and leaves, to test the
 * browser's history; the second one fills the cart. The parts are sent after the work has been
 * paused and saved.
 */
import { test } from 'vitest';
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { logIn, prepareJourneys, pressButton, untilReady } from '~tests/journey';

const start = prepareJourneys();

test.concurrent.for(['phone', 'tablet'] as const)(
  'a cart from the external catalogue on a %s',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    await logIn(page, LENA);
    await untilReady(page);
    await page.getByText('Overhaul well pump 1').first().click();
    await pressButton(page, 'start work');
    await page.getByRole('menuitem', { name: 'In work' }).click();
    await page.getByRole('button', { name: 'finish' }).waitFor();
    const shop = page.frameLocator('iframe[title="External Catalog"]');
    const openShop = async () => {
      await page.getByText('Spare Parts', { exact: true }).filter({ visible: true }).last().click();
      await pressButton(page, 'Add');
      await page.getByText('Add from catalog', { exact: true }).last().click();
      await shop.getByLabel('Gasket set').waitFor();
    };
    // Once the shop is closed, the browser's back button no longer leads through its pages.
    await openShop();
    for (const visit of ['one', 'two', 'three']) {
      // Each visit adds to the address, which ends in "&one&two&three" after the last one, and
      // leaves an entry in the history that the frame shares with the app.
      await shop.locator('body').evaluate((_, visit) => location.assign(`${location.href}&${visit}`), visit);
      // The page before has the same "Gasket set" field, so only the address tells that the new
      // one has come.
      await expect.poll(() => page.frames().at(-1)?.url()).toContain(visit);
      await shop.getByLabel('Gasket set').waitFor();
    }
    await pressButton(page, 'back');
    // One step back must leave the list of parts. If the shop's entries were still there, it would
    // only undo a visit and "Confirm All" would stay.
    await page.evaluate(() => history.back());
    await page.getByRole('button', { name: 'Confirm All' }).waitFor({ state: 'detached' });

    await openShop();
    await shop.getByLabel('Gasket set').fill('3');
    await shop.getByLabel('Antifreeze').fill('5');
    await shop.getByRole('button').click();
    await page.getByRole('combobox', { name: 'Storage Location' }).click();
    await page.getByRole('option', { name: 'VAN-7' }).click();
    await pressButton(page, 'Continue');
    await page.getByText('Spare Part added').waitFor();
    if (size === 'tablet') await pressButton(page, 'Cancel');
    await page.getByText('Gasket set').waitFor();
    await pressButton(page, 'Save');
    await page.getByRole('button', { name: 'pause', exact: true }).click();
    await pressButton(page, 'Save');

    const lines = () =>
      cloud.records
        .list('ProductConfirmation')
        .filter(({ OrderId }) => OrderId === orderId(6100))
        .map(({ ProductId, Quantity, BatchId, StorageLocation, Price }) =>
          [Quantity, ProductId, BatchId, StorageLocation, Price].filter(Boolean).join(' '),
        )
        .sort();
    // The five of antifreeze are split over two batches, 1 from G-25-02 and 4 from G-24-07, while
    // the gasket sets have no batch and stay one line of 3.
    await expect
      .poll(lines)
      .toEqual(['1 GLYCOL G-25-02 VAN-7', '3 GASKET-SET VAN-7 12.90', '4 GLYCOL G-24-07 VAN-7']);
  },
);
