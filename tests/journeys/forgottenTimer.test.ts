/*
 * Lets a work timer run past a whole day by moving the browser's clock, then corrects its end by
 * hand and checks the single time that reaches the cloud. The clock is moved only after the
 * log-in.
 */
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { logIn, prepareJourneys, pressButton, untilReady } from '~tests/journey';

const start = prepareJourneys();

test.concurrent.for(['phone', 'tablet'] as const)(
  'a timer that was forgotten overnight is corrected on a %s',
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    // Yesterday at 16:00, in milliseconds. It is the start of the timer and the base for all times
    // below.
    const evening = new Date().setHours(16, 0, 0, 0) - 24 * 60 * 60_000;
    const field = (name: string | RegExp) => page.getByRole('combobox', { name }).last();
    const pick = (list: string, name: string) =>
      page.getByRole('listbox', { name: list }).getByRole('option', { name, exact: true }).click();

    await logIn(page, LENA);
    await untilReady(page);
    await page.clock.setSystemTime(evening);
    await page.getByText('Heat pump switches off at night').first().click();
    await pressButton(page, 'Continue');
    await page.getByText('Work time: 0h').last().waitFor();
    // 26 hours later it is 18:00 today, so the timer has run for longer than a day.
    await page.clock.setSystemTime(evening + 26 * 60 * 60_000);
    await pressButton(page, 'pause');
    // The form suggests 16:00 together with a day, not the 18:00 of the clock.
    await field(/^Till \S+ 16:00/).click();
    await pick('Hours', '17');
    await pick('Minutes', '05');
    await page.keyboard.press('Escape');
    // With 17:05 the end falls on the day of the start, so the day is no longer named.
    await field('Till 17:05').waitFor();
    await pressButton(page, 'Save');
    await untilReady(page);
    await page.getByTestId(testIds.header.syncButton).first().click();
    await expect
      .poll(() =>
        cloud.records
          .list('TimeConfirmation')
          .filter(({ OrderId, UserId }) => OrderId === orderId(4712) && UserId === LENA)
          .map(({ StartDate, EndDate, Duration }) => [StartDate, EndDate, Duration]),
      )
      .toEqual([[evening, evening + 65 * 60_000, '65']]);
  },
);
