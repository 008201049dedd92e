/*
 * Opens the hidden developer settings and uses them to change stored data and the running timer,
 * checking each change on the normal screens. The timer has to run first, since the later steps
 * move its start and then wipe it. The last restart proves that the wipe reached what the device
 * stores, and not just what was on the screen.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { dateTime } from '~/core/dateTime';
import { LENA } from '~host/demo/people';
import { logIn, prepareJourneys, pressButton, restart, untilReady } from '~tests/journey';

const start = prepareJourneys();

/** The access code with which the app was built. */
const CODE = process.env.VITE_ACCESS_CODE;

async function pressHotspot(page: Page, times: number) {
  const hotspot = page.getByTestId(testIds.header.devSettings).filter({ visible: true }).last();
  // The presses add up over calls, which is why nine and then one more open the field for the
  // code.
  for (let press = 0; press < times; press++) await hotspot.click();
}

async function enterCode(page: Page, code: string) {
  await page.getByLabel('Access code').fill(code);
  await pressButton(page, 'login');
}

test('the developer settings change what the app shows, and wipe the running timer', async ({ expect }) => {
  // The code is also part of the build, so the test can't make one up and stops with a clear
  // message instead.
  if (!CODE) throw new Error('Set VITE_ACCESS_CODE for the build and for this test.');
  const { page } = await start('phone');
  await logIn(page, LENA);
  await untilReady(page);
  const shows = (text: string) => page.getByText(text).filter({ visible: true }).first().waitFor();
  await page.getByText('Overhaul well pump 1').click();
  // The button is named after the state of the order, so both names are accepted.
  await pressButton(page, /^(Continue|start work)$/);
  await page.getByRole('menuitem', { name: 'In work', exact: true }).click();
  await page.getByRole('button', { name: 'finish', exact: true }).waitFor();

  const codeField = page.getByLabel('Access code');
  await pressHotspot(page, 9);
  expect(await codeField.count()).toBe(0);
  await pressHotspot(page, 1);
  // Three wrong codes leave the field open for another try, and the fourth closes it.
  for (let attempt = 1; attempt <= 3; attempt++) await enterCode(page, `not ${CODE}`);
  expect(await codeField.isVisible()).toBe(true);
  await enterCode(page, `not ${CODE}`);
  await codeField.waitFor({ state: 'detached' });

  const openEditor = async (name: 'STORE' | 'AUTO_TC') => {
    await pressHotspot(page, 10);
    await enterCode(page, CODE);
    await pressButton(page, name);
  };
  const key = (name: string) => page.getByText(`${name}:`, { exact: true });
  // Holding a key for 700 milliseconds opens its value for editing, while a short click only
  // unfolds it.
  const change = (name: string) => key(name).click({ delay: 700 });

  await pressButton(page, 'Spare Parts 4 Spare Parts');
  await openEditor('STORE');
  for (const name of ['orders', 'byId', 'ORDER-6100', 'PlannedProducts', '0']) await key(name).click();
  await change('Amount');
  await page.getByRole('textbox', { name: /Amount$/ }).fill('7');
  await pressButton(page, 'Confirm');
  // A click needs a single match. Pressing PlannedProducts again folds it up, so that the only key
  // 0 left is the one in AssetList.
  for (const name of ['PlannedProducts', 'AssetList', '0']) await key(name).click();
  await change('IsConfirmed');
  await page.getByRole('checkbox', { name: 'enabled' }).click();
  await pressButton(page, 'Confirm');
  await pressButton(page, 'Close');
  await shows('0 / 7');

  await openEditor('AUTO_TC');
  await change('timestamp');
  await page.getByRole('combobox', { name: 'timestamp' }).click();
  // The 15th of last month is always more than a day ago, whatever today is, so the time that is
  // shown must stop at 23:59.
  await pressButton(page, dateTime().subtract(1, 'month').format('MMMM YYYY'));
  await pressButton(page, /, 15 /);
  await page.keyboard.press('Escape');
  await pressButton(page, 'Confirm');
  await pressButton(page, 'Close');
  await shows('Work time: 23:59');

  await openEditor('AUTO_TC');
  await pressButton(page, 'WIPE');
  await page.getByText('Work time:').first().waitFor({ state: 'detached' });
  await pressButton(page, 'back');
  await shows('1 / 2');
  await restart(page);
  await untilReady(page);
  // No timer may come back from the storage, so the text must not be there at all.
  expect(await page.getByText('Work time:').count()).toBe(0);
});
