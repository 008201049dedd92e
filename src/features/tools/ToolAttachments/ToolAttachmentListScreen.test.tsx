import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { Alert } from '~/components/overlays/Alert';
import { Api } from '~/core/api';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startApp } from '~tests/app';
import { giveFiles } from '~tests/giveFiles';
import { show } from '~tests/show';
import { ToolAttachmentListScreen } from './ToolAttachmentListScreen';

const Stack = createStackNavigator();
const Viewer = () => null;
const { TOOL_ATTACHMENT_LIST, DOCUMENT_VIEWER_TOOL_ATTACHMENT } = ERoute;

async function openDocuments(...others: string[]) {
  const ofSaw = { ObjectId: 'saw', BlobReference: '/manuals' };
  const ToolAttachment = [
    { DocumentId: 'a', Description: 'Manual', ...ofSaw },
    { DocumentId: 'b', Description: 'Lost', ...ofSaw },
    ...others.map(DocumentId => ({ DocumentId, Description: DocumentId, ...ofSaw })),
  ];
  const app = await startApp({
    records: {
      ToolAttachment,
      Attachment: [
        { DocumentId: 'a', Description: 'Copy of the manual', ObjectId: 'saw' },
        { DocumentId: 'c', Description: 'Of another tool', ObjectId: 'lamp' },
      ],
    },
    cloud: {
      records: { ToolAttachment },
      blobs: [
        {
          containername: 'ToolAttachment',
          path: 'manuals',
          filename: 'a',
          mimeType: 'application/pdf',
          base64Data: 'AAAA',
        },
      ],
    },
  });
  onTestFinished(() => app.stop());
  const toolData = { Tool: { ToolId: 'saw', OrganizationIds: ['north'] } };
  let deliver = () => {};
  const delivery = new Promise<void>(resolve => {
    deliver = resolve;
  });
  app.device.cloud.delay = () => delivery;
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen
            name={TOOL_ATTACHMENT_LIST}
            component={ToolAttachmentListScreen}
            initialParams={{ toolData }}
          />
          <Stack.Screen name={DOCUMENT_VIEWER_TOOL_ATTACHMENT} component={Viewer} />
        </Stack.Navigator>
        <Alert />
      </NavigationContainer>
    </Provider>,
  );
  await expect.element(page.getByText('Manual')).toBeVisible();
  return { app, deliver };
}

/** What the list shows, without its buttons' icons. */
const titles = () =>
  page
    .getByRole('button')
    .elements()
    .map(({ textContent }) => textContent?.replace(/[^\w .]/gu, ''));

test('opens a document once its file is there, and says which one has none', async () => {
  const { app, deliver } = await openDocuments();
  const current = () => navigationRef.getCurrentRoute();
  await page.getByText('Manual').click();
  expect(current()?.name).toBe(TOOL_ATTACHMENT_LIST);
  deliver();
  await expect.poll(current).toMatchObject({
    name: DOCUMENT_VIEWER_TOOL_ATTACHMENT,
    params: { source: 'data:application/pdf;base64,AAAA', extension: 'pdf' },
  });

  navigationRef.goBack();
  await page.getByText('Lost').click();
  await expect
    .poll(() => app.reports)
    .toEqual([{ kind: 'error', text: 'screens:Documents.errors.notFound' }]);
  expect(current()?.name).toBe(TOOL_ATTACHMENT_LIST);
});

test('opens a document while the files of all others are still on their way', async () => {
  const { app } = await openDocuments('d', 'e', 'f');
  app.device.cloud.delay = undefined;
  await page.getByText('Manual').click();
  await expect.poll(() => navigationRef.getCurrentRoute()?.name).toBe(DOCUMENT_VIEWER_TOOL_ATTACHMENT);
});

test('shows chosen files once they are stored', async () => {
  const { app } = await openDocuments();
  giveFiles(
    new File(['first'], 'scan.final.pdf', { type: 'application/pdf' }),
    new File(['second'], 'photo', { type: 'image/png' }),
  );
  const add = () => page.getByLabelText('Add').click();
  const before = ['Manual', 'Lost', ''];
  expect(titles()).toEqual(before);

  app.device.broken.add('insertOrUpdateBusinessObject');
  await add();
  await page.getByText('Confirm').click();
  await expect.poll(titles).toEqual(before);

  app.device.broken.clear();
  await add();
  await expect.poll(titles).toEqual(['scan.final.pdf', 'photo', ...before]);
  const stored = await Api.getOrThrow('Attachment', { selection: "ObjectType = 'Tool'" });
  const common = { ObjectId: 'saw', OrganizationId: 'north', WorkOrderSchedulingAssignmentId: null };
  expect([...stored.values()]).toMatchObject([
    {
      ...common,
      Extension: 'pdf',
      Data: `data:application/pdf;base64,${btoa('first')}`,
      MetaInformation: { MimeType: 'application/pdf', Size: '5', OrderId: '' },
    },
    { ...common, Extension: '', Data: `data:image/png;base64,${btoa('second')}` },
  ]);
});
