import { ESync } from '~/core/sync';
import type { CloudOptions, Records } from '~host/cloud';
import { openOrder, startWithOrder } from './order';

/** Starts two devices with the same order. The first is Ada's, and the second belongs to this user. */
export async function startTwoDevices(user: string, more: Records, blobs: CloudOptions['blobs']) {
  const first = await startWithOrder(more, blobs);
  await first.close();
  const devices = [first, await openOrder(user, first.device.cloud)] as const;
  let running: 0 | 1 = 1;

  /** Goes on with this device. Only one runs at a time, since there is only one store. */
  async function on(device: 0 | 1) {
    const app = devices[device];
    if (running === device) return app;
    running = device;
    await app.restart();
    await app.store.dispatch.app.syncAppData(ESync.FULL);
    app.select();
    await app.store.dispatch.checklist.getChecklistBlobs();
    await app.store.dispatch.orders.loadOpen();
    return app;
  }
  return {
    cloud: first.device.cloud,
    on,
    async stop() {
      await devices[running].stop();
      for (const { device } of devices) device.disk.close();
    },
  };
}
