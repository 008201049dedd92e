import { afterEach, expect, test, vi } from 'vitest';
import { Api } from '~/core/api';
import { generatePath } from '~/core/helpers/files';
import { listFiles, writeFile } from '~/device/files';
import { MobileStatuses } from '~/schema';
import { startWithOrder } from '~tests/order';
import { dropOlder, dropUnreadable } from './documentCopies';
import { getDocumentFile, isOnDevice } from './documentFiles';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(async () => {
  vi.useRealTimers();
  await app.stop();
});

const container = 'WorkOrderAttachment';
const plan = { DocumentId: 'plan', ObjectId: 'pump', ObjectType: 'WorkOrder', BlobReference: '/plans' };
const [first, second, third] = ['Rmlyc3Q=', 'U2Vjb25k', 'VGhpcmQ='] as const;
const copies = () => listFiles(generatePath('documents', ''));

/** Starts the app with an order that has a plan. Its file comes from the office's own system or from the blob store. */
async function start(HasBlobStorage = false) {
  const file = { containername: container, path: 'plans', filename: 'plan', mimeType: '', base64Data: '' };
  file.base64Data = first;
  const MobileSettings = [
    { MobileSettingsId: 'all', Organizations: ['north'], [container]: { HasBlobStorage } },
  ];
  app = await startWithOrder({ [container]: [plan], MobileSettings }, [file]);
  const { cloud } = app.device;
  const read = async () => (await Api.get(container, 'plan')) ?? plan;
  let TimeStamp = Date.now();
  return {
    cloud,
    read,
    async replace(base64Data: string) {
      file.base64Data = base64Data;
      cloud.records.put(container, { ...plan, ChangeControl: { TimeStamp: ++TimeStamp } });
      await app.sync();
    },
    open: async (onNewer?: (content: string) => void) => getDocumentFile(container, await read(), onNewer),
  };
}

test.each([
  ["the office's own system", false],
  ['the blob store', true],
])('a replaced file from %s is fetched anew, and the older copy opens offline', async (_, isBlob) => {
  const { cloud, read, replace, open } = await start(isBlob);
  expect(await open()).toBe(first);
  await replace(second);
  app.device.goOffline();
  expect([await isOnDevice(container, await read()), await open()]).toEqual([true, first]);
  app.device.goOnline();
  // The disk is full.
  app.device.broken.add('write');
  expect(await open()).toBe(second);
  app.device.goOffline();
  expect(await open()).toBe(first);
  app.device.goOnline();
  app.device.broken.clear();
  expect(await open()).toBe(second);
  // It is fetched only once.
  cloud.offline = true;
  expect(await open()).toBe(second);
});

test('a file of which no copy could be stored opens offline from the blob store of the host', async () => {
  const { open, read } = await start(true);
  app.device.broken.add('write');
  expect(await open()).toBe(first);
  app.device.broken.clear();
  app.device.goOffline();
  expect([await isOnDevice(container, await read()), await open()]).toEqual([true, first]);
});

test.each<[string, (given: Awaited<ReturnType<typeof start>>) => unknown]>([
  ['the line breaks off', ({ cloud }) => Object.assign(cloud, { offline: true })],
  ['the line is silent', ({ cloud }) => Object.assign(cloud, { delay: () => new Promise(() => {}) })],
  ["the office's system refuses it", ({ cloud }) => Object.assign(cloud.refuse, { 'fetch-document': 404 })],
  ['the answer is empty', ({ replace }) => replace('')],
])('a copy of an unknown version opens if %s, and counts as an older one', async (_, fail) => {
  const given = await start();
  await writeFile(generatePath('documents', 'pump', 'plan'), third);
  await fail(given);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const opened = given.open();
  await vi.advanceTimersByTimeAsync(5000);
  expect(await opened).toBe(third);
  // The second press doesn't wait again.
  const again = given.open();
  await vi.advanceTimersByTimeAsync(0);
  expect(await again).toBe(third);
  vi.useRealTimers();

  Object.assign(given.cloud, { offline: false, delay: undefined, refuse: {} });
  await given.replace(second);
  expect(await given.open()).toBe(second);
});

/** Holds all answers back until the answered function is called. */
function holdAnswers({ cloud }: Awaited<ReturnType<typeof start>>) {
  let deliver = () => {};
  const delivery = new Promise<void>(resolve => {
    deliver = resolve;
  });
  cloud.delay = () => delivery;
  return deliver;
}

test('if a document is opened for the first time and the answer gets lost, the next press brings the file', async () => {
  const { cloud, open } = await start();
  cloud.delay = () => new Promise(() => {});
  void open();
  await expect.poll(() => cloud.requests.map(({ name }) => name)).toContain('fetch-document');
  cloud.delay = undefined;
  expect(await open()).toBe(first);
});

test.each([
  ["the office's own system", false],
  ['the blob store', true],
])(
  'all who open a replaced file from %s share a download, until the device gives it up',
  async (_, isBlob) => {
    const given = await start(isBlob);
    const { cloud, replace, open } = given;
    await open();
    await replace(second);
    let downloads = 0;
    cloud.delayRequest = ({ body }) => {
      if (JSON.stringify(body).includes('"plan"')) downloads++;
    };
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const listeners = [vi.fn(), vi.fn(), vi.fn()];
    async function openAll() {
      for (const [index, onNewer] of listeners.entries()) {
        const opened = open(onNewer);
        // Only the first one waits.
        await vi.advanceTimersByTimeAsync(index ? 0 : 5000);
        expect(await opened).toBe(first);
      }
    }
    // The answer gets lost.
    cloud.delay = () => new Promise(() => {});
    await openAll();
    expect(downloads).toBe(1);
    await vi.advanceTimersByTimeAsync(60_000);

    const deliver = holdAnswers(given);
    await openAll();
    expect(downloads).toBe(2);
    vi.useRealTimers();
    deliver();
    await expect.poll(() => listeners.map(({ mock }) => mock.calls)).toEqual(listeners.map(() => [[second]]));
  },
);

test('a file that arrives late takes the place of the older copy, which stays until it could be shown', async () => {
  const given = await start();
  const { read, replace, open } = given;
  await open();
  await replace(second);
  const deliver = holdAnswers(given);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const onNewer = vi.fn();
  const opened = open(onNewer);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await opened).toBe(first);
  vi.useRealTimers();
  deliver();
  await expect.poll(() => onNewer.mock.calls).toEqual([[second]]);
  // Without a connection, a file that can't be shown now isn't deleted.
  app.device.goOffline();
  expect(await dropUnreadable(container, await read(), second)).toBe(first);
  expect(await copies()).toHaveLength(2);
  app.device.goOnline();
  expect(await dropUnreadable(container, await read(), second)).toBe(first);

  expect([await open(), (await copies()).length]).toEqual([second, 2]);
  await dropOlder(container, await read(), second);
  expect([await open(), (await copies()).length]).toEqual([second, 1]);
});

test('when the order ends, all copies go, also of removed documents and of files on their way', async () => {
  const given = await start();
  await writeFile(generatePath('documents', 'pump', 'removed'), first);
  await given.open();
  await given.replace(second);
  await given.open();
  await given.replace(third);
  expect(await copies()).toHaveLength(3);
  const deliver = holdAnswers(given);
  const opened = given.open();
  const { dispatch } = app.store;
  dispatch.status.addStatus({ 'pump-ada': { StatusId: 'pump-ada', MobileStatus: MobileStatuses.FINISHED } });
  const cleared = dispatch.documents.clear('pump');
  await expect.poll(copies).toEqual([]);
  deliver();
  await Promise.all([opened, cleared]);
  expect(await copies()).toEqual([]);
});
