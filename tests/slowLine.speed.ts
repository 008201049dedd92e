import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, expect, test } from 'vitest';
import { Api } from '~/core/api';
import { logIn } from '~/core/login';
import { ESync } from '~/core/sync';
import { selectWosaOrders } from '~/models/orders/list/orderList';
import type { RecordOf } from '~/schema';
import type { CloudLine } from '~host/protocol';
import { startApp } from './app';
import { PASSWORD } from './device';
import { manyOrders } from './manyOrders';

const ADA = 'ada@example.com';
const records = manyOrders(80);
const pictures = Array.from({ length: 80 }, (_, number): RecordOf<'Attachment'> & { DocumentId: string } => ({
  DocumentId: `picture-${number}`,
  ObjectId: `order-${number}`,
  ObjectType: 'WorkOrder',
  DocumentType: 'IMAGE',
  WorkOrderSchedulingAssignmentId: `part-${number}`,
  Data: `data:image/jpeg;base64,${'A'.repeat(54_000)}`,
}));

/** Takes the time in which a line of this many bytes a second carries the text. */
async function carry(text: string, speed: number, onProgress = () => {}) {
  for (let left = text.length; left > 0; left -= speed / 10) {
    await wait(Math.min(100, (left / speed) * 1000));
    onProgress();
  }
}

const slow =
  (line: CloudLine, speed: number): CloudLine =>
  async (request, onProgress) => {
    await carry(JSON.stringify(request), speed);
    const answer = await line(request);
    await carry(JSON.stringify(answer), speed, onProgress);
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
  for (const [name, { bare, ours }] of Object.entries(results))
    expect(ours, name).toBeLessThan(1.5 * bare + 2);
};

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

/** Starts the app with a line of this many bytes a second. */
async function start(speed: number, options: Parameters<typeof startApp>[0]) {
  app = await startApp(options);
  const { cloud } = app.device;
  cloud.line = slow(cloud.line, speed);
  await app.restart();
  return cloud;
}

test('a first login over 100 kB/s, with 80 pictures on the orders', async () => {
  const speed = 100_000;
  const settings = {
    WorkOrderSettings: [
      { WorkOrderSettingsId: 'all', Organizations: ['north'], RelevantOrderTypes: ['REPAIR'] },
    ],
  };
  const User = [{ Email: ADA, MainOrganizationId: 'north', Settings: { IsUserActive: true } }];
  await start(speed, {
    user: null,
    cloud: { users: { [ADA]: PASSWORD }, records: { ...records, ...settings, User, Attachment: pictures } },
  });
  const { dispatch, getState } = app.store;
  const toOrders = await measure(async () => {
    await logIn({ email: ADA, password: PASSWORD });
    await dispatch.app.syncAppData(ESync.FULL);
  });
  expect(selectWosaOrders(getState())).toHaveLength(80);
  const toPictures = toOrders + (await measure(() => dispatch.app.syncApp()));
  expect(await Api.count('Attachment')).toBe(80);

  const bareOrders = await measure(() => carry(JSON.stringify(records), speed));
  show({
    'orders shown': { bare: bareOrders, ours: toOrders },
    'all pictures there': {
      bare: bareOrders + (await measure(() => carry(JSON.stringify(pictures), speed))),
      ours: toPictures,
    },
  });
});

test('an upload of 30 pictures over 30 kB/s that is cut off twice', async () => {
  const speed = 30_000;
  const cloud = await start(speed, { cloud: { records } });
  const taken = pictures.slice(0, 30);
  for (const picture of taken) await Api.patch('Attachment', picture, picture.DocumentId);
  let requests = 0;
  cloud.delayRequest = ({ path }) => {
    if (path === 'integrations' && [2, 4].includes(++requests)) throw new Error('The connection broke.');
  };
  const ours = await measure(async () => {
    while (!(await Api.uploadBosToCloud()));
  });
  expect(cloud.records.list('Attachment')).toHaveLength(30);
  const bare = await measure(() => carry(JSON.stringify(taken), speed));
  show({ 'all pictures sent': { bare, ours } });
});
