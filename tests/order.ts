import { ESync } from '~/core/sync';
import type { CloudOptions, Records } from '~host/cloud';
import { startApp } from './app';
import type { DeviceOptions } from './device';

/**
 * Starts the app with an open order, to mend the pump. It was downloaded from the cloud. Ada is assigned to two of its
 * three tasks. `more` adds records to the cloud, and `blobs` files.
 */
export async function startWithOrder(more: Records = {}, blobs: CloudOptions['blobs'] = []) {
  const north = { OrganizationId: 'north' };
  const records: Records = {
    MobileSettings: [{ MobileSettingsId: 'all', Organizations: ['north'] }],
    WorkOrderSettings: [
      { WorkOrderSettingsId: 'repairs', Organizations: ['north'], RelevantOrderTypes: ['REPAIR'] },
    ],
    WorkOrder: [{ OrderId: 'pump', OrderTypeId: 'REPAIR', Title: 'Mend the pump', Plant: '1000', ...north }],
    WorkOrderTask: ['0010', '0020', '0070'].map(TaskCounter => ({
      TaskId: `pump-${TaskCounter}`,
      OrderId: 'pump',
      TaskCounter,
      Title: `Task ${TaskCounter}`,
    })),
    WorkOrderSchedulingAssignment: [
      {
        WorkOrderSchedulingAssignmentId: 'pump-ada',
        OrderId: 'pump',
        UserId: 'ada@example.com',
        TaskIds: ['pump-0020', 'pump-0010'],
        ...north,
      },
    ],
  };
  for (const [pool, added] of Object.entries(more)) {
    records[pool as keyof Records] = [...(records[pool as keyof Records] ?? []), ...added] as never;
  }

  return openOrder('ada@example.com', { records, blobs });
}

/** Opens the order on a device of this user. */
export async function openOrder(Email: string, cloud: DeviceOptions['cloud']) {
  const app = await startApp({ user: { Email, MainOrganizationId: 'north', Language: 'EN' }, cloud });
  await sync();
  select();

  function select() {
    app.store.dispatch.orders.setSelectedId('pump');
    app.store.dispatch.workOrderSchedulingAssignment.setSelectedId('pump-ada');
  }

  /** Syncs and reloads like the sync button. With another scope it reloads like the end of an order. */
  async function sync(scope: ESync = ESync.FULL) {
    await app.store.dispatch.app.syncApp();
    await app.store.dispatch.app.syncAppData(scope);
  }
  return Object.assign(app, { sync, select });
}
