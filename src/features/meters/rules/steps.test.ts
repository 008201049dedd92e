/*
 * Runs the device check against the store of a started app. Each row sets the process type and the
 * order's device, then expects the steps that still lack one.
 */
import { afterEach, expect, test } from 'vitest';
import { startApp } from '~tests/app';
import { deviceCheck } from './steps';

let app: Awaited<ReturnType<typeof startApp>>;
// Every row starts an app of its own, so each has to be stopped before the next.
afterEach(() => app.stop());

test.each([
  ['INSTALLATION', 'boiler', ['INSTALLATION']],
  ['REMOVAL', 'meter', ['REMOVAL']],
  ['REPLACEMENT', 'meter', ['REMOVAL', 'INSTALLATION']],
  // Without a device in the order there is nothing to take out.
  ['REPLACEMENT', '', ['INSTALLATION']],
  ['REMOVAL', '', undefined],
])('the type %s at "%s" asks for %s', async (UtilitiesManagementProcessType, AssetId, missingFields) => {
  app = await startApp();
  const { dispatch, getState } = app.store;
  dispatch.workOrderSettings.setWorkOrderSettings({
    S: {
      RelevantOrderTypes: ['ME'],
      Organizations: ['north'],
      UtilitiesManagement: { IsVisible: true, UtilitiesManagementProcessType },
    },
  });
  dispatch.orders.addOrders({ O: { OrderId: 'O', OrderTypeId: 'ME', OrganizationId: 'north', AssetId } });
  dispatch.orders.setSelectedId('O');
  const found = deviceCheck.validation({ status: 'FINISHED', rootState: getState() } as never);
  // For the last row `undefined && …` stays undefined: with no steps the check gives no verdict.
  expect(found).toEqual(missingFields && { isValid: false, missingFields });
});
