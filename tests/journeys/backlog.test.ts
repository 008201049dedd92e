/*
 * Drives the app in a browser as a team lead who assigns, moves and removes work from the team
 * backlog, once at phone and once at tablet size. Steps go through the page, while results are
 * checked in the records of the cloud that start returns. The parts of the first test share one
 * device and one cloud, so their order matters: the order given to Lena at the beginning is what
 * she must find after the change of user at the end. The other test counts requests, to tell
 * reading the backlog again from loading the page again.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { orderId, partId } from '~host/demo/jobs';
import { LENA, MARTA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, openMenu, prepareJourneys, see, untilReady } from '~tests/journey';

const start = prepareJourneys();

const today = new Date().toLocaleDateString('en-GB', { day: 'numeric', month: 'long', year: 'numeric' });

/**
 * Sets the hour and leaves the minutes as the form has them. The list stays open after a choice,
 * so Escape has to close it before the next field can be used.
 */
async function pickTime(page: Page, label: string, hour: string) {
  await page.getByRole('combobox', { name: label }).last().click();
  await page.getByRole('listbox', { name: 'Hours' }).getByRole('option', { name: hour }).click();
  await page.keyboard.press('Escape');
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s a team lead shares out the orders that wait',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const search = (text: string) => page.getByPlaceholder('Search').filter({ visible: true }).fill(text);
    const untilClosed = () =>
      page.getByRole('combobox', { name: 'Start Date' }).waitFor({ state: 'detached' });
    /** The cloud stores what is sent next, but the device can't read it back. */
    const refuseReading = () => {
      cloud.refuse['read-team-backlog-basic'] = 500;
      cloud.refuse['read-team-backlog-detailed'] = 500;
    };
    const allowReading = () => {
      // A new empty object drops every refusal at once, not just the two for the backlog.
      cloud.refuse = {};
    };
    const assignmentsOf = (order: string) =>
      cloud.records.list('WorkOrderSchedulingAssignment').filter(({ OrderId }) => OrderId === order);

    await logIn(page, MARTA);
    await untilReady(page);
    await openMenu(page);
    await press(page, 'Team Backlog');

    await search('clean filter module 42');
    await see(page, 'Clean filter module 42');
    // Order 42 may already be in sight before the search has worked. Once order 01 is gone the
    // list is filtered, and "See more" can't land on another order.
    await page.getByText('Clean filter module 01').waitFor({ state: 'detached' });
    await press(page, 'See more');
    await press(page, 'Create Assignment');
    // This first press is meant to fail: with an empty form it has to name the missing date and
    // task.
    await press(page, 'Assign');
    await see(page, 'Start Date is required');
    await see(page, 'Minimum 1 Tasks is required');
    await page.getByRole('combobox', { name: 'Assign To' }).last().click();
    await page.getByRole('option', { name: 'Lena Hofer' }).click();
    await page.getByRole('radio', { name: 'Replace the seals' }).click();
    await page.getByRole('combobox', { name: 'Start Date' }).last().click();
    // The comma and the blank keep days apart that end alike: ", 5 March 2025" doesn't match the
    // button of 15 or 25 March.
    await page
      .getByRole('button', { name: `, ${today}` })
      .last()
      .click();
    await page.keyboard.press('Escape');
    await pickTime(page, 'Start Time', '08');
    // No end is ever picked here. The form has to fill it in by itself, one hour after the start,
    // so 08 gives 09:00.
    await expect
      .poll(() => page.getByRole('combobox', { name: 'End Time' }).last().textContent())
      .toContain('09:00');
    await page.getByText('End Time is required').waitFor({ state: 'detached' });
    // Refused before the press, so the form has to close although the backlog can't be read after
    // the change.
    refuseReading();
    await press(page, 'Assign');
    await untilClosed();
    const waiting = orderId(7044);
    // The array must match in length too, so this also proves that one press made exactly one
    // assignment.
    expect(assignmentsOf(waiting)).toMatchObject([{ UserId: LENA, TaskIds: ['TASK-7044-2'] }]);
    allowReading();

    await search('pump hall');
    await see(page, 'Renew the pipes of the pump hall');
    await press(page, 'Renew the pipes of the pump hall');
    await press(page, '1 Assignment');
    await press(page, 'Edit');
    await pickTime(page, 'Start Time', '10');
    await press(page, 'Assign');
    await untilClosed();
    // An edit has to change the assignment that exists. A second one for the same order would land
    // in others and fail the test.
    const [moved, ...others] = assignmentsOf(orderId(7002));
    expect(others).toEqual([]);
    expect(new Date(moved?.StartDate ?? 0).getHours()).toBe(10);
    // The order stays open.
    await see(page, 'Remove the old pipes');
    await press(page, 'back');

    await search('balance');
    await see(page, 'Balance the heating of the school');
    await press(page, 'See more');
    await press(page, 'View Assignments');
    await press(page, 'Delete');
    // Set between the two presses of Delete, so "No Assignments" has to appear without a fresh
    // backlog from the cloud.
    refuseReading();
    await press(page, 'Delete');
    await see(page, 'Assignment deleted successfully!');
    await see(page, 'No Assignments');
    expect(cloud.records.get('WorkOrderSchedulingAssignment', partId(7001))).toBeUndefined();
    allowReading();

    await press(page, 'Cancel');
    await openMenu(page);
    // Lena logs in on the same page after Marta, so her list also shows that the device has
    // changed over to the new user.
    await page.getByTestId(testIds.drawer.logout).click();
    await logIn(page, LENA);
    await untilReady(page);
    await see(page, 'Clean filter module 42');
  },
);

/** Moves a finger from the top of the lists to the bottom of the screen. */
async function pullDown(page: Page) {
  // Playwright's own touchscreen can only tap, so the drag is sent as raw touch events through the
  // DevTools protocol, which needs a Chromium browser.
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: 200, y: 250 });
  // The finger goes down in 28 moves of 20 pixels, from 260 to 800, as one jump would not look
  // like a drag.
  for (let y = 260; y <= 800; y += 20) await touch('touchMove', { x: 200, y });
  await touch('touchEnd');
}

test.concurrent('pulling a screen down reads the team backlog again, and never loads the page again', async ({
  expect,
}) => {
  const { page, cloud } = await start('phone');
  await logIn(page, MARTA);
  await untilReady(page);
  // Counting begins after the log-in, so the first load of the page is not part of it.
  let loads = 0;
  page.on('request', request => {
    if (request.isNavigationRequest()) loads++;
  });
  await pullDown(page);
  // There is no event to wait for when nothing should happen, so a reload gets one second to show
  // itself.
  await page.waitForTimeout(1000);
  expect(loads).toBe(0);

  await openMenu(page);
  await press(page, 'Team Backlog');
  await page.getByText('Renew the pipes of the pump hall').waitFor();
  const countReads = () => cloud.requests.filter(({ name }) => name === 'read-team-backlog-basic').length;
  // Taken only after an order is in sight, so the reading that filled the screen is already
  // counted and the pull has to add one more.
  const before = countReads();
  await pullDown(page);
  await expect.poll(countReads).toBe(before + 1);
  expect(loads).toBe(0);
});
