/*
 * Works on orders and their assets without a connection, then reconnects and compares what has
 * reached the cloud. The first test tries to finish an order while one asset is still unconfirmed,
 * and again once it is confirmed. The second changes one asset within an order and another in the
 * asset browser, starts the app again in between, and finally lets the cloud change the same
 * asset. Both need the login and the fetched files before the connection is cut.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, openMenu, prepareJourneys, restart, see, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

async function openOrder(page: Page, title: string) {
  await page.getByPlaceholder('Search...').first().fill(title);
  await press(page, title);
}

async function startWork(page: Page) {
  await pressAll(page, 'start work', 'In work');
  await untilInWork(page);
}

/** The list and the preview name the order's assets, too, until the details take their place. */
const untilInWork = (page: Page) => page.getByRole('button', { name: 'finish', exact: true }).waitFor();

async function pressAll(page: Page, ...names: string[]) {
  for (const name of names) await press(page, name);
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s, the work ends only after all assets of the list are confirmed',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const isPhone = size === 'phone';
    // On a phone, Cancel leads from the asset back to the list. On a tablet nothing is pressed,
    // and the next name can be pressed straight away.
    const backToList = async () => isPhone && press(page, 'Cancel');
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    await page.context().setOffline(true);
    await openOrder(page, 'Yearly round: well pumps and heat pump');
    await startWork(page);
    await press(page, 'Asset List');
    // WW-PUMP-9 is also on the list but stays unconfirmed here, so the first attempt to finish has
    // to fail below.
    for (const name of ['Well pump 1', 'Well pump 2', 'Membrane filter', 'Filter module 07', 'Heat pump']) {
      await pressAll(page, name, 'Confirm Object');
      // The tick must be there before the test moves on, or the next press could come before the
      // confirmation has taken effect.
      await page.getByRole('checkbox', { name: 'Confirm Object', checked: true }).last().waitFor();
      await backToList();
    }
    await press(page, 'back');
    if (!isPhone) await press(page, 'back');
    await pressAll(page, 'finish', 'Finished');
    const reason = page.getByText('Asset confirmation needs to be filled out').filter({ visible: true });
    await expect.poll(() => reason.count()).toBe(2);

    await pressAll(page, 'Asset List', 'WW-PUMP-9', 'Confirm Object');
    await expect.poll(() => reason.count()).toBe(0);
    await backToList();
    await press(page, 'back');
    if (!isPhone) await press(page, 'back');
    await pressAll(page, 'finish', 'Finished');
    await see(page, 'Capture Time');

    await page.context().setOffline(false);
    await restart(page);
    await untilReady(page);
    await expect.poll(() => cloud.records.list('WorkOrderUpdate').length).toBe(1);
  },
);

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s, what is changed about an asset is kept, sent once, and gives way to the office',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    // The locator is resolved anew at each use, so after a change of screen it finds the field
    // that is visible then.
    const field = (name: string) => page.getByLabel(name, { exact: true }).filter({ visible: true }).last();
    const survey = 'Survey of the ventilation on the roof';
    const choose = async (name: string, option: string) => {
      await page.getByRole('combobox', { name }).filter({ visible: true }).click();
      await page.getByRole('option', { name: option }).click();
    };
    const describe = async (text: string) => {
      await press(page, 'Asset Description');
      await field('Description').fill(text);
      await press(page, 'Save');
      await see(page, text);
    };
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    await page.context().setOffline(true);
    await openOrder(page, survey);
    await startWork(page);
    await pressAll(page, 'finish', 'Finished');
    await see(page, 'Classifications needs to be filled out');

    await press(page, 'SC-VENT-1');
    await describe('Loud');
    await press(page, 'Edit Details');
    await choose('Status', 'Switched off');
    await press(page, 'Save');
    await see(page, 'Switched off');
    await describe('Very loud');
    await press(page, 'Edit Manufacturer Data');
    await field('Manufacturer').fill('');
    await field('Year').fill('19x9');
    await press(page, 'Save');
    await see(page, 'Value needs to be a number');
    await field('Year').fill('2017');
    await press(page, 'Save');
    await see(page, '2017');
    await press(page, 'Classifications');
    await field('Air volume m³/h').fill('about 1 900');
    await choose('Filters', 'Fine filter');
    await pressAll(page, 'Escape', 'Save');
    await see(page, 'Air volume must be a number');
    await field('Air volume m³/h').fill('1 900');
    await press(page, 'Save');
    await see(page, 'Classification changed');

    // Starting again while still offline shows that the changes are stored on the device and not
    // just held by the page.
    await restart(page);
    await untilReady(page);
    await openOrder(page, survey);
    await press(page, 'Continue');
    await untilInWork(page);
    await press(page, 'SC-VENT-1');
    await see(page, 'Very loud');
    // The count doesn't wait, so the description has to be seen first. Otherwise zero could just
    // mean that nothing is drawn yet.
    expect(await page.getByText('Luftwerk').count()).toBe(0);
    await press(page, 'Classifications');
    // The label names what is chosen: Fine filter was added to Coarse filter and didn't replace
    // it.
    await field('Filters Coarse filter, Fine filter').waitFor();
    // The entry "1 900" was accepted and is kept without its space.
    expect(await field('Air volume m³/h').inputValue()).toBe('1900');

    // In the asset browser changes belong to no order.
    await restart(page);
    await untilReady(page);
    await openMenu(page);
    await press(page, 'Assets');
    await page.getByPlaceholder('Search ...').fill('SC-VENT-3');
    await press(page, 'Ventilation unit 3');
    await describe('Covered with snow');

    await page.context().setOffline(false);
    await restart(page);
    await untilReady(page);
    // Gives one line per update: the asset, the changed object, and whether the update belongs to
    // an order. Sorting makes the comparison independent of the order in which they arrive.
    const sent = () =>
      cloud.records
        .list('AssetUpdate')
        .map(update =>
          [update.AssetId, update.ObjectId, Boolean(update.WorkOrderSchedulingAssignmentId)].join(),
        )
        .toSorted();
    // The four saves of description, status and manufacturer data on SC-VENT-1 arrive as one
    // update, and its classification as a second. SC-VENT-3 was changed in the asset browser,
    // hence false.
    await expect
      .poll(sent)
      .toEqual(['SC-VENT-1,AIR-FLOW,true', 'SC-VENT-1,SC-VENT-1,true', 'SC-VENT-3,SC-VENT-3,false']);
    const asset = cloud.records.get('Asset', 'SC-VENT-1');
    expect(asset).toMatchObject({
      Description: 'Very loud',
      AssetStatusId: 'OFF',
      ManufacturerDetails: { Name: '', Model: 'LW 1800', ConstructionYear: '2017' },
    });
    // This must come after the device's own updates have arrived. The copy keeps the other details
    // and changes the description, which has to replace "Very loud" on the device after the next
    // synchronization.
    cloud.records.put('Asset', { ...asset, Description: 'Repaired by the office', ChangeControl: undefined });
    await press(page, 'Synchronize');
    await openOrder(page, survey);
    await pressAll(page, 'Continue', 'SC-VENT-1');
    await see(page, 'Repaired by the office');
  },
);
