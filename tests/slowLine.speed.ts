/*
 * Measures how the app copes with a slow connection by wrapping the test cloud's line in one that
 * waits as long as the texts would need. `start` launches the app, puts the slow line in place and
 * restarts the app. Two tests compare the app's time with that of the bare line carrying the same
 * data, and the last one times how soon an urgent order shows while pictures are waiting in either
 * direction. The variable `app` is shared, and each test must set it before `afterEach` stops it.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, expect, test } from 'vitest';
import { Api } from '~/core/api';
import { logIn } from '~/core/login';
import { ESync } from '~/core/sync';
import { selectWosaOrders } from '~/models/orders/list/orderList';
import { syncWork } from '~/models/orders/syncWork';
import type { RecordOf } from '~/schema';
import type { CloudLine } from '~host/protocol';
import { startApp } from './app';
import { PASSWORD } from './device';
import { manyOrders } from './manyOrders';

const ADA = 'ada@example.com';
const records = manyOrders(80);
const settings = {
  WorkOrderSettings: [
    { WorkOrderSettingsId: 'all', Organizations: ['north'], RelevantOrderTypes: ['REPAIR'] },
  ],
};
/**
 * Each picture has about 54,000 characters, so all 80 take about 43 seconds at 100 kB/s, and 30 of
 * them about 54 seconds at 30 kB/s.
 */
const pictures = Array.from({ length: 80 }, (_, number): RecordOf<'Attachment'> & { DocumentId: string } => ({
  DocumentId: `picture-${number}`,
  ObjectId: `order-${number}`,
  ObjectType: 'WorkOrder',
  DocumentType: 'IMAGE',
  WorkOrderSchedulingAssignmentId: `part-${number}`,
  Data: `data:image/jpeg;base64,${'A'.repeat(54_000)}`,
}));

/** A line of so many bytes a second, which delays each answer by so many milliseconds. */
interface Line {
  speed: number;
  delay?: number;
}

/** Takes the time in which the line carries the text. */
async function carry(text: string, { speed }: Line, onProgress = () => {}) {
  // Goes in steps of a tenth of a second. At 30,000 bytes a second, 4,500 characters take one step
  // of 100 ms and a last one of 50 ms. With an infinite speed there is a single step without a
  // wait. A character counts as one byte, which holds for ASCII texts like the pictures.
  for (let left = text.length; left > 0; left -= speed / 10) {
    await wait(Math.min(100, (left / speed) * 1000));
    onProgress();
  }
}

/**
 * Delays the request, then the answer, and reports progress only for the answer. It reads `line`
 * anew for each part, so a test can change the speed by changing that object, but a part already
 * on its way keeps its speed.
 */
const slow =
  (send: CloudLine, line: Line): CloudLine =>
  async (request, onProgress) => {
    await carry(JSON.stringify(request), line);
    if (line.delay) await wait(line.delay);
    const answer = await send(request);
    await carry(JSON.stringify(answer), line, onProgress);
    return answer;
  };

async function measure(work: () => Promise<unknown>) {
  const begin = performance.now();
  await work();
  return Math.round(performance.now() - begin) / 1000;
}

const show = (results: Record<string, { bare: number; ours: number }>) => {
  const ratios = Object.entries(results).map(([name, { bare, ours }]) => [
    name,
    { 'bare line (s)': bare, 'app (s)': ours, ratio: (ours / bare).toFixed(2) },
  ]);
  // biome-ignore lint/suspicious/noConsole: the result
  console.table(Object.fromEntries(ratios));
  // The two seconds leave room for work that doesn't grow with the data: 10 seconds on the bare
  // line allow the app less than 17.
  for (const [name, { bare, ours }] of Object.entries(results))
    expect(ours, name).toBeLessThan(1.5 * bare + 2);
};

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

/** Starts the app with a slow line. */
async function start(line: Line, options: Parameters<typeof startApp>[0]) {
  app = await startApp(options);
  const { cloud } = app.device;
  cloud.line = slow(cloud.line, line);
  await app.restart();
  return cloud;
}

test('a first login over 100 kB/s, with 80 pictures on the orders', async () => {
  const line = { speed: 100_000 };
  const User = [{ Email: ADA, MainOrganizationId: 'north', Settings: { IsUserActive: true } }];
  await start(line, {
    user: null,
    cloud: { users: { [ADA]: PASSWORD }, records: { ...records, ...settings, User, Attachment: pictures } },
  });
  const { dispatch, getState } = app.store;
  const toOrders = await measure(async () => {
    await logIn({ email: ADA, password: PASSWORD });
    await dispatch.app.syncAppData(ESync.FULL);
  });
  expect(selectWosaOrders(getState())).toHaveLength(80);
  // Counts from the login, so the time until the orders were there is included, as it is in the
  // bare time below.
  const toPictures = toOrders + (await measure(() => dispatch.app.syncApp()));
  expect(await Api.count('Attachment')).toBe(80);

  const bareOrders = await measure(() => carry(JSON.stringify(records), line));
  show({
    'orders shown': { bare: bareOrders, ours: toOrders },
    'all pictures there': {
      bare: bareOrders + (await measure(() => carry(JSON.stringify(pictures), line))),
      ours: toPictures,
    },
  });
});

test('an upload of 30 pictures over 30 kB/s that is cut off twice', async () => {
  const line = { speed: 30_000 };
  const cloud = await start(line, { cloud: { records } });
  const taken = pictures.slice(0, 30);
  for (const picture of taken) await Api.patch('Attachment', picture, picture.DocumentId);
  // Counts only requests to `integrations`, because `&&` skips the increment for other paths. The
  // second and the fourth one break.
  let requests = 0;
  cloud.delayRequest = ({ path }) => {
    if (path === 'integrations' && [2, 4].includes(++requests)) throw new Error('The connection broke.');
  };
  const ours = await measure(async () => {
    // Tries again until the upload answers something truthy. An upload that rejects would end the
    // test instead.
    while (!(await Api.uploadBosToCloud()));
  });
  expect(cloud.records.list('Attachment')).toHaveLength(30);
  const bare = await measure(() => carry(JSON.stringify(taken), line));
  show({ 'all pictures sent': { bare, ours } });
});

test.each([
  ['no pictures', 'up', 0],
  ['10 unsent pictures', 'up', 10],
  ['80 unsent pictures', 'up', 80],
  ['10 new pictures from the office', 'down', 10],
  ['80 new pictures from the office', 'down', 80],
])(
  'an urgent order over 30 kB/s and a delay of a second, with %s',
  async (name, way, count) => {
    // Unlimited at first, so that the preparations cost no time. The test later changes this same
    // object, since the wrapped line holds on to it.
    const line = { speed: Number.POSITIVE_INFINITY, delay: 0 };
    const cloud = await start(line, {
      user: { Email: ADA, MainOrganizationId: 'north' },
      cloud: { records: { ...records, ...settings } },
    });
    const { getState } = app.store;
    const press = () => syncWork(ESync.FULL, true);
    await press();
    // Pictures going up are recorded on the device and not yet sent, while those going down are
    // put straight into the cloud.
    for (const picture of pictures.slice(0, count))
      if (way === 'up') await Api.patch('Attachment', picture, picture.DocumentId);
      else cloud.records.put('Attachment', picture);

    /** The time from a press until the office's new order is in the list. */
    async function measureOrder(OrderId: string) {
      cloud.records.put('WorkOrder', { ...records.WorkOrder?.[0], OrderId });
      cloud.records.put('WorkOrderSchedulingAssignment', {
        ...records.WorkOrderSchedulingAssignment?.[0],
        WorkOrderSchedulingAssignmentId: OrderId,
        OrderId,
      });
      const isShown = () => selectWosaOrders(getState()).some(order => order.OrderId === OrderId);
      // Not awaited, since the order should show before the whole sync ends. The promise is
      // answered inside an object, because an async function would wait for a promise that it
      // returns directly.
      const synced = press();
      const seconds = await measure(async () => {
        while (!isShown()) await wait(20);
      });
      return { seconds, synced };
    }
    Object.assign(line, { speed: 30_000, delay: 1000 });
    const first = await measureOrder('urgent');
    // The second press comes in the middle of the transfer. The user has recorded something meanwhile.
    if (count === 80) await wait(5000);
    await Api.patch('Comment', { CommentId: 'c', ObjectId: 'order-1' }, 'c');
    const second = await measureOrder('more urgent');
    // At 30 kB/s 80 pictures would need about 144 seconds, more than the test's limit of 100. So
    // the rest goes without delay once both times are taken.
    Object.assign(line, { speed: Number.POSITIVE_INFINITY, delay: 0 });
    await Promise.all([first.synced, second.synced]);
    // The urgent orders must not cost any picture: the device and the cloud both end up with all
    // of them.
    expect([await Api.count('Attachment'), cloud.records.list('Attachment').length]).toEqual([count, count]);
    // biome-ignore lint/suspicious/noConsole: the result
    console.table({ [name]: { 'first press (s)': first.seconds, 'second press (s)': second.seconds } });
    expect(first.seconds).toBeLessThan(5);
    expect(second.seconds).toBeLessThan(20);
  },
  100_000,
);
