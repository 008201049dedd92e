/*
 * Compares a full reload of the store with plainly reading and parsing the records of the same
 * pools. A wrapper around the host bridge notes each call, which tells the second measurement what
 * pools the reload has queried.
 */
import { performance } from 'node:perf_hooks';
import { bench } from 'vitest';
import { manyOrders } from '~tests/manyOrders';
import { startWithOrder } from '~tests/order';

const app = await startWithOrder(manyOrders());
app.device.goOffline();
const { store } = app;
const database = [...app.device.disk.databases.values()].at(-1)!;
const asked: any[] = [];
const real = globalThis.hostBridge!.call;
let actions = 0;
store.subscribe(() => actions++);
// The original is called without its object, so it must not rely on `this`.
globalThis.hostBridge!.call = (call, ok, no) => {
  const t = performance.now();
  // Method, pool, length of the selection and duration. The duration stays 0 unless the call
  // succeeds.
  const entry: any = [call.method, call.parameters?.poolname, (call.parameters as any)?.selection?.length, 0];
  asked.push(entry);
  real(
    call,
    a => {
      entry[3] = performance.now() - t;
      entry[4] = (a as any)?.size;
      ok(a);
    },
    no,
  );
};
const res: number[][] = [[], [], []];
for (let i = 0; i < 40; i++) {
  // Emptied in place, since the wrapper pushes into this same array. The counts printed at the end
  // are those of the last round.
  asked.length = 0;
  actions = 0;
  const t = performance.now();
  await store.dispatch.app.syncAppData('FULL');
  const reload = performance.now() - t;
  const pools = [...new Set(asked.filter(a => a[0].startsWith('query')).map(a => a[1]))];
  const t2 = performance.now();
  let n = 0;
  for (const pool of pools)
    for (const [content] of database.all('SELECT content FROM record WHERE pool = ?', [pool])) {
      JSON.parse(content as string);
      n++;
    }
  const bare = performance.now() - t2;
  res[0]!.push(reload);
  res[1]!.push(bare);
  res[2]!.push(reload / bare);
}
// Each list is sorted by itself, so a printed ratio needn't be the quotient of the two times
// beside it.
console.log(
  res.map(r => r.sort((a, b) => a - b)).map(r => [r[2], r[20]].map(x => x!.toFixed(2)).join(' ')),
  actions,
  asked.length,
);
bench('x', () => {}, { time: 1 });
