/*
 * A work order changes hands in the cloud while a technician works on it, and her comment, times
 * and report must still arrive. The tests drive the app in a browser and change the cloud's
 * records directly or through a second login. The first test holds back the app's download, so
 * that the change reaches it in the middle of the work. The second makes the change between a
 * logout and the next login. Shifted page clocks give the booked times a known length.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import type { Cloud } from '~host/cloud';
import { orderId, partId } from '~host/demo/jobs';
import { LENA, MARTA, PASSWORD } from '~host/demo/people';
import { logIn as logInDevice, stamp } from '~tests/cloud';
import { press } from '~tests/everyScreen';
import { logIn, openMenu, prepareJourneys, restart, sendReport, untilReady } from '~tests/journey';

const start = prepareJourneys();

const PUMP = 'Pump leaks in the boiler room';
const HEATING = 'Flush the heating of the town hall';

/**
 * Makes a filter for record lists, such as all times whose ObjectId is that of order 4711.
 */
const ofOrder =
  (order: number) =>
  ({ ObjectId }: { ObjectId?: string }) =>
    ObjectId === orderId(order);

/**
 * Finds an order by its title and presses the given names in turn. It returns once the pause
 * button is there, which means that work on the order is running.
 */
async function open(page: Page, order: string, ...presses: string[]) {
  await page.getByPlaceholder('Search...').first().fill(order);
  // Of a split order, the user's part comes first.
  await page.getByText(order, { exact: true }).filter({ visible: true }).first().click();
  for (const name of presses) await press(page, name);
  await page.getByRole('button', { name: 'pause' }).waitFor();
}

/** Starts the app again and continues the work. The first download waits until the answered function is called. */
async function continueBeforeSync(page: Page, cloud: Cloud, order: string) {
  // The promise runs its callback at once, so the real function has replaced this empty one before
  // anything can call it.
  let release = () => {};
  const held = new Promise<void>(resolve => {
    release = resolve;
  });
  // Set before the restart, so that the first download already meets it. Other paths get false and
  // aren't held.
  cloud.delayRequest = ({ path }) => path === 'changes' && held;
  await restart(page);
  await open(page, order, 'Continue');
  return () => {
    // The hook goes first, so that later downloads don't get the promise. Resolving it then lets
    // the held one continue.
    cloud.delayRequest = undefined;
    release();
  };
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s, nothing is lost when the office takes an order away or a colleague finishes it',
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const { records } = cloud;
    const statusOf = (order: number) => records.get('Status', partId(order))?.MobileStatus;
    await logIn(page, LENA);
    await untilReady(page);

    // The time of the first order ends before that of the second one begins.
    await page.clock.setSystemTime(Date.now() - 30 * 60_000);
    // The first order begins 30 minutes ago and lasts as long as the steps take. The second begins
    // 5 minutes ago, which leaves about 25 minutes for the first.
    await open(page, PUMP, 'start work', 'In work');
    // The cloud has to know the begin before the restart. Otherwise the later check for the same
    // status would prove nothing.
    await expect.poll(() => statusOf(4711)).toBe('IN_PROGRESS');
    const takeAway = await continueBeforeSync(page, cloud, PUMP);
    for (const name of ['Comments', 'Add']) await press(page, name);
    await page.getByRole('textbox', { name: 'Comment' }).fill('The valve is closed.');
    const assignment = records.get('WorkOrderSchedulingAssignment', partId(4711));
    // The app can't know of this yet, as its download is held. The comment is typed but unsaved
    // when the news arrives.
    records.put('WorkOrderSchedulingAssignment', { ...assignment, UserId: MARTA });
    takeAway();
    await page.getByText('The office has taken this order back').waitFor();
    for (const name of ['Close', 'Save']) await press(page, name);
    await page.getByRole('link', { name: 'The valve is closed.' }).waitFor();
    if (size === 'phone') await press(page, 'back');
    for (const name of ['finish', 'Finished', 'Save', 'Continue']) await press(page, name);
    await sendReport(page);
    await page.getByText('No entries available').last().waitFor();
    // The order can have older comments, so the last one counts. Times and attachments are taken
    // whole, since a second one of either would be an error.
    const findSent = () => [
      ...records.list('Comment').filter(ofOrder(4711)).slice(-1),
      ...records.list('TimeConfirmation').filter(ofOrder(4711)),
      ...records.list('Attachment').filter(ofOrder(4711)),
    ];
    await expect
      .poll(findSent)
      .toMatchObject([
        { Text: 'The valve is closed.' },
        { UserId: LENA },
        { DocumentType: 'SERVICE_REPORT' },
      ]);
    // Lena chose Finished, but the order was no longer hers, so the status in the cloud stays.
    expect(statusOf(4711)).toBe('IN_PROGRESS');

    // Lena began five minutes ago.
    await page.clock.setSystemTime(Date.now() - 5 * 60_000);
    await open(page, HEATING, 'start work', 'In work');
    // Work began with the clock 5 minutes back. Setting it to now makes these minutes part of the
    // time that is booked below.
    await page.clock.setSystemTime(Date.now());
    await expect.poll(() => statusOf(4722)).toBe('IN_PROGRESS');
    const hearOfEnd = await continueBeforeSync(page, cloud, HEATING);
    const colleague = await logInDevice(cloud, MARTA, PASSWORD);
    const id = partId(4722, 1);
    await colleague.upload('Status', id, {
      MobileStatus: 'FINISHED',
      ObjectId: id,
      OrderId: orderId(4722),
      WorkOrderSchedulingAssignmentId: id,
      ChangeControl: { ...stamp(MARTA), TimeStamp: Date.now() },
    });
    hearOfEnd();
    for (const name of ['Book time', 'Save', 'back']) await press(page, name);
    if (size === 'phone') await press(page, 'back');
    await page.getByTestId(testIds.header.syncButton).first().click();
    // Five minutes were skipped, and the steps in between can add to them, so 5 and 6 both pass.
    // One record is expected, of Lena alone.
    await expect
      .poll(() => records.list('TimeConfirmation').filter(ofOrder(4722)))
      .toMatchObject([{ UserId: LENA, Duration: expect.stringMatching(/^[56]$/) }]);
    // Booking her time afterwards must not set the colleague's status back.
    expect(statusOf(4722)).toBe('FINISHED');
  },
);

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s, the time of an order is booked and corrected that was taken away after a logout',
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const { records } = cloud;
    await logIn(page, LENA);
    await untilReady(page);
    await page.clock.setSystemTime(Date.now() - 5 * 60_000);
    await open(page, PUMP, 'start work', 'In work');
    await page.clock.setSystemTime(Date.now());
    await restart(page);
    await untilReady(page);
    await openMenu(page);
    await page.getByTestId(testIds.drawer.logout).click();
    await page.getByTestId(testIds.login.screen).waitFor();

    const assignment = records.get('WorkOrderSchedulingAssignment', partId(4711));
    // Nobody is logged in at this moment, so the app hears of the change with the next login.
    records.put('WorkOrderSchedulingAssignment', { ...assignment, UserId: MARTA });
    await logIn(page, LENA);
    await page.getByText('The office has taken this order back').waitFor();
    await press(page, 'Close');
    await untilReady(page);
    await open(page, PUMP, 'Continue');
    for (const name of ['pause', 'Save']) await press(page, name);
    await page.getByText('No entries available').last().waitFor();
    expect(records.get('Status', partId(4711))?.MobileStatus).toBe('IN_PROGRESS');
    const findTimes = () => records.list('TimeConfirmation').filter(ofOrder(4711));
    await expect.poll(findTimes).toHaveLength(1);
    // The defaults satisfy the type checker. The poll above has made sure that there is one time.
    const [{ StartDate = 0 } = {}] = findTimes();
    await untilReady(page);
    await openMenu(page);
    await press(page, 'My Times');
    // The entry is found by its begin. A time string like 14:05:09 is cut to 14:05, so the text
    // sought is "14:05 - ". This needs the browser and the test to share a time zone.
    await page.getByText(`${new Date(StartDate).toTimeString().slice(0, 5)} - `).click();
    await page.getByRole('textbox', { name: 'Text' }).fill('The seal is worn.');
    await page.getByTestId(testIds.myTimes.saveButton).click();
    // The form is gone once its button is, and the sync has to come after the correction was
    // saved.
    await page.getByTestId(testIds.myTimes.saveButton).waitFor({ state: 'detached' });
    await page.getByTestId(testIds.header.syncButton).first().click();
    // Still a single record: the correction changes the booked time and adds none.
    await expect
      .poll(findTimes)
      .toMatchObject([
        { UserId: LENA, Duration: expect.stringMatching(/^[56]$/), Text: 'The seal is worn.' },
      ]);
  },
);
