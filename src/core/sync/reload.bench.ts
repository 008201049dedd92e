import { bench, describe } from 'vitest';
import { manyOrders } from '~tests/manyOrders';
import { startWithOrder } from '~tests/order';
import { ESync } from '.';

const { device, store } = await startWithOrder(manyOrders());
device.goOffline();
const database = [...device.disk.databases.values()].at(-1);

describe('a full reload with 2,000 assignments', () => {
  bench('the same pools, read and parsed bare', () => {
    for (const pool of ['WorkOrderSchedulingAssignment', 'WorkOrder', 'Status', 'WorkOrderTask', 'Address']) {
      const rows = database?.all('SELECT content FROM record WHERE pool = ?', [pool]) ?? [];
      for (const [content] of rows) JSON.parse(content as string);
    }
  });
  bench('reload', () => store.dispatch.app.syncAppData(ESync.FULL));
});
