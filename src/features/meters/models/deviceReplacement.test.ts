/*
 * Tests storing a replacement, showing additional devices and querying for devices that can be
 * installed, against an app with its own records. Each test calls open first, which loads the
 * replacement of another assignment and selects order O with assignment A. The tests then go
 * through the model's effects and read the result from the store or from the Api.
 */
import { afterEach, expect, test } from 'vitest';
import { Api } from '~/core/api';
import { startApp } from '~tests/app';
import { toDeviceQuery } from '../List/useDevices';
import { selectAdditionalDevices, selectReplacedDevice, selectTakenDevices } from './deviceReplacement';

/**
 * Shared with the helpers below. A test that doesn't call open would leave afterEach with no app
 * of its own to stop.
 */
let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

/**
 * With these defaults a device can be installed for division G. The devices in open that differ
 * each do so in one field.
 */
const device = (AssetId: string, more: object = {}) => ({
  AssetId,
  SerialNumber: AssetId,
  Type: 'ASSET',
  AssetStatusId: 'I0184',
  Metering: { Division: { DivisionId: 'G' } },
  ...more,
});

async function open() {
  app = await startApp({
    records: {
      Asset: [
        device('old', { AssetStatusId: 'USED' }),
        device('new'),
        device('spare'),
        device('100%'),
        device('scrapped', { ChangeControl: { Deleted: 'X' } }),
        device('power', { Metering: { Division: { DivisionId: 'E' } } }),
      ],
      DeviceReplacement: [
        {
          DeviceReplacementId: 'other',
          WorkOrderSchedulingAssignmentId: 'B',
          Installation: { AssetId: 'taken', AdditionalDevices: [{ AssetId: 'spare' }] },
        },
      ],
    },
  });
  const { dispatch } = app.store;
  // Loads the record of assignment B, which makes "spare" a taken device although it is only an
  // additional one there.
  await dispatch.deviceReplacement.getDeviceReplacement();
  dispatch.orders.addOrders({ O: { OrderId: 'O', AssetId: 'old' } });
  dispatch.orders.setSelectedId('O');
  dispatch.workOrderSchedulingAssignment.addAssignments({ A: { OrderId: 'O' } });
  dispatch.workOrderSchedulingAssignment.setSelectedId('A');
}

const store = (type: 'Removal' | 'Installation', data: object) =>
  app.store.dispatch.deviceReplacement.createUpdateDeviceReplacement({ type, data });

test('both halves of a replacement share one record, also if the first try fails', async () => {
  await open();
  // Lets the first save fail, so the retry has to end in one record and not leave a second one
  // behind.
  app.device.broken.add('insertOrUpdateBusinessObject');
  await expect(store('Removal', { AssetId: 'old' })).rejects.toThrow();
  app.device.broken.clear();
  await store('Removal', { AssetId: 'old', Remark: 'rusty' });
  await store('Installation', { AssetId: 'new' });
  // The empty remark must replace "rusty": the new data is spread over the stored half, so an
  // empty string counts as a value. The installation stored in between must survive.
  await store('Removal', { AssetId: 'old', Remark: '' });
  // Leaves out the record of assignment B. As toMatchObject also compares the length of arrays,
  // exactly one record may be found.
  const own = { selection: 'WorkOrderSchedulingAssignmentId = ?', selectionArgs: ['A'] };
  expect([...(await Api.getOrThrow('DeviceReplacement', own)).values()]).toMatchObject([
    { WorkOrderId: 'O', Removal: { AssetId: 'old', Remark: '' }, Installation: { AssetId: 'new' } },
  ]);
  expect(selectReplacedDevice(app.store.getState(), 'Installation')?.AssetId).toBe('new');
});

test('an additional device stays in the form, even if its own record is missing', async () => {
  await open();
  // "gone" has no Asset record, so its stored fields are shown as they are; "spare" gets its
  // serial number from its own record.
  const stored = [{ AssetId: 'gone', SerialNumber: '7' }, { AssetId: 'spare' }];
  await app.store.dispatch.deviceReplacement.addAdditionalDevicesFromState(stored);
  const shown = selectAdditionalDevices(app.store.getState()).map(({ Asset }) => Asset);
  expect(shown).toMatchObject([stored[0], { AssetId: 'spare', SerialNumber: 'spare' }]);
});

// "old", "spare" and "scrapped" are missing from each result. The search for "%" must find the
// character itself and not act as a wildcard, which would also bring "new". An empty division
// lifts that filter, so "power" appears, first in descending order.
test.each([
  [{}, ['100%', 'new']],
  [{ search: '%' }, ['100%']],
  [{ divisionId: '', orderBy: 'desc' as const }, ['power', 'new', '100%']],
])('the devices that can be installed, with %o', async (query, found) => {
  await open();
  const taken = selectTakenDevices(app.store.getState());
  const all = { search: '', sort: '', orderBy: 'asc' as const, divisionId: 'G', taken };
  const rows = await Api.getOrThrow('Asset', toDeviceQuery({ ...all, ...query }));
  expect([...rows.keys()].map(String)).toEqual(found);
});
