/*
 * Adds two PDF files to a tool and opens them again under worsening conditions: after a restart,
 * behind a network that gives wrong answers, and offline after another restart. One file is read
 * from the disk, the other is the small `dataSheet` built here. The upload and the fetching must
 * be over before the network is disturbed, as the later steps rely on what the device has kept.
 */
import { readFile } from 'node:fs/promises';
import { expect, test } from 'vitest';
import { LENA } from '~host/demo/people';
import { logIn, prepareJourneys, pressButton, restart, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

/**
 * Kept apart from the file so that its length can be written into the stream's header. The text is
 * plain ASCII, so characters and bytes count the same.
 */
const content = 'BT /F 24 Tf 10 100 Td <00D72103> Tj ET';
/** Two signs in an East Asian font, which isn't in the file. */
const dataSheet = `%PDF-1.7
1 0 obj <</Type/Catalog/Pages 2 0 R>> endobj
2 0 obj <</Type/Pages/Kids[3 0 R]/Count 1>> endobj
3 0 obj <</Type/Page/Parent 2 0 R/MediaBox[0 0 200 200]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>> endobj
4 0 obj <</Length ${content.length}>> stream
${content}
endstream endobj
5 0 obj <</Type/Font/Subtype/Type0/BaseFont/SimSun/Encoding/UniGB-UCS2-H/DescendantFonts[6 0 R]>> endobj
6 0 obj <</Type/Font/Subtype/CIDFontType2/BaseFont/SimSun/FontDescriptor 7 0 R
/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>>> endobj
7 0 obj <</Type/FontDescriptor/FontName/SimSun/Flags 4>> endobj
trailer <</Root 1 0 R>>
%%EOF`;

test('PDF files that were added to a tool open again without a connection, with all signs', async () => {
  const { page, cloud, gateway } = await start('phone');
  const press = (text: string) =>
    page.getByText(text, { exact: true }).filter({ visible: true }).last().click();
  const openDocuments = async () => {
    for (const text of ['1 Tool', 'Leak finder', 'Attachments']) await press(text);
  };
  await logIn(page, LENA);
  await untilReady(page);
  for (const text of ['Pump leaks in the boiler room', 'start work', 'In work']) await press(text);
  await page.getByRole('button', { name: 'finish', exact: true }).waitFor();
  await openDocuments();
  // Listening has to begin before the click, or the event could be missed. Awaiting it here would
  // block, as nothing has opened the chooser yet.
  const choosing = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await (await choosing).setFiles([
    {
      name: 'pump-manual.pdf',
      mimeType: 'application/pdf',
      buffer: await readFile('host/demo/files/pump-manual.pdf'),
    },
    // Some devices don't know the type.
    { name: 'data-sheet.pdf', mimeType: 'application/octet-stream', buffer: Buffer.from(dataSheet) },
  ]);
  await page.getByText('pump-manual.pdf').waitFor();

  await restart(page);
  const owners = () => cloud.records.list('Attachment').map(({ ObjectId }) => ObjectId);
  // Waits until the cloud has an attachment that belongs to the tool.
  await expect.poll(owners).toContain('LEAK-FINDER');
  await untilFetched(page);
  await press('Pump leaks in the boiler room');
  await openDocuments();
  // Closes the sheet again, so that it can be called repeatedly from the list of attachments.
  const openSheet = async () => {
    await press('data-sheet.pdf');
    await page.getByText('×℃').waitFor();
    await pressButton(page, 'Close');
  };
  await openSheet();
  // A guest network answers everything with its login.
  gateway.answer = (_, response) => response.writeHead(200, { 'Content-Type': 'text/html' }).end('Log in');
  // The false answers have status 200, so the status alone doesn't give them away. The signs must
  // appear nevertheless.
  await openSheet();

  await page.context().setOffline(true);
  await restart(page);
  await press('Pump leaks in the boiler room');
  await openDocuments();
  await openSheet();
  await press('pump-manual.pdf');
  await page.getByText('Replacing the shaft seal').waitFor();
});
