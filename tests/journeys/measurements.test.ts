/*
 * A technician opens a pump's documents and enters its measurements, mostly without a connection.
 * Documents are fetched online first, with one broken answer, and then opened again offline. The
 * readings are entered offline and must survive a restart before the cloud gets them. A last part
 * enters a reading from the asset browser instead of an order.
 */
import { test } from 'vitest';
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, openMenu, prepareJourneys, restart, see, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

test.concurrent.for(['phone', 'tablet'] as const)(
  'on a %s without a connection, measuring points are read and documents opened',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const manual = cloud.records.get('AssetAttachment', 'DOC-ASSET');
    const MetaInformation = { Extension: 'xlsx', MimeType: '' };
    // A copy of the manual under another id, so it hangs on the same pump. It is put there before
    // the login, so that the app's first download can bring it.
    const sheet = { ...manual, DocumentId: 'DOC-SHEET', Description: 'Measured values', MetaInformation };
    cloud.records.put('AssetAttachment', sheet);
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    const order = 'Pump leaks in the boiler room';
    await press(page, order);
    await press(page, 'start work');
    await press(page, 'In work');
    await see(page, 'Status changed');
    // The preview names the pump, too, until the details take its place.
    await see(page, 'Time Capturing');

    // What was opened once opens offline, too.
    const openDocument = async (name: string) => {
      // The close button shows that the viewer is open, and the canvas that a page has been drawn.
      await press(page, name);
      await page.getByLabel('Close').last().waitFor();
      await page.locator('canvas').first().waitFor();
      await press(page, 'Close');
    };
    await press(page, 'TH-PUMP-3');
    await press(page, 'Documents');
    // Half of a file can't be shown. The next press fetches it again.
    const { line } = cloud;
    // Takes the place of the cloud's line for a while. Other requests go through unchanged. The
    // first one for a document gets the broken answer, and the old line is back before that answer
    // is returned, so the second press gets the whole file.
    cloud.line = async request => {
      const answer = await line(request);
      if (!JSON.stringify(request.body).includes('fetch-document')) return answer;
      cloud.line = line;
      return { status: 200, body: { results: [{ status: 200, data: { base64: 'JVBERi0x' } }] } };
    };
    await press(page, 'Manual of the pump.pdf');
    await see(page, 'Something is wrong, try again later');
    await press(page, 'Close');
    await openDocument('Manual of the pump.pdf');
    if (size === 'tablet') {
      // The list stays beside a document, and opens the next one in its place.
      await press(page, 'Manual of the pump.pdf');
      await page.locator('canvas').first().waitFor();
      await press(page, 'The right leak finder.png');
      await page.getByRole('img', { name: 'Document Viewer' }).waitFor();
      await press(page, 'Close');
    }
    await press(page, 'Spare parts of the pump.pdf');
    await see(page, 'File not found');
    await press(page, 'Measured values.xlsx');
    await see(page, "The app can't show this kind of file");
    await page.context().setOffline(true);
    await openDocument('Manual of the pump.pdf');
    // This file never arrived, so the device has nothing to show, and the message differs from the
    // one online.
    await press(page, 'Spare parts of the pump.pdf');
    await see(page, 'No Internet Connection');
    await press(page, 'back');

    await press(page, 'Measurement points');
    const field = (name: string) => page.getByRole('textbox', { name }).filter({ visible: true });
    // Above the limit of 3 there is a warning but no refusal: the cloud is expected to get the 7
    // below.
    await field('Pressure').fill('7');
    await see(page, 'Pressure must be less or equal to 3');
    // Letters do stop the saving.
    await field('Hours run').fill('ca. 31300');
    await press(page, 'Save');
    await see(page, 'Hours run must be a number');
    // A space between the digits is accepted, and 31300 is what arrives.
    await field('Hours run').fill('31 300');
    await press(page, 'Noise');
    await press(page, 'Loud');
    await press(page, 'Show last values');
    await page.getByRole('dialog').getByText('31250').waitFor();
    await press(page, 'Close');
    await press(page, 'Save');
    await see(page, 'Measurements changed');
    // Pressure, hours and noise: all three points have a reading.
    await see(page, '3/3');

    // The app restarts while still offline, so the readings can come from nowhere but the device.
    // Connecting first could send them too early and hide a loss.
    await restart(page);
    await page.context().setOffline(false);
    // Deleted readings don't count, and sorting makes the result independent of the order of
    // arrival.
    const readings = () =>
      cloud.records
        .list('MeasuringDocument')
        .filter(({ ObjectId, ChangeControl }) => ObjectId === orderId(4711) && ChangeControl?.Deleted !== 'X')
        .map(({ MeasuringDefinitionId, CapturedValue }) => `${MeasuringDefinitionId} ${CapturedValue}`)
        .sort();
    await expect
      .poll(readings)
      .toEqual(['TH-PUMP-3-BAR 7', 'TH-PUMP-3-HOURS 31300', expect.stringContaining('TH-PUMP-3-NOISE')]);

    // In the asset browser a reading belongs to the asset.
    await openMenu(page);
    await press(page, 'Assets');
    await page.getByRole('textbox').first().fill('TH-PUMP-3');
    await press(page, 'Circulation pump 3');
    await press(page, 'Measurement points');
    // This value is within the limit. The check ends at the app's message and doesn't look into
    // the cloud.
    await field('Pressure').fill('2');
    await press(page, 'Save');
    await see(page, 'Measurements changed');
  },
);
