/*
 * Runs one journey without a connection on two screen sizes: requests are raised from an order,
 * from answers and from a reading while the page is offline. The app is then restarted and
 * reconnected, and the records of the cloud are compared with four expected rows. The helpers
 * above the test act on the last visible match, as a screen beneath can hold elements of the same
 * name. The steps depend on each other, since each starts on the screen where the one before
 * ended.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { orderId } from '~host/demo/jobs';
import { LENA } from '~host/demo/people';
import { press } from '~tests/everyScreen';
import { logIn, prepareJourneys, restart, see, untilFetched, untilReady } from '~tests/journey';

const start = prepareJourneys();

/**
 * Each press is awaited before the next, because a later name may appear only after the earlier
 * one was pressed.
 */
const pressAll = async (page: Page, ...names: string[]) => {
  for (const name of names) await press(page, name);
};
const field = (page: Page, name: string) =>
  page.getByRole('textbox', { name }).filter({ visible: true }).last();

/** Chooses from a list, through the groups above the option. */
async function choose(page: Page, name: string, ...options: string[]) {
  // The name only has to begin with the given text, so a value shown behind the label does no
  // harm. It goes into the pattern unescaped, so characters such as brackets or dots would act as
  // pattern signs.
  const list = page.getByRole('combobox', { name: new RegExp(`^${name}`) }).filter({ visible: true });
  await list.last().click();
  // Groups and final choices can have either role, so both are accepted. With 'Damage', 'Leak' the
  // first click opens the group and the second chooses the entry in it.
  for (const name of options)
    await page.getByRole('option', { name }).or(page.getByRole('treeitem', { name })).last().click();
}

/** The device fails to store the next record of this pool. */
const failNextWrite = (page: Page, pool: string) =>
  page.evaluate(pool => {
    const bridge = globalThis.hostBridge;
    if (!bridge) throw new Error('The app has not started.');
    const { call } = bridge;
    // The replacement runs inside the page and sees only what is handed over, which is why pool is
    // passed as an argument. Calls that don't write to this pool go through and leave the trap
    // set.
    bridge.call = (given, onSuccess, onFailure) => {
      const isWrite = given.method === 'insertOrUpdateBusinessObject' && given.parameters?.poolname === pool;
      if (!isWrite) return call(given, onSuccess, onFailure);
      // The original call is put back before the failure is reported, so a write that follows at
      // once already succeeds.
      bridge.call = call;
      onFailure('The disk is full.');
    };
  }, pool);

async function raise(page: Page, title: string) {
  await choose(page, 'Type', 'T1 - Malfunction');
  await field(page, 'Title').fill(title);
  await press(page, 'Save');
  await see(page, 'Request created');
  // Waiting until the message is gone keeps a later wait for the same text from being met by this
  // old one.
  await page.getByText('Request created').waitFor({ state: 'detached' });
}

test.concurrent.for(['phone', 'tablet'] as const)(
  'requests on a %s without a connection, from an order, a checklist, a smart form and a reading',
  { timeout: 240_000 },
  async (size, { expect }) => {
    const { page, cloud } = await start(size);
    const { records } = cloud;
    // The count taken before the journey separates the demo's requests from the new ones, both for
    // the check while offline and for the slice at the end.
    const known = records.list('Ticket').length;
    // On a tablet a list stays beside its form.
    const closeList = async () => size === 'phone' && press(page, 'back');
    await logIn(page, LENA);
    await untilReady(page);
    await untilFetched(page);
    await page.getByPlaceholder('Search...').first().fill('6650');
    await pressAll(page, 'Repair what the yearly round has found', 'start work', 'In work');
    await see(page, 'Status changed');
    // The connection is cut only after the status change has been confirmed. Everything raised
    // below has to be kept on the device.
    await page.context().setOffline(true);

    // Beside an open request, a tablet shows the others of the order.
    await pressAll(page, 'Show more(5)', 'Well pump 2 starts slowly');
    if (size === 'tablet') await press(page, 'Insulation of the tank is torn');
    // The tablet has moved on to the second request, while the phone still shows the one it
    // opened. The title is polled because the form may fill later than it appears.
    const title = size === 'tablet' ? 'Insulation of the tank is torn' : 'Well pump 2 starts slowly';
    await expect.poll(() => field(page, 'Title').inputValue()).toBe(title);
    await press(page, 'Cancel');

    // With an item, a task that is linked to it, and two pictures.
    await pressAll(page, 'Add', 'Create Request');
    await choose(page, 'Type', 'T1 - Malfunction');
    await press(page, 'Save');
    await see(page, 'A Title is required');
    await field(page, 'Title').fill('Frost on the pipes');
    await pressAll(page, 'Items', 'Add');
    if (size === 'tablet') await see(page, 'Edit Item');
    await choose(page, 'Damge', 'Damage', 'Leak');
    // Leaving the item with a chosen damage brings up a warning. The next Cancel dismisses only
    // that warning, and Save then keeps the item.
    await press(page, 'Cancel');
    await see(page, 'You have unsaved changes');
    await pressAll(page, 'Cancel', 'Save');
    await see(page, 'Position');
    await closeList();
    // The same check for the whole request: Close dismisses the warning, and the request stays
    // open for its task and pictures.
    await press(page, 'Cancel');
    await see(page, 'You are about to leave without saving');
    await press(page, 'Close');
    await pressAll(page, 'Tasks', 'Add');
    // The item has to be saved first, because the task can only be linked to an entry that exists,
    // here '1. Leak'.
    await choose(page, 'Link with item', '1. Leak');
    await choose(page, 'Task', 'Measure', 'Replace');
    await press(page, 'Save');
    await see(page, 'Link with item');
    await closeList();
    await pressAll(page, 'Images', 'Add');
    // The wait begins before the press and is awaited after it. Otherwise the event could fire
    // before anyone listens.
    const choosing = page.waitForEvent('filechooser');
    await press(page, 'Select from gallery');
    await (await choosing).setFiles(['host/demo/files/leak-finder.png', 'host/demo/files/lena.png']);
    await see(page, '2 Images');
    await closeList();
    // Its first write fails once, and so does one of its pictures.
    for (const pool of ['Status', 'Attachment']) {
      await failNextWrite(page, pool);
      await press(page, 'Save');
      await see(page, 'Failed to update Request.');
      // The second round expects the same message, so the first one has to be gone before it
      // starts.
      await page.getByText('Failed to update Request.').waitFor({ state: 'detached' });
    }
    // Both traps are used up now, so this third attempt succeeds. The final rows show that the
    // failed ones left no second request and no extra picture.
    await press(page, 'Save');
    await see(page, 'Request created');

    // Those of answers are stored with them. This one is opened again before.
    await press(page, 'Smart Form');
    await page.getByRole('link', { name: 'Pump check' }).filter({ visible: true }).nth(1).click();
    await pressAll(page, 'No', 'Create Request');
    await raise(page, 'The pump drips');
    await press(page, 'Create Request');
    await expect.poll(() => field(page, 'Title').inputValue()).toBe('The pump drips');
    await field(page, 'Title').fill('The heating pump drips');
    // The first Save closes the request, the second stores the smart form together with it.
    await pressAll(page, 'Save', 'Save');
    await see(page, 'Smart Form saved');
    await press(page, 'back');

    await press(page, 'Smart Forms');
    await page.getByText('Change of a filter').filter({ visible: true }).first().click();
    await pressAll(page, 'Bad', 'Create');
    await raise(page, 'The belt is torn');
    await see(page, 'View the created Request');
    await pressAll(page, 'back', 'back');

    await pressAll(page, 'HO-HEAT-PUMP', 'Measurement points', 'Create Request');
    await raise(page, 'The gauge is broken');
    await press(page, 'Save');
    await see(page, 'Measurements changed');
    // While offline, nothing may have reached the cloud, so its count is still the one from the
    // start.
    expect(records.list('Ticket')).toHaveLength(known);

    // The restart comes before the connection returns, so the requests must survive on the device
    // and can't be sent from memory.
    await restart(page);
    await page.context().setOffline(false);
    /** Each new request with its origin, its status, its numbers of items, tasks and pictures, and the records that name it. */
    const raised = () =>
      records
        .list('Ticket')
        .slice(known)
        .map(({ TicketId = '', Title, ObjectType, ObjectId, Items = [], Tasks = [] }) => {
          // A status that has not arrived yet becomes an empty part of the row, so the comparison
          // fails and is polled again.
          const status = records.get('Status', `Ticket~${TicketId}`)?.StatusCategoryKey;
          const pictures = records.list('Attachment').filter(({ ObjectId }) => ObjectId === TicketId);
          // Answers name their requests in Tickets. The owner is the task, or the asset where
          // there is no task, as with WW-PUMP-1.
          const owners = [...records.list('CheckListData'), ...records.list('SmartFormData')]
            .filter(({ Tickets }) => Tickets?.some(ticket => ticket.TicketId === TicketId))
            .map(({ TaskId, AssetId }) => TaskId || AssetId);
          // The order names a request through a relation of its own that leads from the order to
          // the request.
          const orders = records
            .list('ObjectRelation')
            .filter(({ LinkType, ToObjectId }) => LinkType === 'FOLLOW_UP' && ToObjectId === TicketId)
            .map(({ FromObjectId }) => FromObjectId);
          const amounts = [Items, Tasks, pictures].map(({ length }) => length);
          return [Title, ObjectType, ObjectId, status, ...amounts, ...owners, ...orders].join(', ');
        })
        .sort();
    // Sending takes time, so the rows are polled until all match. Sorting makes the order of
    // arrival irrelevant. For 'Frost on the pipes', 1, 1, 2 stands for one item, one task and two
    // pictures, followed by the order that names it.
    await expect
      .poll(raised)
      .toEqual([
        `Frost on the pipes, WorkOrder, ${orderId(6650)}, OPEN, 1, 1, 2, ${orderId(6650)}`,
        `The belt is torn, SmartFormQuestion, BELT, OPEN, 0, 0, 0, WW-PUMP-1, ${orderId(6650)}`,
        `The gauge is broken, WorkOrder, ${orderId(6650)}, OPEN, 0, 0, 0, ${orderId(6650)}`,
        `The heating pump drips, WorkOrder, ${orderId(6650)}, OPEN, 0, 0, 0, TASK-6650-2, ${orderId(6650)}`,
      ]);
  },
);
