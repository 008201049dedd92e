import { afterEach, expect, it } from 'vitest';
import { type OrderInput, selectOrder } from '~/models/orders/orders';
import { setSelection } from '~/models/orders/selection';
import { startWithOrder } from '~tests/order';
import { ADA, BOB, startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';
import { registerDialogs } from '../../dialogs';
import { store } from '../../store';
import { downloadRecords } from '../../sync/download';
import { Api, changeOf, editRecord, save, uploadRecords } from '..';

let stop: () => Promise<void>;
afterEach(() => stop());

async function startPlain(...given: Parameters<typeof startPlainCloud>) {
  const cloud = startPlainCloud(...given);
  const device = await startPlainDevice(cloud);
  stop = device.stop;
  registerDialogs({ showModal: () => undefined });
  const giveToBob = () =>
    cloud.write('WorkOrderSchedulingAssignment', {
      WorkOrderSchedulingAssignmentId: 'pump-ada',
      UserId: BOB,
    });
  return { cloud, device, giveToBob };
}
const ofPump = { WorkOrderSchedulingAssignmentId: 'pump-ada', ObjectId: 'pump' };

it('sends nothing again that no download brings back, so corrections by the office stay', async () => {
  const { cloud, device, giveToBob } = await startPlain();
  for (const id of ['changed', 'deleted'])
    await editRecord('TimeConfirmation', id, { TimeConfirmationId: id, ...ofPump, Text: '30' });
  await device.sync();
  await editRecord('TimeConfirmation', 'changed', { Text: '60' });
  await Api.delete('TimeConfirmation', 'deleted');
  giveToBob();
  await device.sync();
  expect(cloud.get('TimeConfirmation', 'changed')?.Text).toBe('60');
  cloud.takeSent();
  for (const id of ['changed', 'deleted'])
    cloud.write('TimeConfirmation', { TimeConfirmationId: id, ...ofPump, Text: '45' });
  for (let i = 0; i < 3; i++) await device.sync();
  const inCloud = ['changed', 'deleted'].map(id => cloud.get('TimeConfirmation', id)?.Text);
  expect([cloud.takeSent(), inCloud]).toEqual([[], ['45', '45']]);
  expect(await Api.count('TimeConfirmation')).toBe(0);
});

it.each([false, { error: 'Locked' }, { refused: [{ poolname: 'Comment', key: 'note' }] }])(
  'keeps a record for which the cloud reports success and answers %j, and sends it again',
  async data => {
    const { cloud, device } = await startPlain();
    await editRecord('Comment', 'note', { CommentId: 'note', ...ofPump, Text: 'Old seal' });
    const { answer } = cloud;
    cloud.answer = (user, name, payload) =>
      name === 'create-update-bo' ? { status: 200, data } : answer(user, name, payload);
    for (let i = 0; i < 2; i++) await device.sync();
    cloud.answer = answer;
    await device.sync();
    expect(cloud.get('Comment', 'note')?.Text).toBe('Old seal');
  },
);

const createOrder = () =>
  store.dispatch.orders.createWorkOrder({
    Title: 'Paint the hall',
    OrderTypeId: 'REPAIR',
    StartDate: 1,
    images: [],
    hasDirectProcessing: true,
  });

it.each<[string, () => Promise<unknown>]>([
  ['while pictures are on their way', downloadRecords],
  ['just before the user creates an order', createOrder],
])('lays the next edit of an order over what colleagues have changed %s', async (_, bring) => {
  const { cloud, device } = await startPlain();
  device.openOrder();
  const { editOrder, getOrders } = store.dispatch.orders;
  await editOrder({ Description: 'Leaks' });
  await expect.poll(() => cloud.get('WorkOrder', 'pump')?.Description).toBe('Leaks');
  cloud.write('WorkOrder', { OrderId: 'pump', Title: 'Replace the pump' });
  await bring();
  const order = { Title: 'Replace the pump', Description: 'Leaks' };
  await expect.poll(() => getOrders().then(() => selectOrder(store.getState()))).toMatchObject(order);
  await editOrder({ Priority: 'high' });
  await device.sync();
  expect(cloud.get('WorkOrder', 'pump')).toMatchObject({ ...order, PriorityId: 'high' });
  expect([...(await Api.getOrThrow('WorkOrder')).keys()].filter(key => key.startsWith('_'))).toEqual([]);
  cloud.takeSent();
  await device.sync();
  expect(cloud.takeSent()).toEqual([]);
});

it('keeps what the cloud has accepted on the device, also if the cloud only shows it with the next sync', async () => {
  const { cloud, device } = await startPlain();
  const { recordsOf } = cloud;
  const shown = recordsOf(ADA);
  cloud.recordsOf = () => shown;
  device.openOrder();
  await store.dispatch.status.storeStatus({ id: 'pump-ada', status: 'IN_PROGRESS' });
  await editRecord('Comment', 'note', { CommentId: 'note', ...ofPump, Text: 'Old seal' });
  await createOrder();
  const check = async () => {
    await device.sync();
    const { orders, status, workOrderSchedulingAssignment } = store.getState();
    const listed = Object.values(workOrderSchedulingAssignment.byId).map(
      ({ OrderId = '' }) => orders.byId[OrderId]?.Title,
    );
    expect(listed.sort()).toEqual(['Mend the pump', 'Paint the hall']);
    expect(status['pump-ada']?.MobileStatus).toBe('IN_PROGRESS');
    expect((await Api.getOrThrow('Comment', 'note'))?.Text).toBe('Old seal');
  };
  await check();
  cloud.recordsOf = recordsOf;
  await check();
});

it('shows the edits of an order until a download brings them, also if the one that comes with an upload fails', async () => {
  const { device, store, stop: stopApp } = await startWithOrder();
  stop = stopApp;
  const { editOrder, getOrders } = store.dispatch.orders;
  await editOrder({ Description: 'Leaks' });
  const { cloud } = device;
  await expect.poll(() => cloud.records.get('WorkOrder', 'pump')?.Description).toBe('Leaks');
  cloud.delayRequest = ({ path }) => {
    if (path === 'changes') throw new Error('The connection broke.');
  };
  await editRecord('Comment', 'note', { CommentId: 'note', ...ofPump });
  await uploadRecords(['Comment'], true);
  await getOrders();
  expect(selectOrder(store.getState()).Description).toBe('Leaks');
});

const later = { WorkOrderSchedulingAssignmentId: 'pump-later', OrderId: 'pump', UserId: ADA };

it.each(['before', 'after'])(
  "doesn't finish an order for its new owner if the user adds a task %s the office takes it away",
  async moment => {
    const { cloud, device, giveToBob } = await startPlain({ WorkOrderSchedulingAssignment: [later] });
    device.openOrder();
    const { status, tasks } = store.dispatch;
    await status.storeStatus({ id: 'pump-ada', status: 'IN_PROGRESS' });
    await device.sync();
    const addTask = () => tasks.createTaskForOrder({ Duration: 0, Title: 'Paint' });
    if (moment === 'before') await addTask();
    giveToBob();
    await device.sync();
    if (moment === 'after') await addTask().then(device.sync);
    await status.storeStatus({ id: 'pump-ada', status: 'FINISHED' });
    setSelection();
    for (let i = 0; i < 2; i++) await device.sync();
    expect(cloud.get('WorkOrderSchedulingAssignment', 'pump-ada')?.TaskIds).toHaveLength(2);
    expect(cloud.get('Status', 'pump-ada')?.MobileStatus).toBe('IN_PROGRESS');
    expect(Object.keys(store.getState().workOrderSchedulingAssignment.byId)).toEqual(['pump-later']);
  },
);

it('keeps the status of an order that was taken away, also if the answer to an added task got lost', async () => {
  const { cloud, device, giveToBob } = await startPlain({ WorkOrderSchedulingAssignment: [later] });
  const told: string[] = [];
  registerDialogs({ showModal: ({ title }) => void told.push(title) });
  device.openOrder();
  await store.dispatch.status.storeStatus({ id: 'pump-ada', status: 'IN_PROGRESS' });
  await device.sync();
  device.host.setOnline(false);
  await store.dispatch.tasks.createTaskForOrder({ Duration: 0, Title: 'Paint' });
  giveToBob();
  device.host.setOnline(true);
  device.host.losesAnswers = true;
  for (let i = 0; i < 2; i++) await device.sync();
  expect([store.getState().status['pump-ada']?.MobileStatus, told]).toEqual([
    'IN_PROGRESS',
    ['Mend the pump'],
  ]);
  expect(cloud.get('Status', 'pump-ada')?.MobileStatus).toBe('IN_PROGRESS');
});

it.each([
  ['goes to a colleague', [], 'Mend the pump'],
  ['goes to a colleague, but for another part', [later], 'Replace the pump'],
])('lays the next edit over the last ones if an order in work %s', async (_, parts, Title) => {
  const { cloud, device, giveToBob } = await startPlain({ WorkOrderSchedulingAssignment: parts });
  device.openOrder();
  await store.dispatch.status.storeStatus({ id: 'pump-ada', status: 'IN_PROGRESS' });
  const edit = async (input: OrderInput, expected: object) => {
    await store.dispatch.orders.editOrder(input);
    await expect.poll(() => cloud.get('WorkOrder', 'pump')).toMatchObject(expected);
  };
  await edit({ Description: 'Leaks' }, { Description: 'Leaks' });
  giveToBob();
  await downloadRecords();
  await edit({ Priority: 'high' }, { Description: 'Leaks', PriorityId: 'high' });
  await downloadRecords();
  cloud.write('WorkOrder', { OrderId: 'pump', Title });
  await downloadRecords();
  await edit({ Description: 'Dry' }, { Title, Description: 'Dry', PriorityId: 'high' });
});

it("brings the office's correction also if a failed save of an accepted record was undone before", async () => {
  const { device, sync, stop: stopApp } = await startWithOrder();
  stop = stopApp;
  const write = (Text: string) =>
    save(['one', 'two'].map(id => changeOf('Comment', id, { CommentId: id, ...ofPump, Text })));
  await write('Old seal');
  await uploadRecords();
  device.failAt(3);
  await expect(write('Older seal')).rejects.toThrow('Not stored.');
  const { records } = device.cloud;
  records.put('Comment', { ...records.get('Comment', 'one'), Text: 'New seal' });
  await sync();
  await sync();
  expect((await Api.getOrThrow('Comment', 'one'))?.Text).toBe('New seal');
});
