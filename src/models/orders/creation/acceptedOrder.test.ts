/*
 * Checks what becomes of a new order if the cloud creates it but its answer has no id or tells of
 * an error. The simulated cloud does its work as usual, and only then is the answer to the
 * creation call swapped for the one that the test chooses. The tests create orders, sync, and
 * compare the cloud's records with the number of creation calls. Each test has to call `begin`
 * first, which sets up the cloud, the device and the lists of what the user has seen.
 */
import { afterEach, expect, it } from 'vitest';
import { registerDialogs } from '~/core/dialogs';
import { selectNeedsSync } from '~/core/models/appError';
import { store } from '~/core/store';
import { hasUnsentWork } from '~/core/unsentWork';
import type { StoredRecord } from '~/platform';
import type { PoolName } from '~/schema';
import { ADA, BOB, type PlainCloud, startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';

const picture = { Data: btoa('leak'), Extension: 'png', MetaInformation: { MimeType: 'image/png' } };

let cloud: PlainCloud;
let device: Awaited<ReturnType<typeof startPlainDevice>>;
/** The toasts that the user has seen. */
let told: string[];
/** The questions that the user has closed. */
let closed: string[];
/** What the cloud answers once it has created an order. */
let answerTo: (title: string, id: string) => { status?: number; message?: string; data?: unknown };

async function begin(answer: typeof answerTo) {
  answerTo = answer;
  cloud = startPlainCloud();
  const { answer: work } = cloud;
  cloud.answer = (user, name, payload) => {
    // The work is done before the answer is swapped, so the order exists in the cloud whatever the
    // device gets to hear.
    const answered = work(user, name, payload);
    if (name !== 'write-work-orders-mobile') return answered;
    const { OrderIds } = answered.data as { OrderIds: [string] };
    // Without a status from the test, the answer is a success. Nothing of the cloud's own answer
    // is passed on, so the id is missing unless the test puts it in.
    return { status: 200, ...answerTo((payload as { title: string }).title, OrderIds[0]) };
  };
  device = await startPlainDevice(cloud);
  told = [];
  closed = [];
  registerDialogs({
    showToast: (_, text) => void told.push(text),
    showAlert(_title, text, _buttons, _cancelable, onCancel) {
      closed.push(text);
      // Cancels the question at once, so that code waiting for the user can go on.
      onCancel?.();
    },
    untilInLists: async () => undefined,
  });
}
afterEach(() => device.stop());

const create = (Title: string, isFollowUp = false) =>
  store.dispatch.orders.createWorkOrder({
    Title,
    OrderTypeId: 'REPAIR',
    StartDate: Date.now(),
    images: [picture],
    isFollowUp,
  });

/** How often the cloud was asked to create this order. */
const countCalls = (title: string) =>
  cloud.calls.filter(
    ({ name, payload }) =>
      name === 'write-work-orders-mobile' && (payload as { title: string }).title === title,
  ).length;

const inCloud = (pool: PoolName) =>
  cloud.recordsOf(ADA).flatMap<StoredRecord>(entry => (entry.pool === pool ? entry.record : []));

/** Whether the sync button has its warning mark. */
const isMarked = () => selectNeedsSync(store.getState());

it('is created once if the cloud does not answer its id, and its belongings follow after a download', async () => {
  // The line breaks right after the answer, so the download has to wait.
  await begin(() => {
    device.host.setOnline(false);
    return {};
  });
  // The new order is a follow-up of the open one, hence the relation from 'pump' below.
  device.openOrder();
  await create('Leak', true);
  await expect.poll(() => told).toEqual(['notifications:workOrder.added']);
  expect(await hasUnsentWork()).toBe(true);
  // Starts the device anew, so the pictures and the relation have to come from what it has stored.
  await device.start();
  device.host.setOnline(true);
  for (let count = 0; count < 3; count++) await device.sync();

  await expect.poll(() => inCloud('Attachment')).toHaveLength(1);
  // The first order in the cloud was there from the beginning, so the new one is the second.
  const [, order] = inCloud('WorkOrder');
  expect(order).toMatchObject({ Title: 'Leak' });
  expect(inCloud('Attachment')).toMatchObject([{ ObjectId: order?.OrderId }]);
  expect(inCloud('ObjectRelation')).toMatchObject([{ FromObjectId: 'pump', ToObjectId: order?.OrderId }]);
  await expect.poll(isMarked).toBe(false);
  // The order was sent once and not repeated, although the device never got its id in an answer.
  expect([countCalls('Leak'), await hasUnsentWork()]).toEqual([1, false]);
});

it('counts as created if the cloud answers an id or a success, and the user hears of any other answer', async () => {
  // Each key is the title of an order and names its case. An id counts even beside an error or
  // with status 409. An empty list counts as a success on its own, but not beside an error.
  const answers: { [title: string]: (id: string) => ReturnType<typeof answerTo> } = {
    'id as a text': id => ({ data: { OrderIds: id } }),
    'id beside an error': id => ({ data: { OrderIds: [id], error: 'No printer' } }),
    'id with a refusal': id => ({ status: 409, message: 'Known', data: { OrderIds: [id] } }),
    'empty list': () => ({ data: { OrderIds: [] } }),
    'empty text': () => ({ data: { OrderIds: '' } }),
    null: () => ({ data: { OrderIds: null } }),
    nothing: () => ({}),
    false: () => ({ data: false }),
    error: () => ({ data: { OrderIds: [], error: 'Busy' } }),
    defect: () => ({ status: 500 }),
  };
  await begin((title, id) => answers[title]?.(id) ?? {});
  // While the device is offline the ten orders pile up, and the syncs below then send them.
  device.host.setOnline(false);
  for (const title in answers) await create(title);
  device.host.setOnline(true);
  for (let count = 0; count < 3; count++) await device.sync();

  const readCalledAgain = () => Object.keys(answers).filter(title => countCalls(title) > 1);
  await expect.poll(readCalledAgain).toEqual(['false', 'error', 'defect']);
  const noReason = 'Something is wrong, try again later';
  await expect.poll(() => closed).toEqual([`false: ${noReason}`, 'error: Busy', `defect: ${noReason}`]);
  // From here on each creation call succeeds, so the three orders that failed are accepted on
  // their next attempt.
  answerTo = () => ({});
  await device.sync();
  const [, ...ids] = inCloud('WorkOrder').map(({ OrderId }) => OrderId);
  const readOwners = () => inCloud('Attachment').map(({ ObjectId }) => ObjectId);
  // Both lists have to match in length too: each new order has exactly one picture, and none was
  // created twice by the repeated calls.
  await expect.poll(() => readOwners().sort()).toEqual(ids.sort());
  expect(readCalledAgain()).toEqual(['false', 'error', 'defect']);
});

it("keeps the pictures as unsent while the order is a colleague's", async () => {
  // For the same order the assignment id stays the same, so the second call below changes the
  // owner instead of adding an assignment.
  const giveTo = (UserId: string, order: string) =>
    cloud.write('WorkOrderSchedulingAssignment', { WorkOrderSchedulingAssignmentId: `${order}-1`, UserId });
  let id = '';
  await begin((_, order) => {
    id = order;
    // The colleague gets the order before the device receives the answer, so no download can show
    // it as the user's own in between.
    giveTo(BOB, order);
    return {};
  });
  await create('Leak');
  await device.sync();
  await device.start();
  await device.sync();
  // The order isn't sent again, but its picture still counts as unsent and the sync button keeps
  // its mark.
  expect([countCalls('Leak'), await hasUnsentWork(), isMarked()]).toEqual([1, true, true]);

  giveTo(ADA, id);
  await device.sync();
  await expect.poll(() => inCloud('Attachment')).toMatchObject([{ ObjectId: id }]);
  // Now that the order is the user's, the picture follows without another creation call or a
  // second toast.
  expect([countCalls('Leak'), told]).toEqual([1, ['notifications:workOrder.added']]);
});
