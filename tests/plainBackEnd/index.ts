import { store } from '~/core/store';
import { ESync } from '~/core/sync';
import { loadSynced } from '~/core/sync/synced';
import { SyncManager, SyncType, startSession } from '~/platform';
import type { PoolName } from '~/schema';
import { closeStore, startStore } from '../app';
import { createPlainCloud, type PlainCloud } from './cloud';
import { startPlainHost } from './host';

export type { PlainCloud } from './cloud';

export const ADA = 'ada@example.com';
export const BOB = 'bob@example.com';
const north = { OrganizationId: 'north' };

/** Starts a cloud in which Ada has an order, to mend the pump, with one task. Bob is her colleague. */
export function startPlainCloud(
  more: { [Pool in PoolName]?: object[] } = {},
  options?: Parameters<typeof createPlainCloud>[1],
): PlainCloud {
  const cloud = createPlainCloud(
    {
      User: [ADA, BOB].map(Email => ({
        Email,
        MainOrganizationId: 'north',
        Settings: { IsUserActive: true },
      })),
      MobileSettings: [
        {
          MobileSettingsId: 'all',
          Organizations: ['north'],
          AutoTimeConfirmationCreation: { IsVisible: true },
        },
      ],
      WorkOrderSettings: [
        { WorkOrderSettingsId: 'repairs', Organizations: ['north'], RelevantOrderTypes: ['REPAIR'] },
      ],
      WorkOrder: [{ OrderId: 'pump', OrderTypeId: 'REPAIR', Title: 'Mend the pump', ...north }],
      WorkOrderTask: [{ TaskId: 'pump-0010', OrderId: 'pump', TaskCounter: '0010' }],
      WorkOrderSchedulingAssignment: [
        {
          WorkOrderSchedulingAssignmentId: 'pump-ada',
          OrderId: 'pump',
          UserId: ADA,
          TaskIds: ['pump-0010'],
          ...north,
        },
      ],
    },
    options,
  );
  for (const [pool, records] of Object.entries(more))
    for (const record of records) cloud.write(pool as PoolName, record as Record<string, unknown>);
  return cloud;
}

const nothing = async () => {};

/** Closes the app that runs at the moment. */
let closeLast = nothing;

/**
 * A device of this user with a plain host, and the app on it. There is only one store, so one device runs at a time: each start
 * closes the app on the others.
 */
export async function startPlainDevice(cloud: PlainCloud, user = ADA) {
  const host = await startPlainHost(cloud, user);

  async function start() {
    await closeLast();
    closeLast = closeStore;
    startSession();
    host.layBridge();
    await startStore(user);
    await loadSynced(user);
    await store.dispatch.app.syncAppData(ESync.FULL);
  }
  /** Syncs and reloads like the sync button. A failed sync has told the user. */
  async function sync() {
    await store.dispatch.app.syncApp().catch(() => undefined);
    await store.dispatch.app.syncAppData(ESync.FULL);
  }
  await closeLast();
  closeLast = nothing;
  host.layBridge();
  // Without the record of the user nobody can open the app.
  await SyncManager.startSync(SyncType.FullSync);
  await start();
  await sync();
  return {
    host,
    /** Starts the app again, or goes on with this device after another one. */
    start,
    sync,
    openOrder() {
      store.dispatch.orders.setSelectedId('pump');
      store.dispatch.workOrderSchedulingAssignment.setSelectedId('pump-ada');
    },
    async stop() {
      await closeLast();
      closeLast = nothing;
      host.close();
      globalThis.hostBridge = undefined;
    },
  };
}
