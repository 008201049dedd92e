import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import type { Cloud } from '~host/cloud';
import { orderId, partId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import {
  logIn,
  openMenu,
  prepareJourneys,
  pressButton,
  sendReport,
  untilFetched,
  untilReady,
} from '~tests/journey';

const start = prepareJourneys();

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

async function choose(page: Page, label: string, option: string) {
  await page.getByRole('combobox', { name: label }).last().click();
  await page.getByRole('option', { name: option }).click();
}

/** Opens a card or a part by its text. */
const open = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).last().click();

/** The lines of the order that the cloud holds. */
const linesOf = (cloud: Cloud, order: number) =>
  cloud.records
    .list('ProductConfirmation')
    .filter(({ OrderId, ChangeControl }) => OrderId === orderId(order) && !ChangeControl?.Deleted)
    .map(({ ProductId, Quantity, BatchId, StorageLocation, ReservationNumber, Type }) =>
      [Type, Quantity, ProductId, BatchId, StorageLocation, ReservationNumber].filter(Boolean).join(' '),
    )
    .sort();

test.concurrent.for(['phone', 'tablet'] as const)(
  'the spare parts of an order on a %s, without a network',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud, show } = await start(size);
    const stock = JSON.stringify(cloud.records.list('ProductStock'));
    await logIn(page, LENA);
    await untilReady(page);
    await page.getByText('Overhaul well pump 1').first().click();
    await pressButton(page, 'start work');
    await page.getByRole('menuitem', { name: 'In work' }).click();
    await page.getByRole('button', { name: 'finish' }).waitFor();
    await untilFetched(page);
    await page.context().setOffline(true);

    await open(page, 'Spare Parts');
    await pressButton(page, 'Confirm All');
    await page.getByText('4 / 4').last().waitFor();

    await open(page, 'Shaft seal 32 mm');
    for (const [quantity, message] of [
      ['2.5', 'Value needs to be a whole number'],
      ['-1', 'Value needs to be a number'],
      ['3', 'Quantity cannot be more than stock'],
    ] as const) {
      await field(page, 'Quantity').last().fill(quantity);
      await pressButton(page, 'Save');
      await page.getByText(message).waitFor();
    }
    await field(page, 'Quantity').last().fill('1');
    await pressButton(page, 'Save');
    await page.getByText('1 / 2').last().waitFor();

    const addUnplanned = async () => {
      await pressButton(page, 'Add');
      await pressButton(page, 'Add Unplanned Spare Parts');
    };
    await addUnplanned();
    // On a tablet the next part takes the place of this one.
    if (size === 'tablet') await open(page, 'Circulation pump CP 32');
    await field(page, 'search for Spare Parts...').fill('gasket');
    await page.getByText('1 Spare Parts').waitFor();
    await open(page, 'Gasket set');
    await field(page, 'Quantity').last().fill('2');
    await pressButton(page, 'Save');

    await show('UNKNOWN-7');
    await addUnplanned();
    await pressButton(page, 'QR');
    await page.getByText("Spare Part with id 'UNKNOWN-7' could not be found.").waitFor();
    await show('81002');
    await pressButton(page, 'QR');
    await field(page, 'Quantity').last().fill('6');
    await pressButton(page, 'Save');

    await open(page, 'Antifreeze');
    for (const [batch, quantity] of [
      ['G-24-07', '2'],
      ['G-25-02', '1'],
    ] as const) {
      await pressButton(page, 'Add');
      await choose(page, 'Batch', batch);
      await field(page, 'Quantity used').last().fill(quantity);
      await choose(page, 'Reason', 'Damage');
    }
    await pressButton(page, 'Save');

    await open(page, 'Pump motor 0.75 kW');
    await pressButton(page, 'Save');
    await page.getByText('Serial Number is required').waitFor();
    await choose(page, 'Serial Number', 'M-51220');
    await choose(page, 'Reason', 'Wear');
    await page.getByRole('radio', { name: 'Motor of well pump 1' }).click();
    await pressButton(page, 'Save');

    await page.getByTestId(testIds.header.backButton).last().click();
    await page.getByText('You have unsaved changes').waitFor();
    await pressButton(page, 'Cancel');
    await pressButton(page, 'Save');
    await page.getByText('Spare Part added').waitFor();

    await open(page, 'Spare Parts');
    await open(page, 'Gasket set');
    await pressButton(page, 'Remove');
    await pressButton(page, 'Save');
    await open(page, 'Shaft seal 32 mm');
    await field(page, 'Quantity').last().fill('2');
    await pressButton(page, 'Save');
    await page.getByText('2 / 2').last().waitFor();
    if (size === 'phone') {
      await pressButton(page, 'Save');
      await pressButton(page, 'finish');
    } else await page.getByRole('button', { name: 'finish' }).click();

    await page.getByRole('menuitem', { name: 'Finished', exact: true }).click();
    await pressButton(page, 'Save');
    await pressButton(page, 'Continue');
    await sendReport(page);
    await page.getByTestId(testIds.orders.screen).waitFor();
    expect(linesOf(cloud, 6100)).toEqual([]);

    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).click();
    await expect
      .poll(() => linesOf(cloud, 6100))
      .toEqual([
        '1 GLYCOL G-25-02 VAN-7 R-6104',
        '1 MOTOR-075 VAN-7 R-6105',
        '1 STRAINER-50 VAN-7 R-6103',
        '2 GLYCOL G-24-07 VAN-7 R-6104',
        '2 SEAL-32 VAN-7 R-6101',
        '4 00001002 VAN-7 R-6102',
        '6 81002 VAN-7',
      ]);
    const lines = cloud.records.list('ProductConfirmation');
    const batch = lines.find(({ BatchId }) => BatchId === 'G-25-02');
    expect(batch?.ExtensionFieldOne).toEqual(['Damage']);
    const motor = lines.find(({ SerialId }) => SerialId === 'M-51220');
    expect(motor?.ExtensionFieldOne).toEqual(['Wear']);
    expect(cloud.records.list('ComponentExchange')).toMatchObject([
      {
        NewProductId: 'MOTOR-075',
        NewSerialId: 'M-51220',
        PreviousAssetId: 'WW-MOTOR-1',
        ProductConfirmationId: motor?.ProductConfirmationId,
        WorkOrderSchedulingAssignmentId: partId(6100),
      },
    ]);
    expect(JSON.stringify(cloud.records.list('ProductStock'))).toBe(stock);

    await openMenu(page);
    await page.getByText('Inventory', { exact: true }).last().click();
    await page.getByPlaceholder('Search for Spare Parts...').fill('Hose clamp 25 mm');
    // The van had twelve.
    await page.getByText('8 pc', { exact: true }).waitFor();
  },
);

test.concurrent('parts that the back end has booked can only be returned', async ({ expect }) => {
  const { page, cloud } = await start('phone');
  await logIn(page, LENA);
  await untilReady(page);
  await page.getByPlaceholder('Search...').first().fill('6101');
  await page.getByText('Cooling circuit loses pressure').first().click();
  await pressButton(page, 'Continue');
  await page.getByRole('menuitem', { name: 'In work' }).click();
  await page.getByRole('button', { name: 'finish' }).waitFor();
  await open(page, 'Spare Parts');
  await open(page, 'Shaft seal 32 mm');
  // The booked quantity can't be edited, so the first field is for a further one, the second for a return.
  const returned = field(page, 'Quantity').nth(1);
  await returned.fill('4');
  await pressButton(page, 'Save');
  await page.getByText('Quantity cannot be more than consumed value').waitFor();
  await returned.fill('2');
  await pressButton(page, 'Save');
  await pressButton(page, 'Save');
  await page.getByText('Spare Part added').waitFor();
  await pressButton(page, 'pause');
  await pressButton(page, 'Save');
  await expect
    .poll(() => linesOf(cloud, 6101))
    .toEqual(['3 GLYCOL G-24-07 VAN-7', '3 SEAL-32 VAN-7', 'RETURN 2 SEAL-32 VAN-7']);
});
