/*
 * Runs the forms for times in a real browser against a test app with one order, one activity and
 * one stored time. `open` starts the app, loads the times and goes to the form. The tests then
 * type and press as a user would, and check the route and what was stored. Each test calls `open`
 * for itself, and the app is stopped after it.
 */
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { Api } from '~/core/api';
import { guardDoublePresses } from '~/device/doublePress';
import { navigationRef } from '~/routing/navigationRef';
import { ActivityTypes, ERoute, type RecordOf, TimeConfirmationField } from '~/schema';
import { startWithOrder } from '~tests/order';
import { pressAgain } from '~tests/pressAgain';
import { getRoute, showScreens } from '~tests/showScreens';
import { TimeCaptureModal } from './TimeCaptureModal';
import { TimeCaptureScreen } from './TimeCaptureScreen';

const { ORDER_DETAILS, TIME_CONFIRMATION_FORM, TIME_CAPTURE_MODAL } = ERoute;

/**
 * Set by `open`, which each test has to call before it uses the app.
 */
let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

/**
 * A text in the form that the records use for translations, with English as its only language.
 */
const text = (Text: string) => [{ Language: 'EN', Text }];
const field = (number: 'One' | 'Two', values: string[]): RecordOf<'ExtensionField'> => ({
  ExtensionFieldId: `TimeConfirmation~ExtensionField${number}`,
  ObjectType: 'TimeConfirmation',
  Property: `ExtensionField${number}`,
  Title: text(`Field ${number}`),
  Type: 'SINGLE_SELECTION',
  Values: values.map(value => ({ Value: text(value) })),
  IsActive: true,
});

/**
 * A time that is hard to keep intact: its user is not the one signed in, and its option `Rot` is
 * not among the values `Red` and `Blue` of the field.
 */
const drive: RecordOf<'TimeConfirmation'> = {
  TimeConfirmationId: 'drive',
  OrderId: 'pump',
  WorkOrderSchedulingAssignmentId: 'pump-ada',
  UserId: 'gone@example.com',
  ActivityType: '4',
  Duration: '7',
  Unit: 'KM',
  StartDate: new Date('2026-03-05').getTime(),
  ExtensionFieldOne: ['Rot'],
  ChangeControl: { Status: 'CREATED', TimeStamp: 1 },
};

/** Opens the form, whose only activity is driving. A field that isn't shown is mandatory. */
async function open(timeId?: string, Unit = 'KM', ActivityTypeId = '4') {
  // Both fields are mandatory. For the second, `IsVisible: false` stands after the spread and so
  // overrides the `true` from here.
  const shown = { IsVisible: true, IsMandatory: true };
  app = await startWithOrder({
    WorkOrderSettings: [
      {
        WorkOrderSettingsId: 'repairs',
        Organizations: ['north'],
        RelevantOrderTypes: ['REPAIR'],
        TimeConfirmation: {
          Types: [{ Key: ActivityTypeId, Type: TimeConfirmationField.TIME_FIELD_NUMBER }],
          ExtensionFields: [
            { Key: 'TimeConfirmation~ExtensionFieldOne', ...shown },
            { Key: 'TimeConfirmation~ExtensionFieldTwo', ...shown, IsVisible: false },
          ],
        },
      },
    ],
    ActivityType: [
      {
        ActivityTypeId,
        Descriptions: text('Distance'),
        ActivityTypeDetails: [{ Language: 'EN', Title: 'Distance' }],
        Unit,
        IsActive: true,
        IsGlobal: true,
      },
    ],
    ExtensionField: [field('One', ['Red', 'Blue']), field('Two', ['Big'])],
    TimeConfirmation: [drive],
  });
  // The stored time has to be loaded before the screens appear, as a form opened by `timeId` shows
  // it.
  await app.store.dispatch.timeConfirmations.getTimeConfirmations();
  await showScreens(app.store, ORDER_DETAILS, {
    [TIME_CONFIRMATION_FORM]: TimeCaptureScreen,
    [TIME_CAPTURE_MODAL]: TimeCaptureModal,
  });
  // The form lies above the order's details, so a successful save leads back there. Without a
  // `timeId` it starts a new time.
  navigationRef.navigate(TIME_CONFIRMATION_FORM, { timeId, hasTools: true });
}

/**
 * Reads through `Api` and not from the state of the store, so it tells what was really written.
 * The stored time gives a line with its user, then `7 Rot`.
 */
const getStored = async () =>
  [...((await Api.get('TimeConfirmation'))?.values() ?? [])].map(
    ({ UserId, Duration, ExtensionFieldOne }) => `${UserId} ${Duration} ${ExtensionFieldOne}`,
  );
/**
 * A locator searches anew at each use, so it can be defined before any screen is shown.
 */
const distance = page.getByRole('textbox', { name: 'Distance' });
/**
 * A list or a second form can lie over the first, with a button of the same name. The last one in
 * the document is the one on top.
 */
const press = (name: string) => page.getByRole('button', { name }).last().click();
const choose = async (name: string, option: string) => {
  await page.getByRole('combobox', { name }).click();
  await page.getByRole('option', { name: option }).click();
};

test('what is typed outlives a sync, a failed write and a step back, and is stored once', async () => {
  await open();
  await distance.fill('12,5');
  await app.sync();
  // This save must fail on the empty first field. The second, hidden field is mandatory too, but
  // mustn't block the later saves.
  await press('Save');
  await expect.element(page.getByText('This field is required')).toBeVisible();
  await choose('Field One', 'Blue');

  // From here the write to the device fails, until `broken` is cleared.
  app.device.broken.add('insertOrUpdateBusinessObject');
  await press('Save');
  await expect.poll(() => app.reports).toContainEqual({ kind: 'error', text: 'screens:Error.description' });
  // Going back with unsaved input asks the user first, and `Cancel` keeps the form open.
  navigationRef.goBack();
  await press('Cancel');
  // The comma that was typed has become a point, so `12,5` is now `12.5`.
  await expect.element(distance).toHaveValue('12.5');

  app.device.broken.clear();
  await press('Save');
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  // Exactly two entries: the stored time, untouched, and the new one. The failed attempt has left
  // no second copy.
  expect(await getStored()).toEqual(['gone@example.com 7 Rot', 'ada@example.com 12.5 Blue']);
});

test('a distance is entered in kilometres, and stored without a unit that the office may not know', async () => {
  // The activity has an empty unit here. The form still has to show `km`.
  await open(undefined, '');
  await expect.element(page.getByText('km', { exact: true })).toBeVisible();
  await distance.fill('18,5');
  await choose('Field One', 'Blue');
  await press('Save');
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  const times = [...((await Api.get('TimeConfirmation'))?.values() ?? [])];
  // Without a unit at the activity, the amount is stored as `18.5` with the unit `MIN`.
  expect(times).toContainEqual(expect.objectContaining({ Duration: '18.5', Unit: 'MIN' }));
});

test('the list of people gets the focus, then the form, which names what its chips do', async () => {
  await open();
  await press('Employee');
  await expect.element(page.getByRole('group', { name: 'Employee' })).toHaveFocus();
  // Presses the button of the list, which lies on top, and not that of the form.
  await press('Save');
  await expect.element(page.getByRole('group', { name: 'Capture Time' })).toHaveFocus();
  // The click needs exactly one match, so the form must start with a single chip. After it is
  // removed, none is left.
  await page.getByRole('button', { name: /^Remove / }).click();
  await expect.element(page.getByRole('button', { name: /^Remove / })).not.toBeInTheDocument();
});

test('a double press on "Save" closes the list of people, and leaves the form open', async () => {
  // The guard returns its own clean-up, which has to run so that it doesn't affect other tests.
  onTestFinished(guardDoublePresses());
  await open();
  // The form is filled in completely. Otherwise a second press that got through would fail on a
  // mandatory field, and the test would pass for the wrong reason.
  await distance.fill('12');
  await choose('Field One', 'Blue');
  await press('Employee');
  await press('Save');
  await expect.element(distance).toBeVisible();
  // The list is closed by now, so this is the button of the form beneath it.
  pressAgain(page.getByRole('button', { name: 'Save' }).last().element());
  // The form would be stored a moment later.
  await new Promise(resolve => setTimeout(resolve, 300));
  // Only the time from the start is there, so the second press has stored nothing.
  expect(await getStored()).toHaveLength(1);
});

test('only what was entered is unsaved, and nothing that a tab proposes', async () => {
  await open();
  // Goes to the tools and back to the people, so the form ends on the tab where it began.
  const changeTabs = async () => {
    for (const name of ['Tool', 'User']) await page.getByRole('tab', { name }).click();
  };
  await changeTabs();
  await press('Cancel');
  // The form closes without a question, though the tabs were changed.
  await expect.poll(getRoute).toBe(ORDER_DETAILS);

  navigationRef.navigate(TIME_CONFIRMATION_FORM, { hasTools: true });
  // One typed text is enough to make the difference: after the same change of tabs, the question
  // now appears.
  await page.getByRole('textbox', { name: 'Text' }).fill('Late');
  await changeTabs();
  await press('Cancel');
  await expect.element(page.getByText('You have unsaved changes')).toBeVisible();
});

test('the running time is booked over an open booking, which stays as it is', async () => {
  await open('drive');
  await expect.element(distance).toHaveValue('7');
  await app.store.dispatch.time.startTime('IN_PROGRESS');
  // Collects each call of `resolve`, so the test also notices if it is called twice.
  const answers: string[] = [];
  navigationRef.navigate(TIME_CAPTURE_MODAL, { resolve: () => answers.push('booked') });
  await expect.poll(getRoute).toBe(TIME_CAPTURE_MODAL);
  await choose('Field One', 'Blue');
  await press('Save');
  // Saving closes only the upper form, and the one for the stored time is still open below.
  await expect.poll(getRoute).toBe(TIME_CONFIRMATION_FORM);
  expect(answers).toEqual(['booked']);
  // The stored time still has its 7, as the booking of the timer became an entry of its own.
  expect(await getStored()).toEqual(['gone@example.com 7 Rot', 'ada@example.com 1 Blue']);

  // Neither the colleague who has left nor an option in another language is lost.
  await distance.fill('8');
  await press('Save');
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  // Only the amount has changed, from 7 to 8. The user and the option `Rot` are written back as
  // they were.
  expect(await getStored()).toContain('gone@example.com 8 Rot');
});

test("the timer proposes no kilometres, and these can be typed though its times can't be changed", async () => {
  await open('drive', 'KM', ActivityTypes.TRAVEL_TO);
  const { dispatch, getState } = app.store;
  await dispatch.time.startTime('TRAVEL_TO');
  // Moves the start back by 3,600,000 ms, which is one hour. The timer now has a real duration,
  // and the empty field below shows that it isn't proposed as a distance.
  dispatch.time.setTime({ ...getState().time, timestamp: Date.now() - 3_600_000 });
  // No `resolve` is given here, and the form has to save without it.
  navigationRef.navigate(TIME_CAPTURE_MODAL, {});
  await expect.element(distance).toHaveValue('');
  await distance.fill('18,5');
  await choose('Field One', 'Blue');
  await press('Save');
  await expect.poll(getStored).toContain('ada@example.com 18.5 Blue');
});
