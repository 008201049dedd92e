/*
 * Spoils the cloud's records in three ways and walks through the app's screens to see that none of
 * them breaks. Records other than settings are spoiled before the login, the settings later while
 * the app is running, and both rounds use the same prepared set. Errors are collected from the
 * browser's console during the whole walk and compared with an empty list after each round.
 */
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import type { PoolName } from '~/schema';
import { demo } from '~host/demo';
import { onOrder, orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { logIn, openMenu, prepareJourneys, untilReady } from '~tests/journey';
import { type Odd, spoilAll } from '~tests/oddRecords';

const start = prepareJourneys();

/**
 * Each function is told whether it replaces a list. For the third kind a list becomes an object,
 * which can't be looped over, and anything else becomes a string.
 */
const odds: [string, Odd][] = [
  ['null', () => null],
  ['missing', () => undefined],
  ['of another type', isList => (isList ? { odd: 1 } : 'odd')],
];

const orders = ['Pump leaks in the boiler room', 'Overhaul well pump 1', 'Ventilation unit 3 stands still'];
const cards = ['Description', 'Tickets', 'Comments', 'Checklists', 'Spare Parts', 'Time Capturing', 'Images'];
const { drawer, tabs, header } = testIds;

test.concurrent.for(odds)(
  'all screens can be used while lists and records inside the office’s records are %s',
  { timeout: 240_000 },
  async ([, odd], { expect }) => {
    const { page, cloud } = await start('tablet');
    const failures: string[] = [];
    // Listens from before the login. Browsers word such errors like "Cannot read properties of
    // null"; messages without that word are ignored.
    page.on('console', message => message.text().includes('Cannot') && failures.push(message.text()));
    const spoiled = Object.entries(spoilAll(demo.records, odd, { ...onOrder(4711), OrderId: orderId(4711) }));
    const put = (isMeant: (pool: string) => boolean) => {
      for (const [pool, records] of spoiled.filter(([pool]) => isMeant(pool)))
        for (const record of records) cloud.records.put(pool as PoolName, record);
    };
    // The user and the roles are held back here and don't end in "Settings", so neither round
    // spoils them.
    const isSetting = (pool: string) => /Settings$|^User$|^RoleAssignment$/.test(pool);
    put(pool => !isSetting(pool));
    await logIn(page, LENA);
    await untilReady(page);

    for (const order of orders) {
      await page.getByText(order).first().click();
      await page.getByText('Order Information').filter({ visible: true }).waitFor();
      for (const card of cards) {
        const found = page.getByText(card, { exact: true }).filter({ visible: true });
        // Not each order has to show all cards, and count() doesn't wait for a missing one.
        if (await found.count()) await found.last().click();
      }
      const back = page.getByTestId(header.backButton).filter({ visible: true });
      // A card may have opened a screen above the order. This goes back until no button for it is
      // left, so that the next order can be pressed.
      while (await back.count()) await back.last().click();
    }
    for (const tab of [tabs.pool, tabs.calendar, tabs.map, tabs.orders]) await page.getByTestId(tab).click();
    for (const entry of [drawer.ticketList, drawer.inventory, drawer.assets, drawer.times, drawer.messages]) {
      await openMenu(page);
      await page.getByTestId(entry).click();
    }
    expect(failures).toEqual([]);

    // Now the settings arrive broken in a running app, and the sync has to bring them in before
    // the menu is tried again.
    put(pool => pool.endsWith('Settings'));
    await page.getByTestId(header.syncButton).first().click();
    await untilReady(page);
    await openMenu(page);
    await page.getByTestId(drawer.orders).click();
    await openMenu(page);
    await page.getByTestId(drawer.logout).waitFor();
    expect(failures).toEqual([]);
  },
);
