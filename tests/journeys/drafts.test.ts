/*
 * Types into several forms, ends the app in the background after each, and checks that the drafts
 * return in the right form and nowhere else. Drafts of a checklist, a comment, a request and an
 * order wait at the same time, so they must not overwrite each other. One is discarded and the
 * others are saved, and at the end the cloud must hold exactly the two new requests. After each
 * end the test goes on with a new page.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { endInBackground, logIn, openMenu, prepareJourneys, see, untilReady } from '~tests/journey';

const start = prepareJourneys();

const pressAll = async (page: Page, ...names: string[]) => {
  for (const name of names) await press(page, name);
};
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name, exact: true }).filter({ visible: true }).last();

async function choose(page: Page, name: string, option: string) {
  // The name of a list goes on with the chosen option, as in "Work Type Inspection", so only its
  // beginning is compared. The anchor keeps "Type" from matching "Work Type".
  const list = page.getByRole('combobox', { name: new RegExp(`^${name}`) }).filter({ visible: true });
  await list.last().click();
  await page.getByRole('option', { name: option }).last().click();
}

async function addPicture(page: Page) {
  // Listening starts before the press, so that the chooser can't open unnoticed.
  const choosing = page.waitForEvent('filechooser');
  await press(page, 'Select from gallery');
  await (await choosing).setFiles('host/demo/files/leak-finder.png');
}

/** Opens the form for a new request or order, with the button beside the orders. */
async function create(page: Page, kind: 'ticket' | 'work') {
  await page.getByTestId(testIds.orders.actions.button).click();
  await page.getByTestId(testIds.orders.actions[kind]).click();
}

async function openOrder(page: Page) {
  await page.getByPlaceholder('Search...').first().fill('6650');
  await press(page, 'Repair what the yearly round has found');
}

async function openChecklist(page: Page) {
  await press(page, 'Smart Form');
  // The same checklist is linked more than once, and places count from 0, so this opens the second
  // link.
  await page.getByRole('link', { name: 'Pump check' }).filter({ visible: true }).nth(1).click();
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'what was typed on a %s is there again after the system has ended the app, until it is saved or discarded',
  { timeout: 400_000 },
  async (size, { expect }) => {
    const device = await start(size);
    const { records } = device.cloud;
    // Requests that the cloud holds from the start are counted here, so that only those added
    // later are compared at the end.
    const known = records.list('Ticket').length;
    let { page } = device;
    const endApp = async () => {
      // The old page is gone after this. Helpers therefore get the page as an argument at each
      // call, and none may keep an earlier one.
      page = await endInBackground(page);
      await untilReady(page);
    };
    await logIn(page, LENA);
    await untilReady(page);

    // A checklist with a photo, and with a request that is stored together with it.
    await openOrder(page);
    await pressAll(page, 'start work', 'In work');
    await see(page, 'Status changed');
    await openChecklist(page);
    await pressAll(page, 'No', 'Create Request');
    await choose(page, 'Type', 'T1 - Malfunction');
    await field(page, 'Title').fill('The pump drips');
    await press(page, 'Save');
    await see(page, 'Request created');
    await press(page, 'Capture Image');
    await addPicture(page);
    // The button to delete the picture shows that it has been taken into the form. Ending the app
    // sooner could lose it.
    await page.getByRole('button', { name: 'Delete 1' }).waitFor();
    await endApp();

    // Each of these waits until its own form opens again.
    await openOrder(page);
    await pressAll(page, 'Continue', 'Add', 'Add comment');
    await field(page, 'Comment').fill('It has no spare');
    // Nothing is saved or left by hand, so the text must have been stored while it was typed.
    await endApp();
    await create(page, 'ticket');
    await choose(page, 'Type', 'T1 - Malfunction');
    await field(page, 'Title').fill('Frost on the pipes');
    await endApp();
    await create(page, 'work');
    await field(page, 'Title').fill('Strange noise');
    await choose(page, 'Work Order Type', 'PM02 - Maintenance');
    await choose(page, 'Work Type', 'Inspection');
    await pressAll(page, 'Images', 'Add');
    await addPicture(page);
    await see(page, '1 Image');
    await endApp();

    await create(page, 'work');
    await see(page, '1 Image');
    // The chosen option is part of the name, so this finds the list only if the choice has come
    // back too.
    await page.getByRole('combobox', { name: 'Work Type Inspection' }).waitFor();
    expect(await field(page, 'Title').inputValue()).toBe('Strange noise');
    await press(page, 'Cancel');
    // A draft that came back still counts as unsaved, so Cancel has to ask, and "Continue" throws
    // it away.
    await see(page, 'You have unsaved changes');
    await press(page, 'Continue');
    await create(page, 'work');
    await see(page, '0 Images');
    // After the discard the same form must open empty, without the title and without the picture.
    expect(await field(page, 'Title').inputValue()).toBe('');
    await press(page, 'Cancel');

    // The request was begun beside the orders, and goes on beside the other requests.
    await openMenu(page);
    await pressAll(page, 'Requests', 'Add');
    // The form may open a moment before its draft is filled in, so the value is polled and not
    // read once.
    await expect.poll(() => field(page, 'Title').inputValue()).toBe('Frost on the pipes');
    await press(page, 'Save');
    await see(page, 'Request created');
    await endApp();

    // The preview of an order in work is locked.
    await openOrder(page);
    await openChecklist(page);
    await see(page, 'Is the pump tight?');
    await page.getByRole('radio', { name: 'No', disabled: true }).waitFor();
    // The draft holds "No", but the locked preview must show only what has really been saved.
    expect(await page.getByRole('radio', { name: 'No' }).isChecked()).toBe(false);
    await press(page, 'Cancel');
    // On a phone the preview covers the order and takes one more step back.
    if (size === 'phone') await press(page, 'back');
    await pressAll(page, 'Continue', 'Add', 'Add comment');
    await expect.poll(() => field(page, 'Comment').inputValue()).toBe('It has no spare');
    await press(page, 'Save');
    await page.getByRole('link', { name: 'It has no spare' }).waitFor();
    if (size === 'phone') await press(page, 'back');
    await openChecklist(page);
    // With the order in work again, the draft returns together with its photo, and only this save
    // completes it.
    await page.getByRole('button', { name: 'Delete 1' }).waitFor();
    await press(page, 'Save');
    await see(page, 'Smart Form saved');

    const titles = () =>
      records
        .list('Ticket')
        .slice(known)
        .map(({ Title }) => Title);
    // Sorted, as the order in which the two arrive doesn't matter. A request that was sent twice
    // would make the list longer and fail.
    await expect.poll(() => titles().sort()).toEqual(['Frost on the pipes', 'The pump drips']);
  },
);
