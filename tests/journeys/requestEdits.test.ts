import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, openMenu, prepareJourneys, see, untilReady } from '~tests/journey';

const start = prepareJourneys();

const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name }).filter({ visible: true }).last();

test.concurrent.for(['phone', 'tablet'] as const)(
  'a request is edited on a %s while the office edits it, too',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const { records } = cloud;
    const before = records.get('Ticket', 'REQUEST-1');
    const status = records.get('Status', 'Ticket~REQUEST-1');
    const closeList = async () => size === 'phone' && press(page, 'back');
    const search = page.getByPlaceholder('Search...').filter({ visible: true }).last();
    await logIn(page, LENA);
    await untilReady(page);
    await openMenu(page);
    await press(page, 'Requests');

    // Only one title contains a percent sign. This request is closed, and can only be read.
    await search.fill('%');
    await page.getByText('Well pump 1 loses water').waitFor({ state: 'detached' });
    await press(page, '20 % less water behind the filter');
    await page.getByRole('button', { name: 'Cancel' }).waitFor();
    expect(await page.getByRole('button', { name: 'Save', exact: true }).isVisible()).toBe(false);
    await press(page, 'Cancel');
    await search.fill('Well pump 1');

    // While the user edits the request, a sync brings a new description, and that the office has closed it.
    let goOn = () => {};
    const gate = new Promise<void>(resolve => {
      goOn = resolve;
    });
    cloud.delayRequest = ({ path }) => path === 'changes' && gate;
    await press(page, 'Synchronize');
    await press(page, 'Well pump 1 loses water');
    await expect.poll(() => field(page, 'Title').inputValue()).toBe('Well pump 1 loses water');
    await field(page, 'Title').fill('Well pump 1');
    records.put('Ticket', { ...before, Description: 'The office has called the waterworks.' });
    records.put('Status', { ...status, StatusCategoryTypeId: 'Ticket~CLOSED', StatusCategoryKey: 'CLOSED' });
    goOn();
    await page.getByRole('progressbar').waitFor({ state: 'detached' });
    await field(page, 'Title').fill('');
    await see(page, 'A Title is required');
    await field(page, 'Title').fill('Well pump 1 is dry again');
    await press(page, 'Has Failure');
    for (const [duration, problem] of [
      ['0', 'must be a positive number'],
      ['abc', 'must be a number'],
    ] as const) {
      await field(page, 'Failure duration (min)').fill(duration);
      await see(page, problem);
      expect(await page.getByRole('button', { name: 'Save', exact: true }).isDisabled()).toBe(true);
    }
    await field(page, 'Failure duration (min)').fill('45');

    await press(page, 'Comment');
    await field(page, 'Write a comment').fill('The gland is worn.');
    await press(page, 'Add Comment');
    await see(page, 'The gland is worn.');
    await closeList();
    await press(page, 'Actions');
    await page.getByRole('link', { name: 'Clean' }).filter({ visible: true }).click();
    await press(page, 'Delete');
    await page.getByRole('link', { name: 'Clean' }).waitFor({ state: 'detached' });
    await closeList();
    await press(page, 'Images');
    await press(page, 'Gauge beside the pump');
    const canvas = await page.locator('canvas').filter({ visible: true }).boundingBox();
    const [x = 0, y = 0] = [canvas?.x, canvas?.y];
    await page.mouse.move(x + 20, y + 20);
    await page.mouse.down();
    await page.mouse.move(x + 80, y + 60, { steps: 4 });
    await page.mouse.up();
    await press(page, 'Save');
    await see(page, '1 Image');
    await closeList();

    // The back button asks before all of this is lost. So does the button for a new request, which a tablet shows beside
    // the form.
    if (size === 'tablet') await press(page, 'back');
    await press(page, size === 'tablet' ? 'Add' : 'back');
    await press(page, 'Save and leave');
    await see(page, 'Request saved.');
    if (size === 'tablet') await see(page, 'Select Request Type');

    const stored = () => records.get('Ticket', 'REQUEST-1');
    await expect.poll(() => stored()?.Title).toBe('Well pump 1 is dry again');
    expect(stored()).toMatchObject({
      Description: 'The office has called the waterworks.',
      CreatedBy: before?.CreatedBy,
      DamageDetails: { HasBreakdown: true, BreakdownDuration: 45 },
      Items: before?.Items,
      Actions: [
        { ActionId: 'REQUEST-1-FIRST', IsDeleted: true },
        { ActionId: 'REQUEST-1-SECOND', ActionCode: 'ADJUST' },
      ],
    });
    const pictures = () =>
      records
        .list('Attachment')
        .filter(({ ObjectId, ChangeControl }) => ObjectId === 'REQUEST-1' && ChangeControl?.Deleted !== 'X')
        .map(({ DocumentId, Description }) => [DocumentId === 'REQUEST-1-PHOTO', Description]);
    await expect.poll(pictures).toEqual([[false, 'Gauge beside the pump']]);

    // Comments go with the next sync.
    if (size === 'tablet') await press(page, 'Cancel');
    await press(page, 'Synchronize');
    const comments = () => records.list('Comment').filter(({ ObjectId }) => ObjectId === 'REQUEST-1');
    await expect.poll(() => comments().map(({ Text }) => Text)).toContain('The gland is worn.');
  },
);
