/*
 * Measures how long it takes to fill the store from 2,000 assignments on the device, by a full
 * reload and by a warm start. Reading and parsing the rows of five pools without the app gives the
 * baseline.
 */
import { bench, describe } from 'vitest';
import { PASSWORD } from '~tests/device';
import { manyOrders } from '~tests/manyOrders';
import { startWithOrder } from '~tests/order';
import { logIn, resumeLogin } from '../login';
import { ESync } from '.';

const { device, store } = await startWithOrder(manyOrders());
await logIn({ email: 'ada@example.com', password: PASSWORD });
// Set after the login, which needs answers. Calls that a reload leaves running beside it stay
// pending, so they add no work to the measured time.
device.cloud.delay = () => new Promise(() => undefined);
const database = [...device.disk.databases.values()].at(-1);

describe('2,000 assignments, while the cloud answers nothing', () => {
  bench('the same pools, read and parsed without the app', () => {
    for (const pool of ['WorkOrderSchedulingAssignment', 'WorkOrder', 'Status', 'WorkOrderTask', 'Address']) {
      const rows = database?.all('SELECT content FROM record WHERE pool = ?', [pool]) ?? [];
      for (const [content] of rows) JSON.parse(content as string);
    }
  });
  bench('a full reload', () => store.dispatch.app.syncAppData(ESync.FULL));
  bench('a warm start, from the stored login to the filled store', async () => {
    store.dispatch.app.reset();
    await resumeLogin();
    await store.dispatch.app.syncAppData(ESync.FULL);
  });
});
