/*
 * Compares the app's start from stored data with the bare work of reading and parsing the same
 * pools from the database. After a normal login the cloud stops answering, so the orders must come
 * from the device. Each round restarts the device, creates the store anew and then times how long
 * the state takes to satisfy `isFilled` or `isComplete`.
 */
import { test } from 'vitest';
import * as models from '~/app/models';
import { until } from '~/core/async';
import { logIn, resumeLogin } from '~/core/login';
import { createStore, persistor, type RootState, store, waitForPersistor } from '~/core/store';
import { ESync } from '~/core/sync';
import { selectWosaOrders } from '~/models/orders/list/orderList';
import { compare } from './compare';
import { PASSWORD } from './device';
import { manyOrders } from './manyOrders';
import { startWithOrder } from './order';

/** The order list has all its orders. */
const isFilled = (state: RootState) => selectWosaOrders(state).length > 2000;
/** Its cards can show everything, too. */
const isComplete = (state: RootState) =>
  isFilled(state) && Object.keys(state.status).length >= 2000 && Object.keys(state.address).length >= 500;

test('a start with a stored login and 2,000 assignments, while the cloud answers nothing', async () => {
  const { device } = await startWithOrder(manyOrders());
  await logIn({ email: 'ada@example.com', password: PASSWORD });
  // This promise never settles. It is set only after the login, which still needs the cloud's
  // answers.
  device.cloud.delay = () => new Promise(() => undefined);
  const database = [...device.disk.databases.values()].at(-1);

  /** Reads and parses the pools of which the cards consist. */
  async function readBare() {
    const begin = performance.now();
    for (const pool of ['WorkOrderSchedulingAssignment', 'WorkOrder', 'Status', 'Address']) {
      const rows = database?.all('SELECT content FROM record WHERE pool = ?', [pool]);
      rows?.map(([content]) => JSON.parse(content as string));
    }
    return performance.now() - begin;
  }

  /** Starts the app anew. Measures from the stored login until the store has got that far. */
  async function start(isReached: (state: RootState) => boolean) {
    persistor.pause();
    await device.restart();
    createStore(models);
    await waitForPersistor();

    // The restart and the wait for the persistor are over by now, so they don't count.
    const begin = performance.now();
    await resumeLogin();
    const reload = store.dispatch.app.syncAppData(ESync.FULL);
    // Watches the store while the sync is still running, since the cards can be there before it
    // ends.
    const time = await until(store.subscribe, () =>
      isReached(store.getState()) ? performance.now() - begin : undefined,
    );
    // Keeps this round's sync from running on into the next.
    await reload;
    return time;
  }

  // biome-ignore lint/suspicious/noConsole: the result
  console.table({
    'order list filled': await compare(50, readBare, () => start(isFilled)),
    'its cards complete': await compare(50, readBare, () => start(isComplete)),
  });
});
