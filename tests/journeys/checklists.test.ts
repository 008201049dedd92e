/*
 * Takes one order through all its checklists: the permit before the work, the service of a task,
 * the form for a special part and the handover to the customer. Nearly all of it happens offline,
 * with a restart of the app in between, so answers, pictures and signatures have to survive on the
 * device. Only at the end does the connection return, and one synchronisation has to bring
 * everything to the cloud. The steps depend on each other, as an order can't be begun without its
 * permits.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { testIds } from '~/components/testIds';
import { CheckListStatus } from '~/schema';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, prepareJourneys, restart, sendReport, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

const CHECKLIST = 'Service of a heating circuit';

async function sign(page: Page, name: string) {
  // Earlier screens can stay in the page behind the current one, so the last visible field with
  // this name is taken.
  const canvas = page.getByLabel(name).filter({ visible: true }).last();
  await canvas.scrollIntoViewIfNeeded();
  // A field without a box gives zeros here, so the stroke would miss it and the step that needs
  // the signature would fail later.
  const { x, y, width, height } = (await canvas.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  // The stroke goes from a quarter of the width at half the height up to the middle. On a field of
  // 400 by 200 that is from (100, 100) to (200, 50).
  await page.mouse.move(x + width / 4, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + height / 4, { steps: 5 });
  await page.mouse.up();
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'checklists on a %s, from the permit to the handover',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const pressAll = async (...names: string[]) => {
      for (const name of names) await press(page, name);
    };
    const openOrder = async () => {
      await page.getByPlaceholder('Search...').first().fill('6200');
      await press(page, 'Service of the heating circuits in the school');
    };
    await logIn(page, LENA);
    await untilReady(page);
    await openOrder();
    await page.getByText('0 of 3 finished').waitFor();
    // The order and its forms must be on the device before the connection is cut, or nothing below
    // could be opened.
    await untilFetched(page);
    await page.context().setOffline(true);

    // The list of actions was still closing when the permit opened.
    await pressAll('start work', 'In work');
    await page.getByLabel('Who secures you?').waitFor();
    // Going back and beginning again makes sure that the permit can be left and opened a second
    // time.
    await press(page, 'back');
    await page.getByRole('menu').waitFor({ state: 'detached' });

    // A bad answer to a red flag holds the work.
    await pressAll('start work', 'In work', 'No');
    await page.getByLabel('Who secures you?').fill('Jonas');
    await press(page, 'Complete');
    await page.getByText("The work can't go on with this answer").waitFor();
    await pressAll('Yes', 'Complete');

    // Neither the permit checklist nor one of two permit forms is enough to begin.
    const submit = async (title: string, text: string) => {
      await press(page, title);
      const answer = page.getByLabel('Answer', { exact: true }).filter({ visible: true }).first();
      // On a tablet the last form is still open, and locked.
      await expect.poll(() => answer.isEnabled()).toBe(true);
      await answer.fill(text);
      await pressAll('See more', 'Submit');
      await page.getByText('Smart Form saved').waitFor();
      // The message has to be gone before the next form is sent, or the old one would be taken for
      // the new one.
      await page.getByText('Smart Form saved').waitFor({ state: 'detached' });
    };
    await submit('Power is off', 'The electrician');
    // One form is in and one is missing, so the button is there but still can't be pressed.
    await page.getByRole('button', { name: 'Continue', disabled: true }).waitFor();
    await submit('Permit for soldering', 'Beside the door');
    await press(page, 'Continue');
    await page.getByRole('button', { name: 'finish', exact: true }).waitFor();
    await press(page, 'Smart Form');

    // The list names the assets first, and then the tasks.
    const openChecklist = (place: number) =>
      page.getByRole('link', { name: CHECKLIST }).filter({ visible: true }).nth(place).click();
    // Places count from 0. The asset has place 0 and the two tasks have 1 and 2, so this is the
    // first task.
    await openChecklist(1);
    await press(page, 'Heating circuit');
    // Three decimals are one too many. The form complains but keeps the value, and the checklist
    // can still be saved.
    await page.getByLabel('Pressure when cold').fill('1,555');
    await page.getByText('Number max digits 2').waitFor();
    await press(page, 'At the end');
    await press(page, 'Capture Image');
    // The wait begins before the press, as a file chooser that opens at once would otherwise be
    // missed.
    const choosing = page.waitForEvent('filechooser');
    await press(page, 'Select from gallery');
    await (await choosing).setFiles('host/demo/files/leak-finder.png');
    await sign(page, 'Your signature');
    await page.getByLabel('Remarks').fill('Air in the pipes');
    await press(page, 'Save');
    await page.getByText('Smart Form saved').waitFor();

    // The same checklist is saved a second time, so the later remark has to replace the first
    // instead of making a second record.
    await openChecklist(1);
    await press(page, 'At the end');
    await page.getByLabel('Remarks').fill('No air left');
    await press(page, 'Save');
    await page.getByText('Smart Form saved').waitFor();
    // Still offline, so what appears after this restart can only come from the device.
    await restart(page);
    await untilReady(page);
    await openOrder();
    await press(page, 'Continue');

    // Everything is still there, and the other task has no answers yet.
    await press(page, 'Smart Form');
    await openChecklist(2);
    await press(page, 'At the end');
    // Both tasks use the same checklist, so answers that were kept by checklist alone would show
    // up here.
    expect(await page.getByLabel('Remarks').inputValue()).toBe('');
    await pressAll('Cancel', 'back');
    await press(page, 'Smart Form');
    await openChecklist(1);
    await press(page, 'At the end');
    expect(await page.getByLabel('Remarks').inputValue()).toBe('No air left');

    // Leaving asks before what was typed is lost.
    await page.getByLabel('Remarks').fill('Lost');
    await press(page, 'back');
    await press(page, 'Leave');
    // The remark "Lost" was dropped, so this time Cancel has to close the form without a question.
    await openChecklist(1);
    await pressAll('Cancel', 'back');

    // A part that isn't kept in stock is described by a form.
    await pressAll('Spare Parts', 'Add', 'Part from elsewhere');
    await page.getByLabel('What is it?').fill('A longer hose');
    // Saved too early on purpose: the form must insist on the number before it lets the part
    // through.
    await press(page, 'Save');
    await page.getByText('How many? is required').waitFor();
    await page.getByLabel('How many?').fill('2');
    await press(page, 'Save');
    await page.getByText('Non Stock Spare Parts').filter({ visible: true }).waitFor();
    await press(page, 'Save');
    await page.getByText('Spare Part added').waitFor();
    await page.getByText('1 Spare Part').filter({ visible: true }).waitFor();
    // Changed and changed back, it is as it was. So nothing is asked before the order can be finished.
    await press(page, 'Spare Parts');
    // The number goes from 2 to 3 and back to 2. Waiting for the field to go keeps the second
    // round from typing into the form that is just closing.
    for (const count of ['3', '2']) {
      await press(page, 'Part from elsewhere');
      await page.getByLabel('How many?').fill(count);
      await press(page, 'Save');
      await page.getByLabel('How many?').waitFor({ state: 'detached' });
    }
    await press(page, 'Cancel');

    await pressAll('finish', 'Finished', 'Save', 'Continue');
    // The order has two closing forms, which the buttons count as 1/2 and 2/2. This signature
    // belongs to the first.
    await sign(page, 'Signature of the customer');
    await pressAll('Yes', 'Continue 1/2');
    await page.getByText('Who has the keys now?').waitFor();
    // Back at the times, and forwards again.
    await pressAll('Cancel', 'Continue', 'Continue 1/2');
    await page.getByLabel('Who has the keys now?').fill('The caretaker');
    await press(page, 'Continue 2/2');
    await sendReport(page);
    await page.getByTestId(testIds.orders.screen).waitFor();
    // The report is done, but without a connection nothing may have reached the cloud yet.
    expect(cloud.records.list('CheckListData')).toEqual([]);

    await page.context().setOffline(false);
    await page.getByTestId(testIds.header.syncButton).click();
    const statuses = () =>
      cloud.records
        .list('CheckListData')
        .map(({ CheckListId, TaskId, Status }) => [CheckListId, TaskId, Status].join(' '))
        .sort();
    // Checklists that belong to no task have two blanks in a row, because a missing TaskId joins
    // as empty text. Five lines mean one record for each checklist, although the service was saved
    // twice.
    await expect
      .poll(statuses)
      .toEqual([
        `HANDOVER  ${CheckListStatus.COMPLETED}`,
        `HEATING-SERVICE TASK-6200-1 ${CheckListStatus.IN_PROGRESS}`,
        `KEYS  ${CheckListStatus.COMPLETED}`,
        `ROOF-PERMIT  ${CheckListStatus.COMPLETED}`,
        `SPECIAL-PART  ${CheckListStatus.COMPLETED}`,
      ]);
    // Only the service of the heating circuit has a TaskId, so this finds its record.
    const answers = cloud.records.list('CheckListData').find(({ TaskId }) => TaskId)?.Answers;
    // The comma that was typed is stored as a point, and the third decimal is kept.
    expect(answers?.pressure).toMatchObject({ Values: ['1.555'], Validity: 3 });
    expect(answers?.remarks?.Values).toEqual(['No air left']);
    const pictures = cloud.records
      .list('Attachment')
      .flatMap(({ CheckListDataAnswerId }) => CheckListDataAnswerId ?? []);
    expect(pictures.sort()).toEqual(['all-2', 'plate', 'sign']);
  },
);
