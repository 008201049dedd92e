/*
 * Water meters are exchanged in the app, and the cloud must end up with the right readings, notes
 * and pictures. The long test works offline, sends once in the middle, corrects what was sent,
 * restarts and sends again. On its way it tries what the app has to refuse: a wrong order of
 * steps, bad readings, and leaving a form with unsaved changes. The short test takes out a meter
 * that has no reading. Small helpers press through the steps both tests share.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { orderId, partId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, prepareJourneys, restart, see, sendReport, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

/**
 * A name given as a string also matches longer labels, so patterns with ^ and $ are used where
 * that matters. The last visible field is taken when several match.
 */
const field = (page: Page, name: string | RegExp) =>
  page.getByRole('textbox', { name }).filter({ visible: true }).last();

/**
 * The search field is looked for within the orders screen, since other screens have text fields,
 * too.
 */
async function open(page: Page, order: string) {
  await page.getByTestId(testIds.orders.screen).getByRole('textbox').fill(order);
  await page.getByText(order).first().click();
}

async function startWork(page: Page) {
  await press(page, 'start work');
  await press(page, 'In work');
  await see(page, 'Status changed');
}

/**
 * Ends with the choice of the status and leaves the rest to the caller, because the first attempt
 * below is refused at this point.
 */
async function finish(page: Page) {
  await press(page, 'finish');
  await page.getByRole('menuitem', { name: 'Finished', exact: true }).click();
}

async function addPicture(page: Page) {
  await press(page, 'Upload');
  await press(page, 'Camera');
  await press(page, 'Take picture');
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s without a connection, a meter is taken out and another put in',
  { timeout: 300_000 },
  async (size, { expect }) => {
    const { page, cloud, show } = await start(size);
    // After a pause the app asks for a status again, so "In work" is passed. After a restart in
    // the middle of the work, "Continue" is enough.
    const goOn = async (...choice: string[]) => {
      await open(page, 'Replace the water meter');
      for (const name of ['Continue', ...choice]) await press(page, name);
      await page.getByRole('button', { name: 'finish' }).waitFor();
    };
    const editFirstNote = async () => {
      await press(page, 'See more');
      await press(page, 'Edit');
      // Until its form is there, the last comment is that of the new note.
      await see(page, 'Cancel');
    };
    const pictures = page.getByLabel(/^Upload photo \d/);
    // Read from the cloud at each call, so it can be polled while the app is sending.
    const stored = () =>
      cloud.records.list('DeviceReplacement').filter(({ WorkOrderId }) => WorkOrderId === orderId(4721));
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    // From here on the app has to live on what it has fetched, up to the first sync.
    await page.context().setOffline(true);
    await open(page, 'Replace the water meter');
    await startWork(page);
    await finish(page);
    await see(page, 'A device needs to be removed.');
    await press(page, 'Device Installation');
    // The order of the exchange is fixed: neither finishing nor installing is possible before a
    // device was removed.
    await see(page, 'Please remove a device first.');

    await press(page, 'Notes');
    await editFirstNote();
    // The first note in the list belongs to HO-METER-2, the new one below to HO-METER. The last
    // checks look for each at its own meter.
    await field(page, 'Comment').fill('Under the mat.');
    await press(page, 'Save');
    await see(page, 'Note edited successfully');
    await field(page, 'Comment').fill('The key hangs at the desk.');
    await editFirstNote();
    await field(page, 'Comment').fill('Under the stone.');
    // This drops the edit of the old note. The text of the new one must still be in its field,
    // since it is saved next without being typed again.
    await press(page, 'Cancel');
    if (size === 'tablet') {
      // The other note is still unsaved.
      await press(page, 'Device Removal');
      await see(page, 'You have unsaved changes');
      await press(page, 'Cancel');
    }
    await press(page, 'Save');
    await see(page, 'Note added successfully.');
    if (size === 'phone') await press(page, 'back');

    await press(page, 'Device Removal');
    if (size === 'phone') {
      // What is typed and deleted again is no change, so the form closes without a question.
      for (const reading of ['12', '']) await field(page, /^001/).fill(reading);
      await press(page, 'back');
      await press(page, 'Device Removal');
    }
    // Three answers to a reading: an empty one is required, 12 has the wrong format, and 9999.5 is
    // accepted after a confirmation.
    await press(page, 'Remove device');
    await see(page, '001 is required');
    await field(page, /^001/).fill('12');
    await see(page, 'Invalid format.');
    await field(page, /^001/).fill('9999.5');
    await press(page, 'Confirm value');
    await field(page, /^Location$/).fill('Attic');
    await addPicture(page);
    // Two pictures, so that one can be deleted later while the other stays.
    await addPicture(page);
    await press(page, 'Remove device');
    await see(page, 'Device removed successfully');

    await show('WM-40012');
    await press(page, 'Device Installation');
    await press(page, 'QR');
    await press(page, 'WM-40012');
    await field(page, /^001/).fill('0.1');
    if (size === 'tablet') {
      // Another device in the list beside the form doesn't take over what was typed.
      const search = page.getByRole('textbox').filter({ visible: true }).first();
      await search.fill('40013');
      await page.getByRole('button', { name: 'WM-40013' }).click();
      await see(page, 'You have unsaved changes');
      await press(page, 'Cancel');
    }
    // The second device is there to be sent with the first and taken off again in the correction.
    await press(page, 'Add');
    await press(page, 'WM-40013');
    await press(page, 'back');
    await see(page, 'WM-40013');
    await press(page, 'Install device');
    await see(page, 'Device installed successfully');

    // What has been sent can be corrected after a pause.
    await press(page, 'pause');
    await press(page, 'Save');
    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).click();
    // The cloud must have the additional device before the connection is cut again. Otherwise the
    // later removal would correct nothing that was sent.
    await expect.poll(stored).toMatchObject([{ Installation: { AdditionalDevices: [{}] } }]);
    await untilReady(page);
    await page.context().setOffline(true);
    await goOn('In work');
    await press(page, 'Device Removal');
    // Polled, because the form can be there before its saved values are.
    await expect.poll(() => field(page, /^001/).inputValue()).toBe('9999.5');
    await field(page, /^001/).fill('9998.5');
    // The confirmation doesn't hold for another value.
    await press(page, 'Remove device');
    await press(page, 'Confirm value');
    await field(page, /^Location$/).fill('Cellar');
    // One of the two pictures that were taken before the pause.
    await pictures.first().click();
    await press(page, 'Delete');
    await press(page, 'Remove device');
    await see(page, 'Device removed successfully');
    await press(page, 'Device Installation');
    // Takes the additional device off, so its list ends up empty in the cloud.
    await press(page, 'Remove');
    await press(page, 'Install device');
    await see(page, 'Device installed successfully');

    // Still offline, so the corrected reading and the single picture have to come from the
    // device's own storage.
    await restart(page);
    await goOn();
    await press(page, 'Device Removal');
    await expect.poll(() => field(page, /^001/).inputValue()).toBe('9998.5');
    await expect.poll(() => pictures.count()).toBe(1);
    if (size === 'phone') await press(page, 'back');
    await finish(page);
    await press(page, 'Save');
    await press(page, 'Continue');
    await sendReport(page);
    // This function runs inside the browser, where nothing of the test's own scope exists. It
    // lists the fonts that failed to load, which would show here if the report needed one from the
    // network.
    const missingFonts = () => [...document.fonts].filter(({ status }) => status === 'error');
    expect(await page.evaluate(missingFonts)).toEqual([]);

    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).click();
    await expect.poll(() => cloud.records.get('Status', partId(4721))?.MobileStatus).toBe('FINISHED');
    // It can be sent in another call than the status.
    await expect.poll(stored).toMatchObject([
      {
        Removal: { AssetId: 'HO-METER', MeterReadings: [{ RegisterNumber: '001', Value: 9998.5 }] },
        Installation: {
          AssetId: 'WM-40012',
          MeterReadings: [{ RegisterNumber: '001', Value: 0.1 }],
          AdditionalDevices: [],
        },
      },
    ]);
    // The pictures are sent after the status.
    const findSent = () => cloud.records.list('Attachment').filter(({ ObjectId }) => ObjectId === 'HO-METER');
    // Both pictures are expected, as the deleted one remains as a record marked with X. Sorting
    // puts the empty mark first, whichever arrived earlier.
    await expect
      .poll(() =>
        findSent()
          .map(({ ChangeControl }) => ChangeControl?.Deleted)
          .toSorted(),
      )
      .toEqual(['', 'X']);
    // Each note stays with its meter.
    expect(cloud.records.get('Asset', 'HO-METER')).toMatchObject({
      Location: 'Cellar',
      Metering: { Hints: [{ Text: 'The key hangs at the desk.' }, { Text: 'Behind the grey panel.' }] },
    });
    expect(cloud.records.get('Asset', 'HO-METER-2')?.Metering?.Hints).toMatchObject([
      { Text: 'Under the mat.' },
    ]);
  },
);

// Without a reading, the app asks for a reason and at least one picture instead. The removal is
// tried before either is given, so both messages must appear together.
test.concurrent('a meter that can’t be read is taken out with a reason and a picture', async ({ expect }) => {
  const { page, cloud } = await start('phone');
  await logIn(page, LENA);
  await untilReady(page);
  await open(page, 'Take the meter out of the closed garden');
  await startWork(page);
  await press(page, 'Device Removal');
  await press(page, 'Reading not possible');
  await press(page, 'Remove device');
  await see(page, 'Reason is required');
  await see(page, 'You need at least one image');
  await press(page, 'Reason');
  await press(page, 'Display is dark');
  await addPicture(page);
  await press(page, 'Remove device');
  await see(page, 'Device removed successfully');
  await finish(page);
  await press(page, 'Save');
  await press(page, 'Continue');
  await sendReport(page);
  // Waiting for the record first makes the cast below true: the list then has its one entry.
  await expect.poll(() => cloud.records.list('DeviceReplacement').length).toBe(1);
  const [{ Removal }] = cloud.records.list('DeviceReplacement') as [{ Removal: object }];
  expect(Removal).toMatchObject({
    IsReadingPossible: false,
    ReadingNoteId: 'DARK~EN',
    AssetId: 'HO-METER-2',
  });
  // Polled separately, since a picture can arrive after the record of the removal.
  await expect
    .poll(() => cloud.records.list('Attachment').filter(({ ObjectId }) => ObjectId === 'HO-METER-2').length)
    .toBe(1);
});
