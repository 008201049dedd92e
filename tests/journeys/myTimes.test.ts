/*
 * The user's own times go through correction, adding and release, and the cloud shows the result.
 * A declined time is placed in the cloud before the login, so the app starts with something to
 * correct. Releasing must reach the three times of today and leave the earlier ones as they were.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { LENA } from '~host/demo/people';
import { logIn, openMenu, prepareJourneys, untilReady } from '~tests/journey';

const start = prepareJourneys();
const { cancelButton, plusButton, releaseButton, saveButton } = testIds.myTimes;

async function choose(page: Page, list: string, name: string) {
  await page.getByLabel(list).click();
  await page.getByRole('option', { name, exact: true }).click();
}

/**
 * Choosing an hour leaves the list open, so Escape closes it. The minutes aren't touched: 02 gives
 * 02:00.
 */
async function chooseTime(page: Page, label: string, hour: string) {
  await page.getByLabel(label).click();
  await page.getByRole('listbox', { name: 'Hours' }).getByRole('option', { name: hour, exact: true }).click();
  await page.keyboard.press('Escape');
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'times are corrected, added and released on a %s',
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    // Midnight of the local day divides today's times from the earlier ones. The declined time
    // runs from there for 5 times 60,000 milliseconds, which fits its duration of 5 minutes.
    const midnight = new Date().setHours(0, 0, 0, 0);
    cloud.records.put('TimeConfirmation', {
      TimeConfirmationId: 'declined',
      UserId: LENA,
      ActivityType: 'WORKSHOP',
      Unit: 'MIN',
      Duration: '5',
      StartDate: midnight,
      EndDate: midnight + 5 * 60_000,
      IsNonWorkOrderTime: true,
      ChangeControl: { Status: 'REJECTED', StatusComment: 'What did you do?' },
    });
    /** The user's times in the cloud from today on, or those before. */
    const statuses = (isToday: boolean) =>
      cloud.records
        .list('TimeConfirmation')
        .filter(
          ({ UserId, ToolId, StartDate = 0 }) =>
            UserId === LENA && !ToolId && StartDate >= midnight === isToday,
        )
        .map(({ ActivityType, ChangeControl }) => `${ActivityType} ${ChangeControl?.Status}`)
        .sort();
    // Kept from before the login, to be compared after the release. A time without a begin counts
    // as 0 and so belongs to these. Times with a ToolId are left out of both lists.
    const before = statuses(false);

    await logIn(page, LENA);
    await untilReady(page);
    await openMenu(page);
    await page.getByText('My Times').click();
    // A time of a finished order still names it.
    await page.getByText('4701 - Vent the radiators of the council chamber').click();
    await page.getByText('PM03-4701 - Vent the radiators of the council chamber').waitFor();
    await page.getByTestId(cancelButton).click();
    await page.getByText('Declined', { exact: true }).click();
    await page.getByText('What did you do?').waitFor();
    await page.getByLabel('Text').fill('Sharpened the drills');
    await page.getByTestId(saveButton).click();
    // The mark vanishes with the correction, so the time can be released again.
    await page.getByText('Declined', { exact: true }).waitFor({ state: 'detached' });

    await page.getByTestId(plusButton).click();
    await choose(page, 'Type', 'Others');
    await choose(page, 'Activity Types', 'Training');
    // Tried without hours first, which has to be refused. The form stays open with its choices,
    // and the hours are added to it.
    await page.getByTestId(saveButton).click();
    await page.getByText('From is required').waitFor();
    await chooseTime(page, 'From', '02');
    await chooseTime(page, 'Till', '04');
    await page.getByTestId(saveButton).click();
    await page.getByText('02:00 - 04:00').waitFor();

    // One press releases the whole day: a time that was there already, the new training and the
    // corrected one.
    await page.getByTestId(releaseButton).click();
    await expect.poll(() => statuses(true)).toEqual(['1 RELEASED', 'TRAINING RELEASED', 'WORKSHOP RELEASED']);
    expect(statuses(false)).toEqual(before);
    // The corrected text is in the same record, so no second one was made in its place.
    expect(cloud.records.get('TimeConfirmation', 'declined')?.Text).toBe('Sharpened the drills');
  },
);
