import { ESync } from '~/core/sync';
import type { Records } from '~host/cloud';
import { startApp } from './app';

/**
 * Starts the app with an order open that has come from the cloud: to mend the pump, given to Ada with two of its three
 * tasks. The back end holds the records given besides.
 */
export async function startWithOrder(more: Records = {}) {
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

  const user = { Email: 'ada@example.com', MainOrganizationId: 'north', Language: 'EN' };
  const app = await startApp({ user, cloud: { records } });
  await sync();
  app.store.dispatch.orders.setSelectedId('pump');
  app.store.dispatch.workOrderSchedulingAssignment.setSelectedId('pump-ada');

  /** What the sync button does; the reload that follows a finished order leaves the selection alone. */
  async function sync(scope: ESync = ESync.FULL) {
    await app.store.dispatch.app.syncApp();
    await app.store.dispatch.app.syncAppData(scope);
  }
  return Object.assign(app, { sync });
}
