import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { partId } from '~host/demo/jobs';
import { JONAS, LENA } from '~host/demo/people';
import { dismiss, logIn, prepareJourneys, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

test.concurrent('on a tablet the lists can be searched, filtered and sorted', async ({ expect }) => {
  const { page } = await start('tablet');
  await logIn(page, LENA);
  await untilReady(page);
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click();
  const numbers = async () => (await page.getByTestId(/^order\.orderId-/).allTextContents()).join(' ');

  const total = (await page.getByText(/^\d+ Work Orders$/).textContent()) ?? '';
  await page.getByRole('textbox').fill(' lindholm FLUSH ');
  await expect.poll(numbers).toBe('4722 4722');
  await page.getByText('2 Work Orders').waitFor();
  await page.getByRole('textbox').fill('no such order');
  await page.getByText('No entries available').waitFor();
  await page.getByRole('textbox').fill('');

  await press('Filter');
  const dates = () =>
    page.getByRole('radiogroup').evaluateAll(groups => groups.map(({ ariaLabel }) => ariaLabel));
  await expect.poll(dates).toEqual(['Preferred Start', 'Preferred End', 'Planned Start', 'Planned End']);
  await page.getByRole('checkbox', { name: 'Urgent' }).click();
  await page.getByRole('checkbox', { name: 'High' }).click();
  await press('Apply filters (2)');
  await expect.poll(numbers).toBe('4689 4711 4712');
  await press('Sort by:');
  await press('Sort by: asc');
  await expect.poll(numbers).toBe('4712 4711 4689');

  await page.getByTestId(testIds.tabs.pool).click();
  await expect.poll(numbers).toBe('4730 4731');
  await page.getByTestId(testIds.tabs.orders).click();
  await press('Close');
  await press('Filter');
  await press('Clear all');
  await press('Cancel');
  await page.getByText(total).waitFor();
});

test.concurrent('an order is reassigned to a colleague if the cloud agrees', async ({ expect }) => {
  const { page, cloud } = await start('phone');
  await logIn(page, LENA);
  await untilReady(page);
  const title = page.getByText('Ventilation unit 3 stands still');
  const confirm = page.getByText('Confirm', { exact: true });
  const reassign = async () => {
    await page.getByRole('button', { name: 'More' }).first().click();
    await page.getByRole('menuitem', { name: 'Reassign' }).click();
  };

  await untilFetched(page);
  await page.context().setOffline(true);
  await reassign();
  const alert = page.getByRole('dialog', { name: "You're offline" });
  await alert.getByText('Cancel').click();
  await page.context().setOffline(false);

  await reassign();
  await page.getByPlaceholder('Search by name').fill('weber');
  await page.getByText('Jonas Weber').click();
  cloud.refuse['reassign-work-order'] = 409;
  await confirm.click();
  await dismiss(page, 'The server refuses reassign-work-order.');
  cloud.refuse = {};
  await confirm.click();
  await title.waitFor({ state: 'detached' });
  expect(cloud.records.get('WorkOrderSchedulingAssignment', partId(4689))?.UserId).toBe(JONAS);
});
