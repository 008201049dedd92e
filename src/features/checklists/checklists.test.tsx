/*
 * Runs the checklist, permit and part forms in a browser, on a store with a fake device. A test
 * calls `open` first, which starts the app with one order, shows its screens and waits for the
 * order details. It then goes to a form through `navigationRef`, types and presses by label, and
 * reads the outcome from the page, the store, the drafts or the current route. Names added to
 * `app.device.broken` make those device calls fail until the set is cleared.
 */
import { NavigationContainer } from '@react-navigation/native';
import { Provider } from 'react-redux';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { storeDrafts } from '~/core/drafts';
import { GlobalContext } from '~/core/globalContext';
import { cameraScreens } from '~/features/camera/routes';
import { Alert } from '~/kit';
import { selectChecklistAnswers } from '~/models/checklists/checklistData';
import type { ChecklistOwner } from '~/models/checklists/joinAnswers';
import { createStackNavigator } from '~/navigation/createStackNavigator';
import { navigationRef } from '~/routing/navigationRef';
import { ChecklistTypes, ERoute } from '~/schema';
import { checklistOf } from '~tests/checklist';
import { giveFiles } from '~tests/giveFiles';
import { holdDrafts } from '~tests/holdDrafts';
import { holdKey } from '~tests/holdKey';
import { startWithOrder } from '~tests/order';
import { show } from '~tests/show';
import { ChecklistFormScreen } from './Form/ChecklistFormScreen';
import { WorkPermitsScreen } from './Gates/WorkPermitsScreen';
import { NonStockProductFormScreen } from './ProductForm/NonStockProductFormScreen';

const { ORDER_DETAILS, CHECKLIST_FORM, WORK_ORDER_PERMITS, NON_STOCK_PRODUCT_FORM } = ERoute;
const { ATTACHMENT_SELECTION_POPOVER } = ERoute;
const Stack = createStackNavigator();

/**
 * `open` sets this anew for each test, and the tests and the cleanup share it. A test that doesn't
 * call `open` would leave the cleanup with the app of an earlier test, or with none.
 */
let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

/**
 * Renamed to `type`, so that `{ type }` below is short for a question with a short text as its
 * answer.
 */
const { SHORT_TEXT: type, NUMBER, UPLOAD, SINGLE_SELECT } = ChecklistTypes;
/**
 * Each question serves a case. The point in 'a.b' must not be read as a path. 'comment' has two
 * inputs, whose labels differ only in their first letter. 'bar' has a limit of 100, which the
 * answer 1200 exceeds. Choosing 'leaks' gives the severity NOK, for which the settings below offer
 * a request.
 */
const oil = checklistOf('oil', 'CHECKLIST', {
  'a.b': { type },
  comment: { type, comment: true },
  bar: { type: NUMBER, validation: { upperLimit: 100 } },
  gauge: { type: UPLOAD },
  seal: {
    type: SINGLE_SELECT,
    optionsSchema: { rows: [{ translationId: 'leaks' }] },
    validation: { choiceSeverity: [{ severity: 'NOK', translationIds: ['leaks'] }] },
  },
});
const heat = checklistOf('heat', 'WORK_PERMIT', { Who: { type } });
/**
 * The second of two permits, so its button reads 'Complete 2/2', where the first has 'Confirm
 * 1/2'.
 */
const gas = checklistOf('gas', 'WORK_PERMIT', { Where: { type }, gauge: { type: UPLOAD } });
const hose = checklistOf('hose', 'PRODUCT_FORM', { Quantity: { type } });

/**
 * The records stay the same whatever files are passed, so a test can leave out the questions of
 * some checklists.
 */
async function open(files = [oil.file, heat.file, gas.file, hose.file]) {
  app = await startWithOrder(
    {
      CheckList: [oil.record, heat.record, gas.record, hose.record],
      WorkOrderSettings: [
        {
          WorkOrderSettingsId: 'repairs',
          Organizations: ['north'],
          RelevantOrderTypes: ['REPAIR'],
          Product: { ProductForms: ['hose'] },
          Checklist: { TicketDetails: [{ Key: 'NOK', HasTicketCreation: true }] },
        },
      ],
      WorkOrderTask: [
        {
          TaskId: 'pump-0010',
          OrderId: 'pump',
          CheckListIds: ['oil'],
          WorkPermitCheckListIds: ['heat', 'gas'],
        },
      ],
    },
    files,
  );
  await app.store.dispatch.checklist.getChecklistBlobs();
  await app.store.dispatch.orders.loadOpen();
  // The order details are an empty screen. They only give the forms a route to go back to, which
  // the tests check by its name.
  show(
    <Provider store={app.store}>
      <NavigationContainer ref={navigationRef} documentTitle={{ enabled: false }}>
        <Stack.Navigator>
          <Stack.Screen name={ORDER_DETAILS}>{() => null}</Stack.Screen>
          <Stack.Screen name={CHECKLIST_FORM} component={ChecklistFormScreen} />
          <Stack.Screen name={WORK_ORDER_PERMITS} component={WorkPermitsScreen} />
          <Stack.Screen name={NON_STOCK_PRODUCT_FORM} component={NonStockProductFormScreen} />
          <Stack.Screen
            name={ATTACHMENT_SELECTION_POPOVER}
            component={cameraScreens.POPOVER}
            options={{ isFloating: true }}
          />
        </Stack.Navigator>
        <Alert />
      </NavigationContainer>
    </Provider>,
  );
  // Before the navigator is mounted, `navigationRef` can't navigate, so a test may only go on from
  // here.
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
}
const getRoute = () => navigationRef.getCurrentRoute()?.name;
/**
 * Reads what is kept outside the store, which is what a next run would find.
 */
const readDrafts = () => GlobalContext.read<{ input: unknown }[]>('drafts~ada@example.com');
/**
 * Without `exact`, 'Save' would also match 'Save and leave'.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * `fill` replaces the whole text, so an empty string clears the field. Without `exact`, 'comment'
 * would also find 'Comment'.
 */
const typeInto = (name: string, text: string) => page.getByLabelText(name, { exact: true }).fill(text);

/** The device has one photo to choose. */
async function givePhoto() {
  const photo = new OffscreenCanvas(20, 20);
  // The result isn't needed. The call gives the canvas a context, so that there is a bitmap to
  // encode.
  photo.getContext('2d');
  giveFiles(new File([await photo.convertToBlob()], 'gauge.png', { type: 'image/png' }));
}

test('a permit is only passed once its answers are stored', async () => {
  await open();
  // Answers false, which stands for a status that couldn't be stored.
  const callback = vi.fn(async () => false);
  navigationRef.navigate(WORK_ORDER_PERMITS, { callback });
  await typeInto('Who', 'Ada');
  app.device.broken.add('insertOrUpdateBusinessObject');
  await press('Confirm 1/2');
  // Waiting for the report makes sure that storing has failed before the field is checked.
  // Otherwise the check could pass while the save still runs.
  await expect.poll(() => app.reports.map(({ kind }) => kind)).toEqual(['error']);
  await expect.element(page.getByLabelText('Who', { exact: true })).toHaveValue('Ada');

  app.device.broken.clear();
  await press('Confirm 1/2');
  // The second permit is open now, and its required answer is still missing.
  await press('Complete 2/2');
  await expect.element(page.getByText('Where is required')).toBeVisible();
  await typeInto('Where', 'Cellar');
  await givePhoto();
  await press('Capture Image');
  await press('Select from gallery');
  await expect.element(page.getByRole('button', { name: 'Delete 1' })).toBeVisible();
  // Writes the draft at once, photo included. Without it there might be no draft yet, and finding
  // none after the save would prove nothing.
  await storeDrafts();
  await press('Complete 2/2');
  await expect.poll(() => callback.mock.calls.length).toBe(1);
  // Otherwise it would come back over later answers.
  expect(await readDrafts()).toBeUndefined();
  // The status couldn't be stored, so the button can be pressed again.
  await press('Complete 2/2');
  await expect.poll(() => callback.mock.calls.length).toBe(2);
  expect(app.reports).toHaveLength(3);
});

test('a form keeps what was typed during a reload, and stores it when the user leaves', async () => {
  await open();
  const owner: ChecklistOwner = { type: 'CHECKLIST', checklistId: 'oil', taskId: 'pump-0010' };
  navigationRef.navigate(CHECKLIST_FORM, { owner });
  await typeInto('a.b', 'low');
  await typeInto('comment', 'red');
  await typeInto('Comment', 'Dark red');
  // The reload can't read the questions now. The form stays because `useChecklist` keeps the
  // checklist that it has shown for this id.
  app.device.broken.add('getBlob');
  await app.store.dispatch.orders.loadOpen();
  await expect.element(page.getByLabelText('a.b', { exact: true })).toHaveValue('low');

  await press('Cancel');
  await press('Save and leave');
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  // The id with a point is still a single key, and each comment is stored beside the values of its
  // own question.
  expect(selectChecklistAnswers(app.store.getState(), owner)).toMatchObject({
    'a.b': { Values: ['low'], Comment: '' },
    comment: { Values: ['red'], Comment: 'Dark red' },
  });
});

test('answers that are given before those of the last run come stay, without the requests of that time', async () => {
  await open();
  const changes = { 'a.b': { Values: ['low'] }, comment: { Values: ['red'] } };
  // Pairs of a question id and its staged ticket, the form in which `useAnswers` puts requests
  // into a draft.
  const requests = Object.keys(changes).map(id => [id, { ticketId: id }]);
  // Has to match the name that `useAnswers` builds: 'answers', the order, then the values of the
  // owner in the order of its keys. Moving a key in the owner below would change the name, and the
  // draft wouldn't be found.
  const name = 'answers pump CHECKLIST oil pump-0010';
  await GlobalContext.write('drafts~ada@example.com', [{ name, input: { changes, requests } }]);
  // Holds the draft back until `release`, so that the typing below comes before it.
  const release = holdDrafts();
  navigationRef.navigate(CHECKLIST_FORM, {
    owner: { type: 'CHECKLIST', checklistId: 'oil', taskId: 'pump-0010' },
  });
  await typeInto('a.b', 'high');
  await typeInto('Comment', 'Dark red');
  release();
  // Changes are joined field by field: 'red' comes from the draft and 'Dark red' from the typing,
  // both for the same question. This also waits for the draft to arrive.
  await expect.element(page.getByLabelText('comment', { exact: true })).toHaveValue('red');
  await expect.element(page.getByLabelText('Comment', { exact: true })).toHaveValue('Dark red');
  await expect.element(page.getByLabelText('a.b', { exact: true })).toHaveValue('high');
  const staged = Object.values(app.store.getState().ticket.stagedTickets);
  // The draft had 'low' for 'a.b' and the form now has 'high', so that request is dropped. The
  // answer 'red' is the same in both, so its request returns.
  expect(staged).toEqual([{ ticketId: 'comment' }]);
});

test('a part that is not saved yet is left without a question once it is as it was', async () => {
  await open();
  const changes = { Quantity: { Values: ['2'] } };
  // The part exists only as a staged form, so its form starts with 2, and edits are measured
  // against that.
  app.store.dispatch.products.setStagedForms({
    assignmentId: 'pump-ada',
    forms: [{ productId: 'own', checklistId: 'hose', changes }],
  });
  navigationRef.navigate(NON_STOCK_PRODUCT_FORM, { checklistId: 'hose', productId: 'own' });
  // Another number and a cleared field both differ from the staged 2, so both must ask.
  for (const changed of ['3', '']) {
    await typeInto('Quantity', changed);
    await press('Cancel');
    await expect.element(page.getByText('You have unsaved changes')).toBeVisible();
    // Looked up inside the dialog, because the form behind it has a Cancel button too.
    await page.getByRole('dialog').getByText('Cancel').click();
  }
  await typeInto('Quantity', '2');
  await press('Cancel');
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
});

test('an answer that is no number holds the save, and one beyond the limits does not', async () => {
  await open();
  const owner: ChecklistOwner = { type: 'CHECKLIST', checklistId: 'oil', taskId: 'pump-0010' };
  navigationRef.navigate(CHECKLIST_FORM, { owner });
  const getStored = () => selectChecklistAnswers(app.store.getState(), owner).bar?.Values?.join(', ');
  await typeInto('bar', 'about 1 200');
  await press('Save');
  await expect.element(page.getByText('Must be a number')).toBeVisible();
  // Saving on the way out checks the number as well. It is refused, so the form stays open with
  // its text.
  await press('Cancel');
  await press('Save and leave');
  await expect.element(page.getByLabelText('bar', { exact: true })).toHaveValue('about 1 200');
  expect(getStored()).toBeUndefined();
  // Stored as 1200, without the space. It is above the limit of 100, which doesn't hold the save.
  await typeInto('bar', '1 200');
  await press('Save');
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  expect(getStored()).toBe('1200');
});

test('a choice is pressed up to its lowest edge, also above the button for a request', async () => {
  await open();
  navigationRef.navigate(CHECKLIST_FORM, {
    owner: { type: 'CHECKLIST', checklistId: 'oil', taskId: 'pump-0010' },
  });
  const choice = page.getByRole('radio');
  await choice.click();
  // The row of this button could only cover the choice once it is there, so the point is measured
  // after it appears.
  await expect.element(page.getByRole('button', { name: 'Create Request' })).toBeVisible();
  const { left, bottom } = choice.element().getBoundingClientRect();
  // The point lies 1 pixel above the lower edge of the choice. Without the negative `zIndex` in
  // `QuestionRequest`, the row could lie on top and be found instead.
  expect(document.elementFromPoint(left + 40, bottom - 1)?.closest('[role]')).toBe(choice.element());
});

test('a photo is asked for once the answers are stored, and stays if the key that has chosen it is still held', async () => {
  await open();
  await givePhoto();
  navigationRef.navigate(CHECKLIST_FORM, {
    owner: { type: 'CHECKLIST', checklistId: 'oil', taskId: 'pump-0010' },
  });
  await typeInto('a.b', 'low');
  await press('Capture Image');
  // The phone may end the app while it shows its photos.
  await expect.poll(readDrafts).toMatchObject([{ input: { changes: { 'a.b': { Values: ['low'] } } } }]);
  const source = page.getByRole('button', { name: 'Select from gallery' });
  await expect.element(source).toBeVisible();
  (source.element() as HTMLElement).focus();
  // Enter goes down on the focused button and stays down, while the choice of the photo moves the
  // focus to 'Delete 1'.
  const { repeat, release } = await holdKey('Enter');
  const remove = page.getByRole('button', { name: 'Delete 1' });
  await expect.element(remove).toHaveFocus();
  // The repeated key now reaches the delete button, and must not remove the photo that it has just
  // chosen.
  await repeat();
  await release();
  await expect.element(remove).toBeVisible();
});

test('a permit whose questions are missing says so, and appears with the network', async () => {
  await open([heat.file, gas.file]);
  app.device.goOffline();
  app.device.broken.add('getBlob');
  await app.store.dispatch.orders.loadOpen();
  navigationRef.navigate(WORK_ORDER_PERMITS);
  await expect.element(page.getByText('No Internet Connection')).toBeVisible();
  // Cleared before the network returns, since the loading that this sets off would otherwise fail
  // again.
  app.device.broken.clear();
  app.device.goOnline();
  // Typing waits for the field, so this also checks that the questions have appeared.
  await typeInto('Who', 'Ada');
});
