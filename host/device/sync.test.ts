/*
 * Runs syncs, uploads and logins of a test device against a test cloud and checks which records
 * the device holds afterwards. A test changes the cloud's records or disturbs its answers, then
 * acts as the app would through `SyncManager` and `DataManager`. What `write` stores counts as the
 * device's own work until a sync replaces it with the cloud's version, and `upload` sends just
 * that work. Each test starts a device of its own; they share only the constants and the running
 * `time`.
 */
import { describe, expect, test } from 'vitest';
import {
  BOQueryBuilder,
  BusinessObjectPoolType,
  ClientContext,
  DataManager,
  IntegrationCallDataBuilder,
  type StoredRecord,
  SyncManager,
  SyncType,
} from '~/platform';
import type { Pool } from '~/schema';
import { answerOddly } from '~tests/answerOddly';
import { PASSWORD, startDevice } from '~tests/device';

const ADA = 'ada@example.com';
const BOB = 'bob@example.com';

/**
 * The id depends on the order alone, so an assignment of the same order to another user replaces
 * the earlier one.
 */
const assignment = (order: string, UserId: string) => ({
  WorkOrderSchedulingAssignmentId: `${order}~A`,
  OrderId: order,
  UserId,
});
const cloudRecords = {
  WorkOrder: [{ OrderId: 'O1', Title: 'Pump' }],
  WorkOrderSchedulingAssignment: [assignment('O1', ADA)],
  Asset: [{ AssetId: 'A1', Title: 'Pump' }],
};

/** Three of them are larger than an answer should be. */
const pictures = Array.from({ length: 9 }, (_, index) => ({
  DocumentId: `picture ${index}`,
  ObjectType: 'WorkOrder',
  Data: String(index).repeat(200_000),
}));

/**
 * A counter instead of the clock: two writes of one record in the same millisecond still get
 * different stamps.
 */
let time = 1;
/**
 * `Source` is what `findWritten` selects by, so a record without 'MOB' would never be uploaded.
 */
const written = (record: StoredRecord): StoredRecord => ({
  ...record,
  ChangeControl: { Deleted: '', Source: 'MOB', TimeStamp: time++, UserId: ADA },
});
const write = (pool: Pool, key: string, record: StoredRecord) =>
  DataManager.insertOrUpdateBusinessObject(pool, null, key, written(record));
const read = (pool: Pool, key: string) => DataManager.queryBusinessObject(pool, null, key);
const keys = async (pool: Pool) => [
  ...(await DataManager.queryBusinessObjects(new BOQueryBuilder(pool).build())).keys(),
];
const sync = (type = SyncType.FullSync) => SyncManager.startSync(type);
const call = (name: string, payload: unknown, syncNewAssignments = false) =>
  SyncManager.callIntegration(
    new IntegrationCallDataBuilder(name).setPayload(payload).build(),
    syncNewAssignments,
  );

/** What the device has written in a pool, as the app sends it. */
async function findWritten(pool: Pool) {
  const made = new BOQueryBuilder(pool).setSelection('Source = ?').setSelectionArgs(['MOB']).build();
  return [...(await DataManager.queryBusinessObjects(made))].map(([key, record]) => ({
    key,
    poolname: pool,
    data: JSON.stringify(record),
  }));
}

/** Sends what the device has written in a pool, `size` records to a call. Answers the last response. */
async function upload(pool: Pool, size = Number.POSITIVE_INFINITY) {
  const entries = await findWritten(pool);
  let response: Awaited<ReturnType<typeof call>>;
  // The body runs once even without entries, so that a test can see how the cloud answers an empty
  // call. With nine pictures and a size of 2 it makes five calls, the last with one picture.
  do response = await call('create-update-bo', entries.splice(0, size));
  while (entries.length);
  return response;
}

/**
 * Matches a record that came from the cloud. Further fields are allowed, so tests name only those
 * they care about.
 */
const backend = (record: StoredRecord) =>
  expect.objectContaining({ ...record, ChangeControl: expect.objectContaining({ Source: 'BAC' }) });

describe('a sync', () => {
  test('downloads new records and removes those that no longer concern the user', async () => {
    const { cloud } = await startDevice({ cloud: { records: cloudRecords } });
    await sync();
    expect(await keys('WorkOrder')).toEqual(['O1']);

    // This overwrites the assignment 'O1~A' of the first user, so the order has to leave her
    // device. The asset A1 depends on no assignment and stays.
    cloud.records.put('WorkOrderSchedulingAssignment', assignment('O1', BOB));
    cloud.records.put('Asset', { AssetId: 'A2' });
    await sync(SyncType.DownloadBusinessObjectsOnly);
    expect(await keys('WorkOrder')).toEqual([]);
    expect(await keys('Asset')).toEqual(['A1', 'A2']);
  });

  test('replaces accepted records, but none that were refused or changed since', async () => {
    const { cloud } = await startDevice({ cloud: { records: cloudRecords } });
    await sync();
    for (const key of ['same', 'edited', 'refused'])
      await write('Comment', key, { CommentId: key, ObjectId: 'O1', Text: 'first' });
    // The app's edit has a key of its own but the same `OrderId`. It still carries the old title,
    // while the cloud's title changes below. The result must have the new title and the user's
    // description, under the key O1 alone.
    await write('WorkOrder', '_O1', { OrderId: 'O1', Title: 'Pump', Description: 'Leaks' });
    cloud.records.put('WorkOrder', { OrderId: 'O1', Title: 'New pump' });

    cloud.refuse = { refused: 422 };
    await upload('Comment');
    await upload('WorkOrder');
    // The cloud has accepted the first text, but the device now holds a later one that was never
    // sent. A sync that replaced it would lose the user's work.
    await write('Comment', 'edited', { CommentId: 'edited', ObjectId: 'O1', Text: 'second' });
    // The refused comment is still unsent work, so even a version from the cloud must not take its
    // place.
    cloud.records.put('Comment', { CommentId: 'refused', ObjectId: 'O1', Text: 'of the back end' });
    await sync();

    expect(await read('Comment', 'same')).toEqual(backend({ Text: 'first' }));
    expect(await read('Comment', 'edited')).toMatchObject({
      Text: 'second',
      ChangeControl: { Source: 'MOB' },
    });
    expect(await read('Comment', 'refused')).toMatchObject({
      Text: 'first',
      ChangeControl: { Source: 'MOB' },
    });
    expect(await keys('WorkOrder')).toEqual(['O1']);
    expect(await read('WorkOrder', 'O1')).toEqual(backend({ Title: 'New pump', Description: 'Leaks' }));
  });

  test('takes a request that is refused as a whole for no refusal of what was accepted before', async () => {
    const { cloud } = await startDevice();
    await write('Comment', 'A', { CommentId: 'A' });
    await upload('Comment');
    await write('Comment', 'B', { CommentId: 'B' });
    cloud.line = async () => ({ status: 403 });
    // No sync has run since the first upload, so A still counts as written here and is sent along
    // with B, each in a call of its own.
    const calls = (await findWritten('Comment')).map(entry =>
      new IntegrationCallDataBuilder('create-update-bo').setPayload([entry]).build(),
    );
    const answers = await SyncManager.callIntegrations(calls);
    // A was accepted before, so its call is left out of the request and answered with 200. Only B
    // meets the 403, which comes without results and therefore stands for the whole request.
    expect(answers.map(answer => answer.integrationCallResult?.responseObject?.status)).toEqual([200, 403]);
  });

  test('replaces stock that was changed on the device', async () => {
    const { cloud } = await startDevice();
    await write('ProductStock', 'S', { ProductStockId: 'S', Stock: 3 });
    cloud.records.put('ProductStock', { ProductStockId: 'S', Stock: 10 });
    await sync();
    // Unlike an unsent comment, an unsent stock gives way: the cloud's 10 replaces the device's 3.
    expect(await read('ProductStock', 'S')).toEqual(backend({ Stock: 10 }));
  });

  test('downloads an emptied pool again; unsent work stays unless the user drops everything', async () => {
    await startDevice({ cloud: { records: cloudRecords } });
    await sync();
    await write('WorkOrder', 'mine', { OrderId: 'mine' });
    const emptied = [{ poolname: 'WorkOrder' as const }];
    await DataManager.resetBusinessObjectPools(
      ClientContext.CurrentApplication,
      BusinessObjectPoolType.All,
      true,
      emptied,
    );
    expect(await keys('WorkOrder')).toEqual(['mine']);
    await sync();
    // O1 has not changed in the cloud since the first sync. It only comes back if emptying the
    // pool also made the device forget how far it had downloaded it.
    expect(await keys('WorkOrder')).toEqual(['mine', 'O1']);

    await DataManager.resetCurrentUserBusinessObjectData();
    expect(await keys('WorkOrder')).toEqual([]);
    await sync();
    // The record 'mine' was never uploaded, so no sync can bring it back.
    expect(await keys('WorkOrder')).toEqual(['O1']);
  });

  test('that is requested during another runs after it, once for all who requested it', async () => {
    const { cloud } = await startDevice({ cloud: { records: cloudRecords } });
    let asked = 0;
    let release = () => {};
    const held = new Promise<void>(resolve => {
      release = resolve;
    });
    // Holds back an answer that the cloud has already made. That is why A2, stored meanwhile, is
    // missing after the first sync.
    cloud.delay = () => {
      asked++;
      return held;
    };
    const records = SyncType.DownloadBusinessObjectsOnly;

    const running = sync(records);
    // The first sync must really be under way. Until its step starts, further requests would join
    // it instead of waiting for a run of their own.
    await expect.poll(() => asked).toBe(1);
    cloud.records.put('Asset', { AssetId: 'A2' });
    const waiting = [sync(records), sync(records)];
    release();
    await running;
    expect(await keys('Asset')).toEqual(['A1']);
    await Promise.all(waiting);
    expect(await keys('Asset')).toEqual(['A1', 'A2']);
    // One request for the first sync and one for the two that waited. `held` stays resolved, so
    // the second answer isn't delayed.
    expect(asked).toBe(2);
  });

  test('is not held up by an earlier sync of bundles that gets no answer', async () => {
    const { cloud } = await startDevice({ cloud: { records: cloudRecords } });
    const asked = new Promise<void>(resolve => {
      cloud.delay = () => {
        resolve();
        return new Promise(() => undefined);
      };
    });
    // Not awaited, since this promise never settles.
    sync(SyncType.DownloadBundlesOnly);
    await asked;
    // Only the request for bundles stays without an answer. If bundles took turns as records do,
    // the full sync would wait behind it forever.
    cloud.delay = undefined;
    await sync();
    expect(await keys('WorkOrder')).toEqual(['O1']);
  });

  test('stops when the cloud no longer answers, but not while it makes progress', async () => {
    const assets = Array.from({ length: 2500 }, (_, index) => ({ AssetId: `${index}` }));
    const { cloud } = await startDevice({ cloud: { records: { Asset: assets } } });
    const answerIn = (ms: number) => () => new Promise(resolve => setTimeout(resolve, ms));
    // The limit is in seconds and applies to the wait for progress, not to the whole sync. Answers
    // after 250 ms keep it going, one after 2000 ms comes too late.
    await SyncManager.setDefaultSyncTimeout(0.6);
    cloud.delay = answerIn(250);
    await sync(SyncType.DownloadBusinessObjectsOnly);
    expect(await keys('Asset')).toHaveLength(2500);
    cloud.delay = answerIn(2000);
    await expect(sync()).rejects.toContain('455');
  });

  test('requests fewer records after an answer that took too long', async () => {
    const assets = Array.from({ length: 400 }, (_, index) => ({ AssetId: `${index}` }));
    const { cloud } = await startDevice({ cloud: { records: { Asset: assets } } });
    await SyncManager.setDefaultSyncTimeout(0.6);
    // An answer takes one millisecond for each record that the device asks for, however few there
    // are. A limit above 600 thus runs into the timeout, and the second sync only succeeds if the
    // device has remembered to ask for less.
    cloud.delay = ({ body }) =>
      new Promise(resolve => setTimeout(resolve, (body as { limit: number }).limit));
    await expect(sync(SyncType.DownloadBusinessObjectsOnly)).rejects.toContain('455');
    await sync(SyncType.DownloadBusinessObjectsOnly);
    expect(await keys('Asset')).toHaveLength(400);
  });

  test('brings the orders first and the pictures last, and goes on where the connection broke', async () => {
    const Attachment = pictures.map(record => ({ ...record, ObjectId: 'O1' }));
    const { cloud } = await startDevice({ cloud: { records: { ...cloudRecords, Attachment } } });
    await sync(SyncType.DownloadBusinessObjectsOnly);
    expect([await keys('Asset'), await keys('Attachment')]).toEqual([['A1'], []]);

    let pages = 0;
    cloud.delay = ({ path }) => {
      // Other requests, such as that for bundles, aren't counted. The counter passes 5 only once,
      // so the next sync isn't interrupted.
      if (path === 'changes' && ++pages === 5) throw new Error('The connection broke.');
    };
    await expect(sync()).rejects.toContain('455');
    // The first page had no picture, and each of the others has one.
    expect(await keys('Attachment')).toHaveLength(3);
    await sync();
    expect(await keys('Attachment')).toEqual(pictures.map(({ DocumentId }) => DocumentId));
    // Five pages up to the break, then one for the records and six for the pictures still missing:
    // 9 - 3 = 6. More pages would mean that some picture was fetched twice.
    expect(pages).toBe(5 + 1 + 6);
  });

  test('refuses ids that are numbers and get rounded, since two records would become one', async () => {
    const ids = ['9007199254740992', '9007199254740993'];
    // Title and latitude are there to provoke a false alarm: a text that looks like a numeric id,
    // and a huge number that is no id. Neither may stop the last sync, in which the ids are texts.
    const assets = ids.map(AssetId => ({ AssetId, Title: `"AssetId":${AssetId}`, Latitude: 1e21 }));
    const { cloud } = await startDevice({ cloud: { records: { Asset: assets } } });
    const { line } = cloud;
    // Turns the ids into JSON numbers. Parsing rounds the second to 9007199254740992, the same as
    // the first.
    cloud.line = async request =>
      JSON.parse(JSON.stringify(await line(request)).replace(/"AssetId":"(\d+)"/g, '"AssetId":$1'));
    // A sync rejects with a JSON text. If it succeeded, `failure` would be undefined and the next
    // check would fail.
    const failure = await sync().catch(JSON.parse);
    expect(failure).toEqual({ ErrorCode: 0, ErrorMessage: expect.stringContaining('ids of Asset') });
    expect(await keys('Asset')).toEqual([]);
    cloud.line = line;
    await sync();
    expect(await keys('Asset')).toEqual(ids);
  });

  test('fails with the status when the session has ended', async () => {
    const { cloud } = await startDevice();
    cloud.endSessions();
    const failure = await sync().catch(JSON.parse);
    expect(failure).toEqual({ ErrorCode: 401, ErrorMessage: expect.any(String) });
    expect((await upload('Comment'))?.integrationCallResult.responseObject?.status).toBe(401);
  });
});

// The first answer names no record, so both count as refused. The other two name b at different
// depths, so a counts as accepted and only b is sent again.
test.each([
  [{ success: false }, ['a', 'b']],
  [{ refused: { 1: { poolname: 'Comment', key: 'b' } } }, ['b']],
  [{ 1: { refused: [{ poolname: 'Comment', key: 'b' }] } }, ['b']],
])('sends again what the cloud refuses, also if it reports a success and answers %j', async (data, left) => {
  const { cloud, requests } = await startDevice();
  answerOddly(cloud, 'create-update-bo', data);
  for (const key of ['a', 'b']) await write('Comment', key, { CommentId: key });
  await upload('Comment');
  // Forgets the first upload, so that only the second is compared.
  requests.length = 0;
  await upload('Comment');
  expect(requests.flatMap(({ payload }) => (payload as { key: string }[]).map(({ key }) => key))).toEqual(
    left,
  );
});

test('an upload that breaks off twice sends each picture once, and none comes back', async () => {
  const device = await startDevice({ cloud: { records: cloudRecords } });
  const { cloud } = device;
  await sync();
  for (const picture of pictures)
    await write('Attachment', picture.DocumentId, { ...picture, ObjectId: 'O1' });
  const sent: string[] = [];
  cloud.delayRequest = ({ path, body }) => {
    if (path !== 'integrations') return;
    const { calls } = body as { calls: { payload: { key: string }[] }[] };
    // `push` answers the new length, so the first and the third request are cut off before the
    // cloud handles them.
    const isCut = [1, 3].includes(
      sent.push(calls.flatMap(({ payload }) => payload.map(({ key }) => key)).join()),
    );
    if (isCut) throw new Error('The connection broke.');
  };
  await expect(upload('Attachment', 2)).rejects.toContain('455');
  await expect(upload('Attachment', 2)).rejects.toContain('455');
  await device.restart();
  // The first upload breaks at the first pair. The second gets that pair through and breaks at the
  // next. This one must skip the accepted pair, even after a restart, and go on with the second.
  await upload('Attachment', 2);
  const [first, second, ...others] = [0, 2, 4, 6, 8].map(start =>
    pictures
      .slice(start, start + 2)
      .map(({ DocumentId }) => DocumentId)
      .join(),
  );
  expect(sent).toEqual([first, first, second, second, ...others]);

  const { line } = cloud;
  let size = 0;
  cloud.line = async request => {
    const answer = await line(request);
    size += JSON.stringify(answer).length;
    return answer;
  };
  await device.restart();
  await sync();
  // A single picture has 200,000 characters, so this only holds if the cloud sends none of their
  // data back.
  expect(size).toBeLessThan(100_000);
  const { DocumentId, Data } = pictures[8] ?? {};
  // The record is now the cloud's version, yet its `Data` must be complete: the device has to keep
  // what it had itself.
  expect(await read('Attachment', 'picture 8')).toEqual(backend({ DocumentId, Data }));
});

test('each user has records of their own, and unsent work waits for its owner', async () => {
  await startDevice({
    cloud: {
      records: { ...cloudRecords, User: [{ Email: BOB, Settings: { IsUserActive: true } }] },
      users: { [BOB]: 'secret' },
    },
  });
  await sync();
  await write('Comment', 'C', { CommentId: 'C', ObjectId: 'O1' });

  await call('login-user', { email: BOB, password: 'wrong' }, true);
  // A failed login must not switch users, so the records of the first one stay in view.
  expect(await keys('Comment')).toEqual(['C']);
  await call('login-user', { email: BOB, password: 'secret' }, true);
  expect(await keys('User')).toEqual([ADA, BOB]);
  // O1 is assigned to the first user only, and her unsent comment must be neither shown to the
  // second nor lost.
  expect([await keys('WorkOrder'), await keys('Comment')]).toEqual([[], []]);

  await call('login-user', { email: ADA, password: PASSWORD }, true);
  expect([await keys('WorkOrder'), await keys('Comment')]).toEqual([['O1'], ['C']]);
});

test('after a login that failed on a full disk, the next one succeeds once there is room', async () => {
  const { disk } = await startDevice({
    cloud: {
      records: { User: [{ Email: BOB, Settings: { IsUserActive: true } }] },
      users: { [BOB]: 'secret' },
    },
  });
  const login = () => call('login-user', { email: BOB, password: 'secret' }, true);
  const { open } = disk;
  // The second user's database can't be opened, so the login fails midway. It must leave nothing
  // behind that blocks the next attempt.
  disk.open = () => Promise.reject(new Error('The disk is full.'));
  await expect(login()).rejects.toContain('full');
  disk.open = open;
  await login();
  expect(await keys('User')).toEqual([ADA, BOB]);
});
