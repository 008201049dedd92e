/*
 * Runs the model `orders` in an app on a simulated device with a cloud of its own, and checks
 * which orders the store shows and what becomes of edits. Each test starts its app, changes orders
 * through the store's dispatch, and changes `cloud.records` directly to play the office. A sync or
 * a background upload then brings the two sides together. The expectations look at the store for
 * what the user sees, and at the cloud's records for what was really sent.
 */
import { setTimeout } from 'node:timers/promises';
import { afterEach, expect, it } from 'vitest';
import { editRecord, uploadRecords } from '~/core/api';
import { startWithOrder } from '~tests/order';
import { selectOrder } from './orders';
import { setSelection } from './selection';

let app: Awaited<ReturnType<typeof startWithOrder>>;
// `app` is read only when the hook runs, so this stops the app that the test has just started.
afterEach(() => app.stop());

it('loads the orders of the types in the settings and the open one, with their addresses', async () => {
  app = await startWithOrder({
    WorkOrder: [
      { OrderId: 'lamp', OrderTypeId: 'REPAIR', AddressId: 'dock' },
      { OrderId: 'tour', OrderTypeId: 'INSPECTION' },
    ],
    WorkOrderSchedulingAssignment: ['lamp', 'tour'].map(OrderId => ({
      WorkOrderSchedulingAssignmentId: `${OrderId}-ada`,
      OrderId,
      UserId: 'ada@example.com',
    })),
    Address: [{ AddressId: 'dock' }, { AddressId: 'elsewhere' }],
  });
  const { dispatch, getState } = app.store;
  // "tour" is assigned to the user as well, but its type isn't among those in the settings.
  expect(Object.keys(getState().orders.byId)).toEqual(['pump', 'lamp']);
  expect(Object.keys(getState().address)).toEqual(['dock']);
  expect(selectOrder(getState()).OrderId).toBe('pump');
  // An order that isn't loaded gives an empty record rather than undefined.
  expect(selectOrder(getState(), 'tour')).toEqual({});

  // The open order stays until the user leaves it.
  dispatch.workOrderSettings.setWorkOrderSettings({});
  // Without settings no type matches any more. "lamp" drops out, while "pump" is still found as an
  // order in work.
  await dispatch.orders.getOrders();
  expect(Object.keys(getState().orders.byId)).toEqual(['pump']);
  setSelection();
  await dispatch.orders.getOrders();
  expect(getState().orders.byId).toEqual({});
});

it('sends two offline edits as one order, and then shows the cloud’s version', async () => {
  app = await startWithOrder();
  const { dispatch, getState } = app.store;
  app.device.goOffline();
  // Both edits start at once and write the same copy, `_pump`. They keep each other's fields only
  // because `editOrder` takes them in turn, the second starting from the result of the first.
  await Promise.all([
    dispatch.orders.editOrder({
      Asset: { assetId: 'P7', locationId: undefined },
      Description: 'Leaks',
      Priority: 'high',
    }),
    dispatch.orders.editOrderExtensionFields({
      ExtensionFieldOne: 'red',
      ExtensionFieldTwo: ['a', ''],
      ExtensionFieldThree: ['', ''],
    }),
  ]);
  // A field given as undefined is emptied with "". A single text becomes a list, so "red" is
  // stored as ["red"]. A list keeps its empty entries as long as one entry has text, as in ["a",
  // ""]; with none, as in ["", ""], the field becomes null.
  const order = {
    OrderId: 'pump',
    Title: 'Mend the pump',
    Plant: '1000',
    AssetId: 'P7',
    AssetLocationId: '',
    Description: 'Leaks',
    PriorityId: 'high',
    ExtensionFieldOne: ['red'],
    ExtensionFieldTwo: ['a', ''],
    ExtensionFieldThree: null,
  };
  expect(selectOrder(getState(), 'pump')).toMatchObject(order);

  app.device.goOnline();
  await app.sync();
  expect(app.device.cloud.records.list('WorkOrder')).toEqual([expect.objectContaining(order)]);
  // The copy `_pump` must be gone from the store by now, or `selectOrder` would go on preferring
  // it to the office's later versions.
  expect(getState().orders.byId).toEqual({ pump: expect.objectContaining(order) });

  // Later changes by the office are shown again.
  const { records } = app.device.cloud;
  records.put('WorkOrder', { ...records.get('WorkOrder', 'pump'), Title: 'Replace the pump' });
  await app.sync();
  expect(selectOrder(getState(), 'pump')).toMatchObject({ ...order, Title: 'Replace the pump' });
});

it('shows a record in the form of its kind, and gives the office back exactly what it has sent', async () => {
  const sent = { ExternalId: 4711, Tags: null, PlannedProducts: {}, AssetList: [null] };
  const task = { TaskId: 'odd', OrderId: 'odd', Title: 7, CheckListIds: null };
  app = await startWithOrder({
    WorkOrder: [{ OrderId: 'odd', OrderTypeId: 'REPAIR', ...sent }],
    WorkOrderTask: [task],
    WorkOrderSchedulingAssignment: [
      {
        WorkOrderSchedulingAssignmentId: 'odd-ada',
        OrderId: 'odd',
        UserId: 'ada@example.com',
        TaskIds: null,
      },
    ],
  } as never);
  const { dispatch, getState } = app.store;
  const order = { ExternalId: '4711', AssetList: [] };
  expect(selectOrder(getState(), 'odd')).toEqual(expect.objectContaining(order));
  expect(getState().workOrderSchedulingAssignment.byId['odd-ada']).not.toHaveProperty('TaskIds');

  // `editOrder` takes no id; it changes the selected order.
  dispatch.orders.setSelectedId('odd');
  await dispatch.orders.editOrder({ Description: 'Leaks' });
  expect(selectOrder(getState())).toEqual(expect.objectContaining({ ...order, Description: 'Leaks' }));
  // The callback gets the described form, in which the title 7 is "7".
  const edited = await editRecord('WorkOrderTask', 'odd', ({ Title }) => ({ Department: `${Title}7` }));
  expect(edited).toMatchObject({ Title: '7', Department: '77' });
  await uploadRecords();
  const { records } = app.device.cloud;
  // The number 4711 and the nulls come back unchanged, although the store shows "4711" and an
  // empty list: an edit is saved on top of the stored record, not of the shown one.
  expect(records.byKey('WorkOrder').get('odd')).toMatchObject({ ...sent, Description: 'Leaks' });
  expect(records.byKey('WorkOrderTask').get('odd')).toMatchObject({ ...task, Department: '77' });
});

it('shows the office’s version after the cloud has refused an edit, and bases the next edit on it', async () => {
  app = await startWithOrder();
  const { dispatch, getState } = app.store;
  const { refuse, records } = app.device.cloud;
  // The refusal is set for the key of the copy, since the edits are sent under that key.
  refuse._pump = 422;
  await dispatch.orders.editOrder({ Description: 'Refused' });
  // `editOrder` resolves once the edit is saved. The upload, the refusal and the reload of the
  // orders follow in the background, hence the polling.
  await expect.poll(() => selectOrder(getState()).Description).toBeUndefined();

  records.put('WorkOrder', { ...records.get('WorkOrder', 'pump'), Title: 'Replace the pump' });
  await app.sync();
  await app.restart();
  await app.sync();
  // The refused copy would still have the old title, so this also shows that the refusal is
  // remembered after a restart.
  expect(selectOrder(app.store.getState(), 'pump').Title).toBe('Replace the pump');

  // The device doesn't know the office's last change yet.
  records.put('WorkOrder', { ...records.get('WorkOrder', 'pump'), Title: 'Replace both pumps' });
  delete refuse._pump;
  app.store.dispatch.orders.setSelectedId('pump');
  await app.store.dispatch.orders.editOrder({ Priority: 'high' });
  await expect.poll(() => records.get('WorkOrder', 'pump')?.PriorityId).toBe('high');
  const { Description, Title } = records.get('WorkOrder', 'pump') ?? {};
  // The refused description must not return with the next edit. The device still has "Replace the
  // pump" as title, but hasn't changed it itself, so the office's newer one stays.
  expect([Description, Title]).toEqual([undefined, 'Replace both pumps']);
});

it('leaves the office’s changes alone when an edited order is edited again after a failed upload', async () => {
  app = await startWithOrder();
  const { device, store } = app;
  const { records, refuse } = device.cloud;
  const { orders, tasks } = store.dispatch;
  const addTask = (Title: string) => tasks.createTaskForOrder({ Duration: 0, Title });
  await orders.editOrder({ Description: 'Leaks' });
  const first = await addTask('First');

  // The office goes on before the cloud has got this. The next sync only downloads.
  refuse['create-update-bo'] = 500;
  await orders.editOrder({ Description: 'Leaks badly' });
  const second = await addTask('Second');
  records.put('WorkOrder', { ...records.get('WorkOrder', 'pump'), Title: 'Replace the pump' });
  const assignment = records.get('WorkOrderSchedulingAssignment', 'pump-ada');
  // The office's assignment names only the first task, so the added ones can't come from this
  // version.
  records.put('WorkOrderSchedulingAssignment', { ...assignment, TaskIds: ['pump-0010'] });
  await app.sync();

  delete refuse['create-update-bo'];
  await orders.editOrder({ Priority: 'high' });
  const third = await addTask('Third');
  await app.sync();
  expect(records.get('WorkOrder', 'pump')).toMatchObject({
    Title: 'Replace the pump',
    Description: 'Leaks badly',
    PriorityId: 'high',
  });
  const { TaskIds } = records.get('WorkOrderSchedulingAssignment', 'pump-ada') ?? {};
  // No added task is lost or listed twice, and they follow the office's task in the order in which
  // they were added.
  expect(TaskIds).toEqual(['pump-0010', first, second, third]);
});

it('leaves the office’s changes alone when an order is edited while they are on their way to the device', async () => {
  app = await startWithOrder();
  const { cloud } = app.device;
  cloud.records.put('WorkOrder', { ...cloud.records.get('WorkOrder', 'pump'), Title: 'Replace the pump' });
  let edit: Promise<void> | undefined;
  // The first request for changes starts the edit and is then held for 50 ms, so that the edit
  // begins before the office's title arrives. Once `edit` is set, later requests pass without
  // delay.
  cloud.delay = ({ path }) => {
    if (path !== 'changes' || edit) return;
    edit = app.store.dispatch.orders.editOrder({ Description: 'Leaks' });
    return setTimeout(50);
  };
  await app.sync();
  // This waits only until the edit is saved on the device; its upload may still be running, so the
  // cloud is polled.
  await edit;
  await expect
    .poll(() => cloud.records.get('WorkOrder', 'pump'))
    .toMatchObject({
      Title: 'Replace the pump',
      Description: 'Leaks',
    });
});
