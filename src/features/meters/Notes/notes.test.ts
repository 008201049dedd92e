/*
 * Covers changing notes in the store and bringing them to the cloud. Each test fills an app with
 * records, picks an order, calls the note functions and compares what selectDeviceNotes gives. The
 * first looks at which device a note goes to and at edits that run together; the second at notes
 * made offline under two orders and then synced.
 */
import { expect, test } from 'vitest';
import { setSelection } from '~/models/orders/selection';
import { startApp } from '~tests/app';
import { startWithOrder } from '~tests/order';
import { addNote, editNote, selectDeviceNotes } from './notes';

test('a changed note keeps all others, and a new one belongs to the first device that is known', async () => {
  // The id doubles as the text, so the expected list shows at once which notes were left alone.
  const hint = (HintId: string) => ({ HintId, Type: 'ACCESS', Text: HintId });
  const meter = (AssetId: string, ...ids: string[]) => ({ AssetId, Metering: { Hints: ids.map(hint) } });
  const app = await startApp({ records: { Asset: [meter('old', 'panel', 'key'), meter('garden', 'lid')] } });
  const { dispatch, getState } = app.store;
  // "unknown" comes first but has no Asset record, so addNote has to pass over it and choose
  // "old".
  const AssetList = ['unknown', 'old', 'garden'].map(AssetId => ({ AssetId }));
  dispatch.orders.addOrders({ O: { OrderId: 'O', AssetList } });
  dispatch.orders.setSelectedId('O');

  await addNote({ Text: 'Beware' });
  // Both edits start before either has finished. As all hints of a device are stored as one value,
  // an edit that started from outdated hints would undo another change.
  await Promise.all([
    editNote({ ...hint('key'), Text: 'At the porter', assetId: 'old' }),
    editNote({ ...hint('lid'), Text: 'Under a stone', assetId: 'garden' }),
  ]);
  // The order counts too: a new note goes in front of those held, and an edited one keeps its
  // place.
  expect(selectDeviceNotes(getState()).map(({ assetId, Text }) => `${assetId}: ${Text}`)).toEqual([
    'old: Beware',
    'old: panel',
    'old: At the porter',
    'garden: Under a stone',
  ]);
  await app.stop();
});

test('notes that were made about the same meter on two orders, offline, are joined', async () => {
  const AssetList = [{ AssetId: 'meter' }];
  const lamp = { OrderId: 'lamp', OrganizationId: 'north' };
  const app = await startWithOrder({
    Asset: [{ AssetId: 'meter' }],
    WorkOrder: [{ ...lamp, OrderTypeId: 'REPAIR', AssetList }],
    WorkOrderSchedulingAssignment: [
      { ...lamp, WorkOrderSchedulingAssignmentId: 'lamp-ada', UserId: 'ada@example.com' },
    ],
  });
  const { dispatch, getState } = app.store;
  // Notes are found through the AssetList of the selected order, so this order must list the meter
  // as well; the spread keeps its other fields.
  dispatch.orders.addOrders({ pump: { ...getState().orders.byId.pump, AssetList } });
  app.device.goOffline();
  await addNote({ Text: 'Dog in the yard' });
  setSelection('lamp-ada');
  await addNote({ Text: 'Key at the porter' });
  const texts = ['Key at the porter', 'Dog in the yard'];
  expect(selectDeviceNotes(getState()).map(({ Text }) => Text)).toEqual(texts);
  app.device.goOnline();
  await app.sync();
  // Reads the cloud's own record, because the check before the sync only proves what the store
  // holds.
  const { Metering } = app.device.cloud.records.get('Asset', 'meter') ?? {};
  expect(Metering?.Hints?.map(({ Text }) => Text)).toEqual(texts);
  await app.stop();
});
