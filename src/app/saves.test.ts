import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Api } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import { type PoolName, schema } from '~/schema';
import { everySave } from '~tests/everySave';
import { startNightShift } from '~tests/nightShift';

let app: Awaited<ReturnType<typeof startNightShift>>;
beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true }));
afterAll(async () => {
  await app.stop();
  vi.useRealTimers();
});

async function begin() {
  await app?.stop();
  app = await startNightShift();
}

const pools = Object.keys(schema) as PoolName[];

/**
 * Syncs, and answers a line for the timer and for each record on the device and in the cloud. Drawn ids are numbered, and
 * times are in minutes. So the same save gives the same lines each time.
 */
async function read(): Promise<string[]> {
  await store.dispatch.orders.uploadLocalWorkOrders();
  await app.sync();
  const lines = [`timer ${JSON.stringify(await GlobalContext.read('timer'))}`];
  for (const pool of pools) {
    const held = await Api.getOrThrow(pool, { deleted: true });
    for (const record of held.values()) lines.push(`${pool} on the device ${JSON.stringify(record)}`);
    for (const record of app.device.cloud.records.list(pool))
      lines.push(`${pool} in the cloud ${JSON.stringify(record)}`);
  }
  const drawn = /[0-9a-f]{8}-[0-9a-f-]{27}/g;
  const ids: string[] = [];
  const toNumber = (id: string) => `id ${ids.includes(id) ? ids.indexOf(id) : ids.push(id) - 1}`;
  const toMinutes = (time: string) => `${Math.floor(Number(time) / 60_000)} min`;
  return (
    lines
      // A report contains the time at which its file was created.
      .map(line => line.replace(/(application\/pdf;base64,)[^"]*/, '$1').replace(/\b1\d{12}\b/g, toMinutes))
      .sort((one, other) => (one.replace(drawn, '') < other.replace(drawn, '') ? -1 : 1))
      .map(line => line.replace(drawn, toNumber))
  );
}

it.each(Object.entries(everySave))(
  'stores %s whole or not at all',
  { timeout: 120_000 },
  async (_, [changed, fill]) => {
    await begin();
    let press = await fill();
    const before = await read();
    const first = app.device.countWrites();
    await press();
    const writes = app.device.countWrites() - first;
    const after = await read();
    const news = after.filter(line => !before.includes(line)).map(line => line.split(' ')[0]);
    expect([...new Set(news)].join(' ')).toBe(changed);

    for (const isKilled of [false, true]) {
      await begin();
      press = await fill();
      // The app can also be killed after the last write.
      for (let write = 1; write <= writes + Number(isKilled); write++) {
        const when = `${isKilled ? 'killed before' : 'failed at'} write ${write} of ${writes}`;
        const shown = store.getState();
        if (isKilled) app.device.killAfter(write - 1);
        else app.device.failAt(write);
        const isStored = await press().then(
          () => true,
          () => false,
        );
        if (isKilled) await app.restart();
        else if (!isStored)
          expect(store.getState(), `the store, ${when}`).toEqual({ ...shown, loading: expect.anything() });

        const found = await read();
        const isWhole = isStored || found.join() === after.join();
        expect(found, when).toEqual(isWhole ? after : before);
        if (isWhole) await begin();
        else if (isKilled) await app.open();
        // After a failure the form is still open, and its button is simply pressed again.
        if (isWhole || isKilled) press = await fill();
      }
      await press();
      expect(await read(), 'repeated until it is stored').toEqual(after);
    }
  },
);
