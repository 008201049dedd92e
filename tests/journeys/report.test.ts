import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { orderId, partId } from '~host/demo/jobs';
import { AYLIN, LENA } from '~host/demo/people';
import { logIn, prepareJourneys, pressButton, sendReport, untilFetched, untilReady } from '~tests/journey';
import { readPdf } from '~tests/readPdf';

const start = prepareJourneys();

/** Works on an order until it ends with this status, up to its report. */
async function endWork(page: Page, order: string, status: string) {
  await page.getByText(order).first().click();
  await pressButton(page, /^(Continue|start work)$/);
  await page.getByRole('menuitem', { name: 'In work', exact: true }).click();
  await pressButton(page, 'finish');
  await page.getByRole('menuitem', { name: status, exact: true }).click();
  await pressButton(page, 'Save');
  await pressButton(page, 'Continue');
  await page.getByText('Settings', { exact: true }).waitFor();
}

/** On a turned phone the pad lies below the edge, so this first scrolls to it as a person would. */
async function sign(page: Page) {
  const pad = page.locator('canvas').filter({ visible: true });
  const findEnd = () => pad.evaluate(canvas => canvas.getBoundingClientRect().bottom - innerHeight);
  while ((await findEnd()) > 0) {
    await page.mouse.wheel(0, 100);
    await page.waitForTimeout(100);
  }
  const { x = 0, y = 0 } = (await pad.boundingBox()) ?? {};
  await page.mouse.move(x + 30, y + 60);
  await page.mouse.down();
  await page.mouse.move(x + 90, y + 20, { steps: 4 });
  await page.mouse.move(x + 130, y + 70, { steps: 4 });
  await page.mouse.up();
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s without a connection, a daily report is sent and then the signed one',
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    await page.context().setOffline(true);

    const order = 'Overhaul of well pump 1';
    await endWork(page, order, 'Partly finished');
    await pressButton(page, 'Next');
    // The customer reads of the day's work, and signs after midnight.
    await page.clock.setSystemTime(new Date().setHours(24, 3, 0, 0));
    for (let step = 2; step < 6; step++) await pressButton(page, 'Next');
    // It can be seen without scrolling.
    const send = await page.getByRole('button', { name: 'SEND' }).boundingBox();
    expect(send?.y).toBeLessThan((page.viewportSize()?.height ?? 0) - 30);
    await sendReport(page);
    await page.clock.setSystemTime(Date.now());

    await endWork(page, order, 'Finished');
    await pressButton(page, 'Next');
    await pressButton(page, 'Next');
    await sign(page);
    await pressButton(page, 'Cancel');
    await page.getByText('You are about to leave without saving').waitFor();
    await page.getByLabel('Close').last().click();
    // Turning the device keeps the technician's signature, and correcting the name below it the customer's.
    const { width = 0, height = 0 } = page.viewportSize() ?? {};
    await page.setViewportSize({ width: height, height: width });
    await pressButton(page, 'Next');
    await sign(page);
    await page.getByRole('textbox', { name: 'Customer:' }).fill('Kim Larsen');
    await pressButton(page, 'Next');
    await page.getByRole('textbox', { name: 'CC' }).pressSequentially('kim@x kim@larsen.example');
    await pressButton(page, 'Next');
    await pressButton(page, 'SEND');
    await page.getByTestId(testIds.orders.screen).waitFor();

    const reports = () => cloud.records.list('Attachment').filter(({ Extension }) => Extension === 'pdf');
    expect(reports()).toEqual([]);
    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).click();
    await expect.poll(() => cloud.records.get('Status', partId(4698))?.MobileStatus).toBe('FINISHED');
    await expect
      .poll(() =>
        reports()
          .map(({ DocumentType }) => DocumentType)
          .sort(),
      )
      .toEqual(['Daily Report', 'SERVICE_REPORT']);
    const recipients = [LENA, 'jansen@waterworks.example'];
    const messages = cloud.records.list('Message').map(({ ObjectId, Recipients }) => [ObjectId, Recipients]);
    const [daily, whole] = ['Daily Report', 'SERVICE_REPORT'].map(type =>
      reports().find(({ DocumentType }) => DocumentType === type),
    );
    expect(messages).toHaveLength(2);
    expect(messages).toContainEqual([daily?.DocumentId, recipients]);
    expect(messages).toContainEqual([whole?.DocumentId, [...recipients, 'kim@x', 'kim@larsen.example']]);
    expect(whole?.ObjectId).toBe(orderId(4698));

    const today = await readPdf(daily?.Data?.split(',')[1]);
    expect(today.text).toContain('The shaft is straight and can stay.');
    expect(today.text).not.toContain('Both bearings had run dry.');
    const { text, pictures, pages } = await readPdf(whole?.Data?.split(',')[1]);
    expect(text).toMatch(
      /Recipient.*Kim Larsen.*Both bearings had run dry.*Well pump 1.*Spare Parts.*18.5 km.*1 day.*Two bearings 6204.*Play of the shaft 0.1 mm.*Signature Kim Larsen Lena Hofer.*kim@larsen.example/,
    );
    expect(text).not.toContain('They want a discount.');
    // The logo on each page, and two signatures.
    expect([today.pictures - today.pages.length, pictures - pages.length]).toEqual([0, 2]);
  },
);

test.concurrent('the settings of a branch choose the steps of its reports', async ({ expect }) => {
  const { page, cloud } = await start('phone');
  cloud.records.put('User', { ...cloud.records.get('User', AYLIN), Language: 'EN' });
  await logIn(page, AYLIN);
  await untilReady(page);
  await endWork(page, 'Notfallkälteversorgung', 'Finished');
  const steps = await page.getByRole('heading').allTextContents();
  expect(steps.filter(step => step !== 'Maintenance Report')).toEqual([
    'Settings',
    'Preview of the Maintenance Report',
    'Send Maintenance Report to',
    'Final Preview of the signed Maintenance Report',
  ]);
});
