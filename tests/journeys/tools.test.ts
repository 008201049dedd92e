import { expect, test } from 'vitest';
import { LENA } from '~host/demo/people';
import { logIn, prepareJourneys, restart, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

test('a PDF file that was added to a tool opens again without a connection', async () => {
  const { page, cloud } = await start('phone');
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
  const choosing = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await (await choosing).setFiles('host/demo/files/pump-manual.pdf');
  await page.getByText('pump-manual.pdf').waitFor();

  await restart(page);
  const owners = () => cloud.records.list('Attachment').map(({ ObjectId }) => ObjectId);
  await expect.poll(owners).toContain('LEAK-FINDER');
  await untilFetched(page);
  await page.context().setOffline(true);
  await press('Pump leaks in the boiler room');
  await openDocuments();
  await press('pump-manual.pdf');
  await page.getByText('Replacing the shaft seal').waitFor();
});
