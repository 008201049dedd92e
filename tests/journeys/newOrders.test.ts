/*
 * Walks a browser through the form for new orders, first without a connection and then against a
 * cloud that refuses to create them. The helpers at the top press, fill and choose by the texts on
 * the screen, and createFollowUp bundles the steps that both tests take while an order is in work.
 * The steps depend on their order, since each starts from the screen that the one before has left.
 * The outcome is judged by the cloud's records, which findNew gathers by title together with
 * pictures, checklists and relations.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import type { Cloud } from '~host/cloud';
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { Urgency } from '~host/demo/words';
import {
  logIn,
  openMenu,
  prepareJourneys,
  pressButton,
  restart,
  see,
  untilFetched,
  untilReady,
} from '~tests/journey';

const start = prepareJourneys();

/**
 * Playwright refuses to click when several elements match, so the visible one that comes last in
 * the page is taken.
 */
const pressText = (page: Page, name: string) =>
  page.getByText(name, { exact: true }).filter({ visible: true }).last().click();
const fill = (page: Page, name: string, text: string) =>
  page.getByRole('textbox', { name, exact: true }).filter({ visible: true }).last().fill(text);

/**
 * The name of the list matches as a part and in any case, so a list is still found if its name
 * holds more than this text. The choice has to match exactly, or options that merely contain it
 * would match too.
 */
async function choose(page: Page, name: string, choice: string) {
  await page.getByRole('combobox', { name }).filter({ visible: true }).last().click();
  await page.getByRole('option', { name: choice, exact: true }).click();
}

/**
 * Searches for the order and clicks its entry. What was typed is the value of a field, which
 * getByText doesn't look at, so the first match is not the search field itself.
 */
async function open(page: Page, order: string) {
  await page.getByTestId(testIds.orders.screen).getByRole('textbox').fill(order);
  await page.getByTestId(testIds.orders.screen).getByText(order).first().click();
}

/**
 * Starts and ends on the form. Going back waits until a button with an image is there, so the
 * picture isn't lost to a step taken too early. The wait accepts a single such button, so this
 * works for the first picture of a form only.
 */
async function takePicture(page: Page) {
  await pressText(page, 'Images');
  await pressButton(page, 'Add');
  await pressText(page, 'Camera');
  await pressButton(page, 'Take picture');
  await page
    .getByRole('button')
    .filter({ has: page.locator('img') })
    .waitFor();
  await pressButton(page, 'back');
}

/** As the calendar names it, such as "January 2027". */
function nextMonth() {
  const today = new Date();
  // Without a day, this is the first of the month: on 31 January it gives 1 February, where
  // keeping the day would run over into March. In December the month becomes 12, which Date turns
  // into January of the next year.
  const month = new Date(today.getFullYear(), today.getMonth() + 1);
  return month.toLocaleDateString('en', { month: 'long', year: 'numeric' });
}

/**
 * The follow-up gets the same title as the order that it follows. By this number findNew leaves
 * the older one out.
 */
const corrected = orderId(6700);

/** What the cloud holds of new orders with this title. */
const findNew = ({ records }: Cloud, title: string) =>
  records
    .list('WorkOrder')
    .filter(({ OrderId, Title }) => Title === title && OrderId !== corrected)
    .map(order => ({
      ...order,
      pictures: records.list('Attachment').filter(({ ObjectId }) => ObjectId === order.OrderId).length,
      checklists: records
        .list('WorkOrderTask')
        .filter(({ OrderId }) => OrderId === order.OrderId)
        .flatMap(({ CheckListIds }) => CheckListIds),
      follows: records
        .list('ObjectRelation')
        .filter(({ LinkType, ToObjectId }) => LinkType === 'FOLLOW_UP' && ToObjectId === order.OrderId)
        .map(({ FromObjectId }) => FromObjectId),
    }));

/** Creates an order that follows the open one. */
async function createFollowUp(page: Page) {
  // The order has to be open and in work. The first "create" is pressed without a description and
  // must be turned down, with the type and the contract still chosen; only the second one makes
  // the order.
  await page.getByRole('button', { name: 'Add', exact: true }).filter({ visible: true }).first().click();
  await pressButton(page, 'Create Work Order');
  await choose(page, 'Work Order Type', 'PM22 - Follow-up work');
  await choose(page, 'Contract', 'Full service');
  await pressButton(page, 'create');
  await see(page, 'A description is required');
  await fill(page, 'Description', 'The coupling is worn.');
  await takePicture(page);
  await pressButton(page, 'create');
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s without a connection, orders are created and corrected, and arrive in the cloud once',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const { records } = cloud;
    await logIn(page, LENA);
    await untilReady(page);
    // The later steps read lists, orders and messages without a connection, so these have to be on
    // the device before it is cut.
    await untilFetched(page);
    await page.context().setOffline(true);

    await page.getByTestId(testIds.orders.actions.button).click();
    await page.getByTestId(testIds.orders.actions.work).click();
    await pressButton(page, 'create');
    await see(page, 'A Title is required');
    await fill(page, 'Title', 'Strange noise in the filter hall');
    await choose(page, 'Work Order Type', 'PM02 - Maintenance');
    await choose(page, 'Priority', 'Low');
    // A day in the next month lies after today on whatever date the test runs. With the start on
    // the 15th and the end not yet chosen, both messages appear; an end on the 16th is one day
    // later and clears both.
    await page.getByRole('combobox', { name: 'Start Date' }).click();
    await page.getByRole('button', { name: nextMonth(), exact: true }).click();
    await page.getByRole('button', { name: `15 ${nextMonth()}` }).click();
    await page.keyboard.press('Escape');
    const problems = ['Start date must be before end date', 'End date must be after start date'];
    for (const problem of problems) await see(page, problem);
    await page.getByRole('combobox', { name: 'End Date' }).click();
    await page.getByRole('button', { name: nextMonth(), exact: true }).click();
    await page.getByRole('button', { name: `16 ${nextMonth()}` }).click();
    for (const problem of problems) await page.getByText(problem).waitFor({ state: 'detached' });
    await page.keyboard.press('Escape');
    await takePicture(page);
    if (size === 'tablet') {
      // An order in the list opens only once the user has decided about the input.
      await page.getByTestId(testIds.orders.screen).getByText('Overhaul of well pump 1').click();
    } else await pressButton(page, 'Cancel');
    // Either way of leaving raises the same question. Cancelling it keeps the form with its input,
    // which the next steps go on filling.
    await see(page, 'You have unsaved changes');
    await pressButton(page, 'Cancel');
    await pressButton(page, 'Select Asset');
    await page.getByRole('radio', { name: 'Filter module 02' }).click();
    await pressButton(page, 'Save selection');
    await see(page, 'WW-MODULE-02');
    // Two presses make one order.
    await page.getByRole('button', { name: 'create' }).dblclick();
    // That there is just one order shows only later, when the cloud's list is compared.
    await see(page, 'Work Order created');

    // A message is confirmed without a connection, too. "Pending" has to vanish at once, long
    // before the cloud can hear of it.
    await openMenu(page);
    await page.getByTestId(testIds.drawer.messages).click();
    await see(page, 'Pending');
    await page.getByText('The ring road is closed today').click();
    await pressButton(page, 'Confirm');
    await see(page, 'Message Confirmed');
    await pressButton(page, 'back');
    await page.getByText('Pending').waitFor({ state: 'detached' });
    await openMenu(page);
    await page.getByTestId(testIds.drawer.orders).click();

    await open(page, 'Start up the new filter pump');
    if (size === 'tablet') {
      // Beside a form with unsaved input, the work starts and the order closes only once the user agrees.
      await pressButton(page, 'Edit');
      await fill(page, 'Access', 'At the gate');
      await pressButton(page, 'start work');
      await page.getByRole('menuitem', { name: 'In work', exact: true }).click();
      await see(page, 'You have unsaved changes');
      await pressButton(page, 'Cancel');
      await page.getByRole('button', { name: 'Cancel' }).filter({ visible: true }).first().click();
      await see(page, 'You have unsaved changes');
      // Now the user agrees to leave, so the order closes and has to be searched for again.
      await pressButton(page, 'Continue');
      await open(page, 'Start up the new filter pump');
    }
    await pressButton(page, 'Edit');
    // An emptied field has to reach the cloud as null. If it were left out of what is sent, the
    // old value would stay there.
    await fill(page, 'Access', '');
    await choose(page, 'Contract', 'By effort');
    await pressButton(page, 'Save');
    await see(page, 'Work Order changed');
    await pressText(page, 'Partners');
    await page.getByRole('button', { name: /Hauke Jansen.*Am Wehr/ }).click();
    await see(page, 'jansen@waterworks.example');
    await pressButton(page, 'back');
    // The phone needs one more step back before the buttons of the order can be reached.
    if (size === 'phone') await pressButton(page, 'back');

    await pressButton(page, 'start work');
    await page.getByRole('menuitem', { name: 'In work', exact: true }).click();
    // "finish" appears once the order is in work, which the follow-up needs.
    await page.getByRole('button', { name: 'finish' }).waitFor();
    await createFollowUp(page);
    await see(page, 'Work Order stored locally');
    await pressButton(page, 'pause');
    await pressButton(page, 'Save');
    await untilReady(page);
    // Still without a connection: the new orders, the changes and the confirmation have to outlive
    // a restart, as nothing has been sent yet.
    await restart(page);
    await untilReady(page);

    // The office works on the same order.
    records.put('WorkOrder', {
      ...records.get('WorkOrder', corrected),
      PriorityId: Urgency.HIGH,
      ExtensionFieldThree: ['Office'],
    });
    // The office's change is made before this line, so the sync meets an order that was changed on
    // both sides.
    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).first().click();
    // Arrays in toMatchObject must have equal length, so a second order from the double press
    // would fail here. The checklist was not chosen in the form and is expected all the same.
    await expect
      .poll(() => findNew(cloud, 'Strange noise in the filter hall'))
      .toMatchObject([
        {
          PriorityId: Urgency.LOW,
          AssetId: 'WW-MODULE-02',
          pictures: 1,
          checklists: ['PUMP-CHECK'],
          follows: [],
        },
      ]);
    // The location was not entered either. The relation leads from the corrected order to the new
    // one, and the picture counts only if it carries the number that the new order has in the
    // cloud.
    await expect
      .poll(() => findNew(cloud, 'Start up the new filter pump'))
      .toMatchObject([
        {
          AssetLocationId: 'WW-HALL',
          ExtensionFieldTwo: ['Full service'],
          pictures: 1,
          follows: [corrected],
        },
      ]);
    // Both sides must survive: the emptied access and the contract from the device, the priority
    // and the third field from the office. Sending the whole order as the device knew it would
    // undo the office's work.
    await expect
      .poll(() => records.get('WorkOrder', corrected))
      .toMatchObject({
        ExtensionFieldOne: null,
        ExtensionFieldTwo: ['By effort'],
        ExtensionFieldThree: ['Office'],
        PriorityId: Urgency.HIGH,
      });
    // This is read once, without polling, so the confirmation must have arrived by the time the
    // orders have.
    expect(records.get('NotificationMessage', 'MESSAGE-1')?.IsConfirmed).toBe(true);
  },
);

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s, orders that the cloud refuses are corrected or discarded',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const create = 'write-work-orders-mobile';
    // Set before the login, so that no order gets through. The refusal lasts until the entry is
    // deleted further down.
    cloud.refuse[create] = 422;
    await logIn(page, LENA);
    await untilReady(page);
    await open(page, 'Start up the new filter pump');
    await pressButton(page, 'start work');
    await page.getByRole('menuitem', { name: 'In work', exact: true }).click();
    await page.getByRole('button', { name: 'finish' }).waitFor();
    await createFollowUp(page);
    await see(page, 'Failed to create Work Order');

    // The question waits until the user has left the order in work.
    const reason = `Start up the new filter pump: The server refuses ${create}.`;
    // count() answers at once and doesn't wait for the text, so it can show that the question is
    // absent. The message about the failure has to be awaited first, or this would pass merely for
    // being early.
    expect(await page.getByText(reason).count()).toBe(0);
    await pressButton(page, 'pause');
    await pressButton(page, 'Save');
    await see(page, reason);
    // Closing decides nothing: the order stays refused, and the question comes back after the
    // restart.
    await pressButton(page, 'Close');

    await page.getByTestId(testIds.orders.actions.button).click();
    await page.getByTestId(testIds.orders.actions.work).click();
    await fill(page, 'Title', 'Broken lamp');
    await choose(page, 'Work Order Type', 'PM02 - Maintenance');
    await choose(page, 'Priority', 'Low');
    await page.getByRole('checkbox', { name: 'Enable direct processing' }).click();
    await pressButton(page, 'create');
    // Only the beginning is compared. Here no order is in work, so the question comes without a
    // pause before it.
    await see(page, 'Broken lamp: ');

    // Both refused orders have to be kept. The questions come one after the other, the follow-up
    // first.
    await restart(page);
    await see(page, reason);
    await pressButton(page, 'Edit Work Order');
    // The form has to be filled again from what was kept: the contract, the picture and the
    // location.
    await see(page, 'Full service');
    await see(page, '1 Image');
    await see(page, 'WW-HALL');
    // Nothing was changed, so this asks nothing. The next order follows.
    await pressButton(page, 'Cancel');
    await see(page, 'Broken lamp: ');
    await pressButton(page, 'Close');

    await openMenu(page);
    await page.getByTestId(testIds.drawer.messages).click();
    await see(page, 'Pending');
    // Another sync sends the refused orders again, and the same question returns.
    await page.getByTestId(testIds.header.syncButton).first().click();
    await see(page, reason);
    await pressButton(page, 'Edit Work Order');
    await fill(page, 'Description', 'The coupling is broken.');
    // On a tablet the button for new orders can be reached beside the form. It must not throw the
    // changed description away, and cancelling keeps the form for the steps below.
    if (size === 'tablet') {
      await page.getByTestId(testIds.orders.actions.button).click();
      await page.getByTestId(testIds.orders.actions.work).click();
      await see(page, 'You have unsaved changes');
      await pressButton(page, 'Cancel');
    }
    // A sync that is still running would send the other order again, too, and the cloud would accept it.
    await page.getByTestId(testIds.root.loading).waitFor({ state: 'detached' });
    // From here on the cloud accepts orders, so the corrected one gets through when "create" is
    // pressed.
    delete cloud.refuse[create];
    await pressButton(page, 'create');
    await see(page, 'Broken lamp: ');
    // The order is discarded although the cloud would take it by now. It must not be there even
    // after the other one has been created.
    await pressButton(page, 'Discard Work Order');
    await see(page, 'Work Order created');
    expect(findNew(cloud, 'Broken lamp')).toEqual([]);
    // Its picture is sent after it.
    await expect
      .poll(() => findNew(cloud, 'Start up the new filter pump'))
      .toMatchObject([
        {
          AssetLocationId: 'WW-HALL',
          Description: 'The coupling is broken.',
          ExtensionFieldTwo: ['Full service'],
          pictures: 1,
          follows: [corrected],
        },
      ]);
    // With no refused order left, the login screen has to follow without a further question.
    await openMenu(page);
    await page.getByTestId(testIds.drawer.logout).click();
    await page.getByTestId(testIds.login.screen).waitFor();
  },
);
