/*
 * Does the same jobs through the host, with the cloud replaced by a function in the same worker,
 * so that no network is measured. A request for changes gets the next prepared page, and any other
 * one a login with a new user. The job open therefore needs no deletion: it logs in as somebody
 * whose database is still empty.
 */
import { BOQueryBuilder, DataManager, IntegrationCallDataBuilder, SyncManager, SyncType } from '~/platform';
import { startDevice } from '..';
import { createBridge } from '../bridge';
import { openBrowserDisk } from '../browser/disk';
import { readOrders } from './readOrders';
import { edits, serve } from './work';

serve(async nextPage => {
  const device = await startDevice({
    disk: await openBrowserDisk(),
    launch: { platform: 'android', bundlename: null, device: { name: 'Benchmark', type: 'Handset' } },
    // The constant login is only set further down, so the cloud mustn't be asked for one before
    // that.
    cloud: async ({ path }) => ({ status: 200, body: path === 'changes' ? nextPage() : login() }),
    fetchFiles: async () => true,
    start: () => undefined,
    tell: () => undefined,
    log: console.error,
  });
  device.setConnected(true);
  globalThis.hostBridge = createBridge(device.launch, device.answer).bridge;
  // Each user has a database of their own.
  const login = () => ({
    results: [{ status: 200, session: { user: crypto.randomUUID(), token: 'token' } }],
  });

  return {
    async open() {
      await SyncManager.callIntegration(new IntegrationCallDataBuilder('login-user').build());
      // Once this is answered, the new database is open, and the next job doesn't pay for it.
      await DataManager.queryBusinessObject('Asset', null, '');
    },
    store: () => SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly),
    search: text =>
      DataManager.queryBusinessObjects(
        new BOQueryBuilder('Asset')
          .setSelection('Title LIKE ?')
          .setSelectionArgs([`%${text}%`])
          .setOrderBy('Title')
          .setLimit('100')
          .build(),
      ),
    async edit() {
      for (const order of edits)
        await DataManager.insertOrUpdateBusinessObject('WorkOrder', null, order.OrderId, order);
    },
    read: readOrders,
  };
});
