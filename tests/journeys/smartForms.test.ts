/*
 * Plays the forms of one order from the permits before the work to the handover, on a phone and on
 * a tablet. The whole work is done without a network, and the cloud must hold no form until the
 * final sync. The small helpers hide what differs between the sizes: a phone closes a form after
 * it is submitted, while a tablet leaves it open and locked. The status, answers and pictures
 * expected at the end follow from the steps before, so a changed step usually needs a changed
 * expectation.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, prepareJourneys, restart, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

const HEAT_PUMP = 'Start-up of a heat pump';

async function sign(page: Page) {
  await press(page, 'Add your signature');
  // More than one matching canvas may be on the page, so the last visible one is taken.
  const canvas = page.getByLabel('Sign here').filter({ visible: true }).last();
  const { x, y, width, height } = (await canvas.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  await page.mouse.move(x + width / 4, y + height / 2);
  await page.mouse.down();
  // The steps make the pointer move in five stages, so that a stroke is drawn. On a canvas of 400
  // by 200 at the origin it runs from (100, 100) to (200, 50).
  await page.mouse.move(x + width / 2, y + height / 4, { steps: 5 });
  await page.mouse.up();
  await press(page, 'Done');
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'smart forms on a %s, from the permits to the handover',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const pressAll = async (...names: string[]) => {
      // One after the other, because a press often brings up the button for the next one.
      for (const name of names) await press(page, name);
    };
    const answer = () => page.getByLabel('Answer', { exact: true }).filter({ visible: true }).first();
    const openForm = (title: string) => page.getByText(title).filter({ visible: true }).first().click();
    /** A phone then closes the form. */
    const submitOpen = async () => {
      await pressAll('See more', 'Submit');
      await page.getByText('Smart Form saved').waitFor();
      // The message must vanish, or the wait after the next submit would be satisfied by this one.
      await page.getByText('Smart Form saved').waitFor({ state: 'detached' });
    };
    const submit = async (title: string, text: string) => {
      await openForm(title);
      // On a tablet the last form is still open, and locked.
      await expect.poll(() => answer().isEnabled()).toBe(true);
      await answer().fill(text);
      await submitOpen();
    };
    const openOrder = async () => {
      await page.getByPlaceholder('Search...').first().fill('6300');
      await press(page, 'Start up the heat pump of the hotel');
    };
    await logIn(page, LENA);
    await untilReady(page);
    await openOrder();
    await page.getByText('3 Smart Forms').waitFor();
    // What the forms need has to be on the device before the network goes.
    await untilFetched(page);
    await page.context().setOffline(true);

    // The work begins once both permits are given.
    await pressAll('start work', 'In work');
    await submit('Power is off', 'The electrician');
    // One of two permits is given, which must not be enough to continue.
    expect(await page.getByRole('button', { name: 'Continue' }).last().isDisabled()).toBe(true);
    await submit('Permit for soldering', 'Beside the door');
    await press(page, 'Continue');
    await page.getByRole('button', { name: 'finish', exact: true }).waitFor();
    await press(page, '3 Smart Forms');

    // The form of the first task is filled in quickly. Its picture is removed again.
    await openForm(HEAT_PUMP);
    await pressAll('Outside', 'Good', 'Upload');
    // The listener comes before the press that opens the file chooser, which could otherwise be
    // missed.
    const choosing = page.waitForEvent('filechooser');
    await press(page, 'Choose From Library');
    await (await choosing).setFiles('host/demo/files/leak-finder.png');
    // The deletion is why `HP-PLATE` ends with no value and only the signature remains among the
    // pictures.
    await pressAll('Capture image 1', 'Delete', 'Next');
    await answer().fill('45');
    await page.getByRole('combobox', { name: 'Answer' }).filter({ visible: true }).click();
    await pressAll('Heating', 'Alarm', 'Escape');
    await page.getByLabel('Humidity in %').fill('40');
    await sign(page);
    await submitOpen();
    // The tablet still shows the submitted form at its second page, and the question about the
    // place is on the first.
    if (size === 'phone') await openForm(HEAT_PUMP);
    else await press(page, 'Previous');
    await expect.poll(() => page.getByRole('radio', { name: 'Outside' }).isDisabled()).toBe(true);

    // A required form holds the end. What is typed into it outlives a killed app.
    await pressAll('back', 'back', 'finish', 'Finished');
    await page.getByText('Complete all required Smart Forms').last().waitFor();
    await press(page, '3 Smart Forms');
    await openForm('Refrigerant log');
    // This form is left without a submit. It still has to count as filled in when the order is
    // finished, and it ends as `DONE`, where the submitted ones end as `COMPLETED`.
    await answer().fill('0.4');
    await press(page, 'back');
    await restart(page);
    await untilReady(page);
    await openOrder();
    await pressAll('Continue', 'finish', 'Finished', 'Save', 'Continue');

    // Back at the times, and forwards again.
    await submit('Briefing of the customer', 'Ms Petersen');
    await pressAll('Cancel', 'Continue');
    await submit('Place left clean', 'Into the blue container');
    await press(page, 'Continue');
    await page.getByTestId(testIds.orders.screen).waitFor();
    // Everything so far has happened offline, so nothing may have reached the cloud.
    expect(cloud.records.list('SmartFormData')).toEqual([]);

    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).click();
    // Sorted, so that the order in which the forms arrive doesn't matter.
    const stored = () =>
      cloud.records
        .list('SmartFormData')
        .map(({ SmartFormId, TaskId, Status }) => [SmartFormId, TaskId, Status].join(' '))
        .sort();
    await expect
      .poll(stored)
      .toEqual([
        'BRIEFING TASK-6300-1 COMPLETED',
        'HEAT-PUMP TASK-6300-1 COMPLETED',
        'HOT-WORK TASK-6300-1 COMPLETED',
        'LOCKOUT TASK-6300-1 COMPLETED',
        'REFRIGERANT TASK-6300-1 DONE',
        'TIDY-UP TASK-6300-1 COMPLETED',
      ]);
    // The key joins the order, the task and the form with `~`.
    const answers = cloud.records.get('SmartFormData', 'ORDER-6300~TASK-6300-1~HEAT-PUMP')?.Answers;
    // Turned into an object by question, so the sequence of the answers is irrelevant.
    // `toMatchObject` lets further questions pass, but the listed arrays must agree in full:
    // `HP-ROOMS` has one row of four cells, with just the last filled in.
    expect(
      Object.fromEntries(answers?.map(({ QuestionId, Values }) => [QuestionId, Values]) ?? []),
    ).toMatchObject({
      'HP-BASE': ['CONCRETE'],
      'HP-PLATE': [],
      'HP-MODES': ['HEATING', 'ALARM'],
      'HP-ROOMS': [['', '', '', '40']],
      'HP-SIGN': ['IMAGE'],
    });
    // A removed picture may remain as a record marked as deleted, so those are left out.
    const pictures = () =>
      cloud.records
        .list('Attachment')
        .filter(({ ObjectType, ChangeControl }) => ObjectType === 'SmartFormData' && !ChangeControl?.Deleted)
        .map(({ CheckListDataAnswerId }) => CheckListDataAnswerId);
    await expect.poll(pictures).toEqual(['HP-SIGN']);
  },
);
