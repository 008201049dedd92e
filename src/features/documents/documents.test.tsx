/*
 * Runs the document list and the viewer in a browser, on a started app whose cloud gives the
 * answers of the test. Versions of a picture are told apart by their width. The tests cover a
 * device that can't write, a stored file that is replaced by a newer one, and the messages for
 * files that can't be seen.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { generatePath, stripBase64 } from '~/core/helpers/files';
import { listFiles } from '~/device/files';
import { getDocumentFile } from '~/models/attachments/documentFiles';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { DataManager } from '~/platform';
import { navigationRef } from '~/routing/navigationRef';
import { startApp } from '~tests/app';
import { show } from '~tests/show';
import { DocumentsScreen } from './DocumentsScreen';
import { DocumentViewerScreen } from './DocumentViewerScreen';

const Stack = createStackNavigator();

/** A picture that can be recognised by its width. */
function draw(width: number) {
  // `toDataURL` gives a PNG picture as a data URL. The answers of the cloud hold only the base64
  // part.
  const canvas = Object.assign(document.createElement('canvas'), { width, height: 1 });
  return stripBase64(canvas.toDataURL());
}

const container = 'AssetAttachment';
/**
 * The id stays the same, so a record with a higher `TimeStamp` stands for a new version of the
 * same document.
 */
const describe = (TimeStamp: number, Extension: string) => ({
  DocumentId: 'plan',
  ObjectId: 'pump',
  Description: 'Plan',
  MetaInformation: { Extension, MimeType: '' },
  ChangeControl: { TimeStamp },
});

/** Starts the app with the list of a pump's documents, and answers it. */
async function openList(answer: () => string | Promise<string>) {
  // `answer` is called for each request. A test can therefore change the content later, or hold a
  // download back with a promise.
  const app = await startApp({
    records: { [container]: [describe(1, 'png')] },
    cloud: { answers: { 'fetch-document': async () => ({ base64: await answer() }) } },
  });
  // Registered before anything else can fail, so the app is stopped in any case.
  onTestFinished(() => app.stop());
  await app.store.dispatch.documents.getDocuments({ container, objectId: 'pump' });
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen
            name="DOCUMENTS"
            component={DocumentsScreen}
            initialParams={{ container, objectId: 'pump' }}
          />
          <Stack.Screen name="DOCUMENT_VIEWER" component={DocumentViewerScreen} />
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
  return app;
}

test('a document that a full disk has no room for is shown, but not marked as stored', async () => {
  const app = await openList(() => draw(1));
  const row = page.getByRole('link', { name: 'Plan.png' });
  await expect.element(row).toBeVisible();
  // The text of the row before anything is stored. A later difference means that the mark has
  // appeared.
  const notStored = row.element().textContent;
  /** Opens the document and closes it again. Answers the row with its mark. */
  async function open() {
    await row.click();
    // The natural width is 0 until a picture is decoded, so 1 proves that it was really loaded.
    await expect.poll(() => document.querySelector('img')?.naturalWidth).toBe(1);
    navigationRef.goBack();
    await expect.element(page.getByRole('img')).not.toBeInTheDocument();
    return row.element().textContent;
  }
  // The first opening can't write and must leave the row as it was. The second one can, and must
  // change it.
  app.device.broken.add('write');
  expect(await open()).toBe(notStored);
  app.device.broken.clear();
  expect(await open()).not.toBe(notStored);
});

/**
 * The `Encrypt` entry in the trailer is what makes this file ask for a password.
 */
const lockedFile = `%PDF-1.4
1 0 obj <</Type/Catalog/Pages 2 0 R>> endobj
2 0 obj <</Type/Pages/Kids[3 0 R]/Count 1>> endobj
3 0 obj <</Type/Page/Parent 2 0 R/MediaBox[0 0 9 9]>> endobj
trailer <</Root 1 0 R/ID[(a)(a)]/Encrypt<</Filter/Standard/V 1/R 2/O(${'o'.repeat(32)})/U(${'u'.repeat(32)})/P -4>>>>`;
const notSupported = "The app can't show this kind of file";
const damaged = 'Something is wrong, try again later';

test('a new file that arrives late takes the place of the older one, unless it is broken', async () => {
  // The answer reads this variable at each request, so a new value takes effect with the next
  // download.
  let content: string | Promise<string> = draw(1);
  await openList(() => content);
  const countCopies = async () => (await listFiles(generatePath('documents'))).length;
  const width = () => document.querySelector('img')?.naturalWidth;
  await page.getByText('Plan.png').click();
  await expect.poll(width).toBe(1);

  let stamp = 1;
  /** The office replaces the file. The user opens the document while the new one is on its way. */
  async function replace(next: string, extension: string) {
    navigationRef.goBack();
    let deliver = () => {};
    // A promise runs its function at once, so `deliver` is already the real one when `replace`
    // returns.
    content = new Promise(resolve => {
      deliver = () => resolve(next);
    });
    const record = describe(++stamp, extension);
    await DataManager.insertOrUpdateBusinessObject(container, null, 'plan', record);
    // The first who opens it waits for some seconds.
    const first = getDocumentFile(container, record);
    await page.getByText('Plan.png').click();
    // Lets the download finish and waits until the first request has dealt with it.
    return async () => {
      deliver();
      await first;
    };
  }
  // The older picture, 1 wide, is shown while the new one is pending. After the delivery the open
  // screen changes to 2 without being reopened, and one copy is left on the device.
  const deliver = await replace(draw(2), 'png');
  await expect.poll(width).toBe(1);
  await deliver();
  await expect.poll(width).toBe(2);
  await expect.poll(countCopies).toBe(1);

  // Only the header of a PDF file, so it can't be read. The older picture must stay, and so must
  // the single copy.
  const deliverHalf = await replace(btoa('%PDF-1.4'), 'pdf');
  await expect.poll(width).toBe(2);
  await deliverHalf();
  await expect.poll(countCopies).toBe(1);
  await expect.poll(width).toBe(2);

  // A locked file is intact, so its message takes the place of the older picture.
  const deliverLocked = await replace(btoa(lockedFile), 'pdf');
  await expect.poll(width).toBe(2);
  await deliverLocked();
  await expect.element(page.getByText(notSupported)).toBeVisible();
});

// The record says "png" in all of these cases, so the right message depends on recognising the
// content.
test.each([
  ['a PDF file with a password', lockedFile, notSupported],
  ['a TIFF picture', 'II*\0\b\0\0\0', notSupported],
  ['a HEIC picture', '\0\0\0\x18ftypheic\0\0\0\0mif1heic', notSupported],
  ['a damaged PDF file', '%PDF-1.4', damaged],
  ['a damaged picture', 'GIF89a', damaged],
])('says about %s why it can’t be seen', async (_, content, message) => {
  await openList(() => btoa(content));
  await page.getByText('Plan.png').click();
  await expect.element(page.getByText(message)).toBeVisible();
});
