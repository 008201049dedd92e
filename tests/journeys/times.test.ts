/*
 * Plays the capturing of working time: first an order's times on a phone and a tablet, without a
 * network until the end, then the booking for an order that a colleague has finished. Entries are
 * made through the form, with refused input in between, and then changed, deleted or cancelled.
 * The proof comes after the sync, when the time records in the cloud are compared as short texts.
 * Their order counts too, so moving a step can change the expected list.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { orderId } from '~host/demo/jobs';
import { JONAS, LENA } from '~host/demo/people';
import {
  logIn,
  prepareJourneys,
  pressButton,
  restart,
  sendReport,
  untilFetched,
  untilReady,
} from '~tests/journey';

const start = prepareJourneys();

/**
 * Earlier screens and dialogs can still be in the page, so the last match is taken here and in
 * `openField`.
 */
const choose = (page: Page, role: 'menuitem' | 'option' | 'tab', name: string) =>
  page.getByRole(role, { name, exact: true }).last().click();
const openField = (page: Page, label: string) => page.getByRole('combobox', { name: label }).last().click();

/**
 * Sets the hour alone and leaves the minutes as the form has them. From 06 to 08 therefore gives
 * 120 minutes if both fields show the same minutes.
 */
async function pickTime(page: Page, label: string, hour: string) {
  await openField(page, label);
  await page.getByRole('listbox', { name: 'Hours' }).getByRole('option', { name: hour }).click();
  await page.keyboard.press('Escape');
}

test.concurrent.for(['phone', 'tablet'] as const)(
  "an order's times on a %s, without a network until its end",
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    await page.context().setOffline(true);
    await page.getByText('Heat pump switches off at night').first().click();
    await pressButton(page, 'Continue');
    await page.getByRole('button', { name: 'finish', exact: true }).waitFor();

    const add = async (activity: string) => {
      await pressButton(page, 'Add');
      await openField(page, 'Activity Types');
      await choose(page, 'option', activity);
    };
    const save = async () => {
      await pressButton(page, 'Save');
      // The form closes only when the input is accepted, so this wait also checks the save. Where
      // a refusal is expected, the button is pressed without this helper.
      await page.getByRole('combobox', { name: 'Date' }).waitFor({ state: 'detached' });
    };
    await page.getByText('Time Capturing').filter({ visible: true }).click();
    await add('Work');
    await pressButton(page, 'Employee');
    // One entry for two people: it shows up at the end as 120 minutes for each of them.
    await page.getByRole('checkbox', { name: 'Jonas Weber' }).click();
    await pressButton(page, 'Save');
    await pickTime(page, 'From', '10');
    await pickTime(page, 'Till', '08');
    // From 10 till 08 runs backwards and has to be refused. The form stays open, so correcting one
    // field is enough.
    await pressButton(page, 'Save');
    await page.getByText('Till must be greater than from').waitFor();
    await pickTime(page, 'From', '06');
    await save();

    await add('Distance there');
    const distance = page.getByRole('textbox', { name: 'Distance there' });
    await distance.fill('abc');
    await pressButton(page, 'Save');
    await page.getByText('Distance there must be a number').waitFor();
    // The decimal comma is accepted, and the list shows the value as 12.5 km.
    await distance.fill('12,5');
    await save();
    await add('Overnight stay');
    await save();

    const addTool = async () => {
      await pressButton(page, 'Add');
      await choose(page, 'tab', 'Tool');
      await pressButton(page, 'Tool');
      await page.getByRole('checkbox', { name: 'Leak finder' }).click();
      await pressButton(page, 'Save');
    };
    // The other tab drops the tool, so nothing is unsaved.
    await addTool();
    await choose(page, 'tab', 'User');
    await pressButton(page, 'Cancel');
    await addTool();
    // One hour of use, which the expected list has as `1 H` for the tool.
    await pickTime(page, 'Use of a tool', '01');
    await save();

    await page.getByText('12.5 km').click();
    await distance.fill('13');
    await save();
    // Made and deleted while offline, so this entry must be missing from the expected list.
    await page.getByRole('link', { name: 'Overnight stay' }).click();
    await pressButton(page, 'Delete');
    await page.getByText('Time deleted').waitFor();

    const finish = async () => {
      await pressButton(page, 'finish');
      await choose(page, 'menuitem', 'Finished');
    };
    await page.evaluate(() => history.back());
    await finish();
    await pressButton(page, 'Save');
    const goOn = page.getByRole('button', { name: 'Continue' }).last();
    await goOn.waitFor();
    // Back from the last look at the times, and the work goes on.
    await page.evaluate(() => history.back());
    // `Continue` has to disappear first, which shows that the step back has left the last look at
    // the times.
    await goOn.waitFor({ state: 'hidden' });
    await page.getByText('Work time: 0h').last().waitFor();
    // There is no further time to book yet.
    await finish();
    await pressButton(page, 'Continue');
    await sendReport(page);

    await page.getByText('Ventilation unit 3 stands still').first().click();
    await pressButton(page, 'Continue');
    await choose(page, 'menuitem', 'In work');
    await pressButton(page, 'pause');
    // Cancelling the pause must leave the work running, so the work time is still shown and
    // `pause` can be pressed again.
    await pressButton(page, 'Cancel');
    await page.getByText('Work time: 0h').last().waitFor();
    await pressButton(page, 'pause');
    await pressButton(page, 'Save');
    await untilReady(page);

    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).click();
    // `filter(Boolean)` drops fields without a value. A person's time thus has four parts, as in
    // `1 120 MIN` after the user, and a tool's has five.
    const times = () =>
      cloud.records
        .list('TimeConfirmation')
        .filter(({ OrderId, ChangeControl }) => OrderId === orderId(4712) && !ChangeControl?.Deleted)
        .map(({ UserId, ToolId, ActivityType, Duration, Unit }) =>
          [UserId, ToolId, ActivityType, Duration, Unit].filter(Boolean).join(' '),
        );
    // The time that the app measured itself depends on the speed of the run. One digit is enough,
    // since the test may last no longer than four minutes.
    const captured = expect.stringMatching(`^${LENA} 1 \\d MIN$`);
    await expect.poll(times).toEqual([
      `${JONAS} 1 30 MIN`,
      `${LENA} 1 120 MIN`,
      `${JONAS} 1 120 MIN`,
      `${LENA} LEAK-FINDER TOOL-HOURS 1 H`,
      // What was changed last is sent last.
      `${LENA} 4 13 MIN`,
      captured,
    ]);
  },
);

test.concurrent('from the lists, the form opens for the time of an order that a colleague has ended', async ({
  expect,
}) => {
  const { page, cloud } = await start('phone');
  const { records } = cloud;
  await logIn(page, LENA);
  await untilReady(page);
  // The page's clock goes back by five minutes, so the work begins in the past. When the clock is
  // put right below, there is time to book without any waiting.
  await page.clock.setSystemTime(Date.now() - 5 * 60_000);
  await page.getByText('Heat pump switches off at night').first().click();
  await pressButton(page, 'Continue');
  await page.getByText('Work time: 0h').last().waitFor();
  await page.clock.setSystemTime(Date.now());
  const findStatus = () =>
    records
      .list('Status')
      .find(({ OrderId, MobileStatus }) => OrderId === orderId(4712) && MobileStatus === 'IN_PROGRESS');
  // The start of the work must have reached the cloud, because its record is what gets changed
  // next.
  await expect.poll(findStatus).toBeDefined();
  await restart(page);
  await untilReady(page);

  const status = findStatus();
  const ChangeControl = { ...status?.ChangeControl, TimeStamp: Date.now() };
  // The same status record is stored again as finished, with a new time stamp, as if a colleague
  // had ended the order. The device learns of it by the sync that follows.
  records.put('Status', { ...status, MobileStatus: 'FINISHED', ChangeControl });
  await page.getByTestId(testIds.header.syncButton).first().click();
  await pressButton(page, 'Book time');
  // The field for the end of the time shows that the form itself has opened, and not just the
  // order.
  await page.getByRole('combobox', { name: 'Till' }).waitFor();
});
