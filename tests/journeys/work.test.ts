import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { LENA } from '~host/demo/people';
import { dismiss, logIn, prepareJourneys, untilReady } from '~tests/journey';

const start = prepareJourneys();

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const choose = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true }).click();

test.concurrent.for(['phone', 'tablet'] as const)(
  'an order on a %s, from the list to its end',
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    await logIn(page, LENA);
    await untilReady(page);
    const openPump = () => page.getByText('Pump leaks in the boiler room').first().click();
    const statuses = () =>
      cloud.records
        .list('Status')
        .filter(({ OrderId }) => OrderId === 'ORDER-4711')
        .map(({ StatusId, MobileStatus }) => `${StatusId} ${MobileStatus}`);
    const allAre = (status: string) =>
      ['TASK-4711-1', 'TASK-4711-2', 'PART-4711-1'].map(id => `${id} ${status}`);

    await openPump();
    if (size === 'tablet') {
      const openDescription = () => page.getByText('Description', { exact: true }).click();
      // It opens beside the order, which can be left or started all the same.
      await openDescription();
      await page.getByRole('button', { name: 'Cancel' }).first().click();
      await page.getByText('Please select an Work Order on the left side').waitFor();
      await openPump();
      await openDescription();
    }
    // Pressed twice, as hasty people do: the menu stays open, and what lies below it isn't hit.
    await page.getByRole('button', { name: 'start work' }).dblclick();
    await page.getByRole('menuitem', { name: 'In work', exact: true }).dblclick();
    await page.getByRole('button', { name: 'finish' }).waitFor();
    await expect.poll(statuses).toEqual(allAre('IN_PROGRESS'));
    await page.evaluate(() => history.back());
    await press(page, "Don't leave");
    await press(page, 'pause');
    await untilReady(page);
    await expect.poll(statuses).toEqual(allAre('PAUSED'));

    await page.context().setOffline(true);
    await openPump();
    await press(page, 'Continue');
    await choose(page, 'In work');
    await press(page, 'finish');
    await choose(page, 'Finished');
    await dismiss(page, 'Please connect your device with the internet');
    expect(statuses()).toEqual(allAre('PAUSED'));

    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).click();
    await expect.poll(statuses).toEqual(allAre('FINISHED'));
  },
);
