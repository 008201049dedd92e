/*
 * Runs the form screen in a browser against a started app with one order, and checks what ends up
 * stored. The tests cover storing without a press, a form that serves as a gate, and a text typed
 * into a number field. Each one opens the form through `open`, works on it through the shared
 * locators, and reads the record through the Api. Storage can be made to fail by naming a call in
 * `app.device.broken`.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { Api } from '~/core/api';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';
import { startWithOrder } from '~tests/order';
import { getRoute, showScreens } from '~tests/showScreens';
import { SmartFormScreen } from './SmartFormScreen';

const { ORDER_DETAILS, SMARTFROM } = ERoute;
/**
 * Joins the order, the asset and the form of the data in `open`, so it has to change along with
 * them.
 */
const id = 'pump~MOTOR~CHECK';

async function open(callback?: () => Promise<boolean>) {
  const app = await startWithOrder({
    WorkOrder: [
      {
        OrderId: 'pump',
        OrderTypeId: 'REPAIR',
        OrganizationId: 'north',
        AssetList: [{ AssetId: 'MOTOR', AssetListId: 'MOTOR', SmartFormIds: ['CHECK'] }],
      },
    ],
    SmartForm: [{ SmartFormId: 'CHECK', Title: 'Check', Items: [{ SectionId: 'ONE' }] }],
    SmartFormSection: [
      {
        SectionId: 'ONE',
        SmartFormId: 'CHECK',
        QuestionIds: [{ QuestionId: 'who' }, { QuestionId: 'degrees' }],
      },
    ],
    SmartFormQuestion: [
      { QuestionId: 'who', SmartFormId: 'CHECK', QuestionType: 'SHORT_TEXT', Required: true },
      { QuestionId: 'degrees', SmartFormId: 'CHECK', QuestionType: 'NUMBER' },
    ],
  });
  // Registered right after the start, so the app is also stopped when one of the next steps fails.
  onTestFinished(() => app.stop());
  await app.store.dispatch.smartForm.getOrderSmartForm();
  await showScreens(app.store, ORDER_DETAILS, { [SMARTFROM]: SmartFormScreen });
  navigationRef.navigate(SMARTFROM, { smartFormDataId: id, callback });
  return app;
}

/**
 * Neither question has a title and both inputs are labelled "Answer", so they are told apart by
 * their order in `QuestionIds`.
 */
const answer = page.getByRole('textbox', { name: 'Answer' }).first();
const degrees = page.getByRole('textbox', { name: 'Answer' }).nth(1);
/**
 * The exact name keeps "Save" from also matching "Save and leave".
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
const submit = async () => {
  await press('See more');
  await press('Submit');
};
/**
 * Joins the first answer and the status, as in "Ada DONE". Without a record the result is
 * undefined, which shows that nothing was stored.
 */
const getStored = async () => {
  const record = await Api.get('SmartFormData', id);
  return record && `${record.Answers?.[0]?.Values} ${record.Status}`;
};

test('looking at a form stores nothing, and answers are stored without a press', async () => {
  await open();
  await expect.element(answer).toBeVisible();
  navigationRef.goBack();
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  expect(await getStored()).toBeUndefined();

  navigationRef.navigate(SMARTFROM, { smartFormDataId: id });
  await answer.fill('Ada');
  // Nobody is asked, since everything is stored before the form closes.
  navigationRef.goBack();
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  // The status is DONE although `degrees` is empty, as that question isn't required. COMPLETED
  // comes only with submitting.
  expect(await getStored()).toBe('Ada DONE');
});

test('a gate opens only once the form is stored as submitted, and can be passed again', async () => {
  // Collects what was stored at the moment of each callback, which proves the order of storing and
  // passing.
  const passed: (string | undefined)[] = [];
  const app = await open(async () => {
    passed.push(await getStored());
    return false;
  });
  app.device.broken.add('insertOrUpdateBusinessObject');
  await answer.fill('Bo');
  // The error appears before any press, since typing alone already tries to store the answer.
  await expect.poll(() => app.reports).toContainEqual({ kind: 'error', text: 'screens:Error.description' });
  await submit();
  navigationRef.goBack();
  await press('Save and leave');
  await expect.element(page.getByRole('dialog', { name: 'Warning' })).toBeVisible();
  await press('Close');
  await expect.element(answer).toHaveValue('Bo');
  // Neither the failed submit nor the attempt to leave has run the callback, and the answer exists
  // only on the screen.
  expect([passed, await getStored()]).toEqual([[], undefined]);

  app.device.broken.clear();
  await submit();
  await expect.element(answer).toBeDisabled();
  await press('Continue');
  // The first entry comes from submitting and the second from "Continue". Both found the record
  // already completed.
  expect(passed).toEqual(['Bo COMPLETED', 'Bo COMPLETED']);
});

test('a text in place of a number keeps the user until it is corrected or given up', async () => {
  const app = await open();
  await degrees.fill('about 21');
  await press('Save');
  // Compares the whole list, so a success message next to the error would fail the test.
  await expect.poll(() => app.reports).toEqual([{ kind: 'error', text: 'commons:forms.typeError.number' }]);
  navigationRef.goBack();
  await press('Cancel');
  await expect.element(page.getByText('Answer must be a number')).toBeVisible();
  await degrees.fill('21,5');
  navigationRef.goBack();
  await expect.poll(getRoute).toBe(ORDER_DETAILS);
  const { Answers } = (await Api.get('SmartFormData', id)) ?? {};
  // The decimal comma is stored as a point: "21,5" becomes "21.5". The first list is empty because
  // `who` was never answered, and although it is required, that doesn't keep the user from
  // leaving.
  expect(Answers?.map(({ Values }) => Values)).toEqual([[], ['21.5']]);
});
