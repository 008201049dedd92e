/*
 * Takes one order through its work on a single device and compares the statuses that reach the
 * cloud with the expected ones. The first test covers the whole way with a pause and an offline
 * finish, the others a cloud that is silent and files that never arrive. `statusesOf` and `allAre`
 * produce the same kind of lines, such as 'TASK-4711-1 PAUSED', and `workOnPump` and
 * `finishWithReport` hold the steps that the tests share.
 */
import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import type { Cloud } from '~host/cloud';
import { LENA } from '~host/demo/people';
import {
  logIn,
  prepareJourneys,
  pressButton,
  restart,
  see,
  sendReport,
  untilFetched,
  untilReady,
} from '~tests/journey';

const start = prepareJourneys();

const PUMP = 'Pump leaks in the boiler room';
const statusesOf = (cloud: Cloud) =>
  cloud.records
    .list('Status')
    // The office's own status of the order isn't a technician's.
    .filter(({ OrderId, MobileStatus }) => OrderId === 'ORDER-4711' && MobileStatus)
    .map(({ StatusId, MobileStatus }) => `${StatusId} ${MobileStatus}`)
    .sort();
/**
 * The ids stand in alphabetical order because `statusesOf` sorts its lines. A new id has to keep
 * to that.
 */
const allAre = (status: string) => ['PART-4711-1', 'TASK-4711-1', 'TASK-4711-2'].map(id => `${id} ${status}`);

const choose = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true }).click();

test.concurrent.for(['phone', 'tablet'] as const)(
  'an order on a %s, from the list to its end',
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    await logIn(page, LENA);
    await untilReady(page);
    const openPump = () => page.getByText(PUMP).first().click();
    const statuses = () => statusesOf(cloud);

    await openPump();
    if (size === 'tablet') {
      const openDescription = () => page.getByText('Description', { exact: true }).click();
      // The description opens beside the order, which can still be left or started.
      await openDescription();
      await page.getByRole('button', { name: 'Cancel' }).first().click();
      await page.getByText('Please select an Work Order on the left side').waitFor();
      await openPump();
      await openDescription();
    }
    // With a double click the menu stays open, and nothing below it is pressed.
    await page.getByRole('button', { name: 'start work' }).dblclick();
    await page.getByRole('menuitem', { name: 'In work', exact: true }).dblclick();
    await page.getByRole('button', { name: 'finish', exact: true }).waitFor();
    // Polled, as the screen can be ahead of what the cloud has received.
    await expect.poll(statuses).toEqual(allAre('IN_PROGRESS'));
    // Going back in the browser during the work brings up a question. The answer keeps the order
    // open, so that it can be paused next.
    await page.evaluate(() => history.back());
    await pressButton(page, "Don't leave");
    await pressButton(page, 'pause');
    await pressButton(page, 'Save');
    await untilReady(page);
    await expect.poll(statuses).toEqual(allAre('PAUSED'));

    // What hasn't been fetched by now can't be had offline, where the order is opened and finished
    // next.
    await untilFetched(page);
    await page.context().setOffline(true);
    await openPump();
    await pressButton(page, 'Continue');
    await choose(page, 'In work');
    await finishWithReport(page);
    // Checked once, without polling: the finish exists only on the device, so the cloud must still
    // have the pause.
    expect(statuses()).toEqual(allAre('PAUSED'));

    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).click();
    await expect.poll(statuses).toEqual(allAre('FINISHED'));
  },
);

/** Finishes the open order, with its time and its signed report. */
async function finishWithReport(page: Page) {
  await pressButton(page, 'finish');
  await choose(page, 'Finished');
  await pressButton(page, 'Save');
  await pressButton(page, 'Continue');
  await sendReport(page);
  // The list of orders is back, so callers can go on from there.
  await page.getByTestId(testIds.orders.screen).waitFor();
}

/** Begins the order and finishes it with its report. */
async function workOnPump(page: Page) {
  await page.getByText(PUMP).first().click();
  await pressButton(page, 'start work');
  await choose(page, 'In work');
  await finishWithReport(page);
}

test.concurrent('an order can be finished while the cloud does not answer', async ({ expect }) => {
  const { page, cloud } = await start('phone');
  await logIn(page, LENA);
  await untilReady(page);

  // The promise's callback runs at once, so `finish` is the real resolver before anything can call
  // it.
  let finish = () => {};
  const isFinished = new Promise<void>(resolve => {
    finish = resolve;
  });
  await untilFetched(page);
  // Holds every answer back until `finish` is called, and for three more seconds after that. It is
  // set after the fetching, so the restart below has to get by with what the device already holds.
  cloud.delay = () => isFinished.then(() => setTimeout(3000));
  await restart(page);
  await workOnPump(page);
  // The work came to its end on the screen although the cloud doesn't have it yet.
  expect(statusesOf(cloud)).not.toEqual(allAre('FINISHED'));

  finish();
  await expect.poll(() => statusesOf(cloud)).toEqual(allAre('FINISHED'));
});

test.concurrent('while no file arrives, an order is finished with its report, and syncs work', async ({
  expect,
}) => {
  const { page, cloud } = await start('phone');
  // Requests for files wait for a promise that never settles, while others get `false` and aren't
  // held up. Set before the login, so that the first loading is affected as well.
  cloud.delayRequest = ({ path }) => path === 'blob' && new Promise(() => {});
  await logIn(page, LENA);
  await untilReady(page);
  await workOnPump(page);
  await expect.poll(() => statusesOf(cloud)).toEqual(allAre('FINISHED'));

  const sync = page.getByTestId(testIds.header.syncButton).first();
  // Three rounds, because a sync that got stuck on the missing files would show only when the next
  // title doesn't appear.
  for (const Title of ['First new title', 'Second new title', 'Third new title']) {
    const [order] = cloud.records.list('WorkOrder').filter(({ OrderId }) => OrderId === 'ORDER-4712');
    cloud.records.put('WorkOrder', { ...order, Title });
    await sync.click();
    await see(page, Title);
  }
});
