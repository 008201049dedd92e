import { setTimeout } from 'node:timers/promises';
import { describe, expect, test, vi } from 'vitest';
import { closeAccount, getAccountUser, removeDownloads } from '~/device/account';
import { getDeviceInfo } from '~/device/deviceInfo';
import { DataManager, IntegrationCallDataBuilder, SyncManager, SyncType } from '~/platform';
import type { Sql } from '~host/device/sql';
import type { CloudPaths, CloudRequest } from '~host/protocol';
import { PASSWORD, startDevice } from '~tests/device';

const ADA = 'ada@example.com';
const BOB = 'bob@example.com';

const start = () =>
  startDevice({
    cloud: {
      records: {
        User: [{ Email: BOB, Settings: { IsUserActive: true } }],
        WorkOrder: [{ OrderId: 'O1', Title: 'Pump' }],
        WorkOrderSchedulingAssignment: [
          { WorkOrderSchedulingAssignmentId: 'A1', OrderId: 'O1', UserId: ADA },
        ],
      },
      users: { [BOB]: PASSWORD },
    },
  });

const logIn = (email: string, password = PASSWORD) =>
  SyncManager.callIntegration(
    new IntegrationCallDataBuilder('login-user').setPayload({ email, password }).build(),
  );
const write = (CommentId: string, Text = '') =>
  DataManager.insertOrUpdateBusinessObject('Comment', null, CommentId, {
    CommentId,
    Text,
    ChangeControl: { Source: 'MOB' },
  });
const read = (CommentId: string) => DataManager.queryBusinessObject('Comment', null, CommentId);
const failureOf = (call: Promise<unknown>) => call.then(() => 'it succeeded', JSON.parse);

const isLoginOf = (email: string) => (request: CloudRequest) =>
  request.path === 'integrations' && JSON.stringify(request.body).includes(email);

/** Delays the answers to these requests, or the requests themselves, until `release` is called. */
function hold(
  cloud: Awaited<ReturnType<typeof start>>['cloud'],
  isMeant: (request: CloudRequest) => boolean,
  way: 'delay' | 'delayRequest' = 'delay',
) {
  let release = () => {};
  const released = new Promise<void>(resolve => {
    release = resolve;
  });
  const held: CloudRequest[] = [];
  cloud[way] = request => {
    if (!isMeant(request)) return undefined;
    held.push(request);
    return released;
  };
  return { held, release };
}

test.each([
  ['a logout', closeAccount, ''],
  ["somebody else's login", () => logIn(BOB), BOB],
  ['another login that was refused', () => logIn(BOB, 'guess'), ADA],
])('a login that is answered after %s changes nothing', async (_, act, user) => {
  const { cloud, restart } = await start();
  const { held, release } = hold(cloud, isLoginOf(ADA));
  const late = failureOf(logIn(ADA));
  await expect.poll(() => held).toHaveLength(1);
  await act();
  release();

  expect(await late).toMatchObject({ ErrorCode: 0 });
  expect(await getAccountUser()).toBe(user);
  await restart();
  expect(await getAccountUser()).toBe(user);
});

describe('after a logout', () => {
  test('the host answers no records, and the cloud no longer knows the session', async () => {
    const { cloud, restart } = await start();
    const sessions: (string | undefined)[] = [];
    cloud.delay = ({ session }) => sessions.push(session);
    await logIn(ADA);
    await SyncManager.startSync(SyncType.FullSync);
    await write('C');
    await DataManager.setGlobalContextData(`WorkOrders~${ADA}`, [{ title: 'New pump' }]);
    await closeAccount();

    for (const run of ['this', 'next']) {
      expect(await getAccountUser(), run).toBe('');
      const calls = [
        read('C'),
        write('D'),
        DataManager.getGlobalContextData(`WorkOrders~${ADA}`),
        SyncManager.startSync(SyncType.FullSync),
      ];
      for (const call of calls) expect(await failureOf(call), run).toMatchObject({ ErrorCode: 401 });
      await restart();
    }
    for (const session of sessions.filter(Boolean)) {
      const body = { since: {}, limit: 1 } satisfies CloudPaths['changes']['asks'];
      await expect.poll(() => cloud.line({ path: 'changes', session, body })).toMatchObject({ status: 401 });
    }
    await logIn(ADA);
    expect(await read('C')).toMatchObject({ CommentId: 'C' });
  });

  test('nothing waits for a silent cloud, and its late answers are dropped', async () => {
    const { cloud } = await start();
    const { held, release } = hold(cloud, () => true);
    const sync = failureOf(SyncManager.startSync(SyncType.DownloadBusinessObjectsOnly));
    await expect.poll(() => held).toHaveLength(1);
    await closeAccount();
    expect(await getAccountUser()).toBe('');
    cloud.delay = undefined;
    await logIn(ADA);
    release();
    expect(await sync).toMatchObject({ ErrorCode: 0 });
    expect(await DataManager.queryBusinessObject('WorkOrder', null, 'O1')).toBeUndefined();
  });

  test("the next user's files don't wait for those of the last one", async () => {
    const { cloud } = await start();
    const { held } = hold(cloud, ({ path }) => path === 'blob');
    const download = (filename: string) =>
      SyncManager.downloadBlob({ containername: 'Default', path: '', filename }, false, {
        syncReadTimeoutInSeconds: 90,
      });
    for (const filename of ['a', 'b', 'c']) failureOf(download(filename));
    await expect.poll(() => held).toHaveLength(3);
    await closeAccount();
    await logIn(BOB);
    failureOf(download('d'));
    await expect.poll(() => held, { timeout: 5000 }).toHaveLength(4);
  });
});

test.each(['delayRequest', 'delay'] as const)('what is sent during a logout arrives once: %s', async way => {
  const { cloud } = await start();
  await write('C');
  const comment = { poolname: 'Comment', key: 'C', data: JSON.stringify(await read('C')) };
  const upload = () =>
    SyncManager.callIntegration(
      new IntegrationCallDataBuilder('create-update-bo').setPayload([comment]).build(),
    );
  const { held, release } = hold(cloud, ({ path }) => path === 'integrations', way);
  const sent = failureOf(upload());
  await expect.poll(() => held).toHaveLength(1);
  await closeAccount();
  // The cloud must not hear of the logout first.
  await setTimeout(50);
  cloud[way] = undefined;
  release();
  await sent;
  await logIn(ADA);
  cloud.requests.length = 0;
  await upload();
  expect(cloud.requests).toEqual([]);
});

test('removing the downloads leaves each user only the unsent records', async () => {
  const { disk } = await start();
  await disk.open('user-forgotten');
  for (const user of [ADA, BOB]) {
    await logIn(user);
    await SyncManager.startSync(SyncType.FullSync);
    await write(user);
  }
  await removeDownloads();
  expect(await getAccountUser()).toBe('');
  expect([...disk.databases.keys()]).not.toContain('user-forgotten');

  for (const user of [ADA, BOB]) {
    await logIn(user);
    expect(await read(user)).toMatchObject({ CommentId: user });
    expect(await DataManager.queryBusinessObject('User', null, user)).toBeUndefined();
    await SyncManager.startSync(SyncType.FullSync);
    expect(await DataManager.queryBusinessObject('User', null, user)).toMatchObject({ Email: user });
  }
});

test('a removal of downloads that was cut short continues at the next start', async () => {
  const { disk, restart } = await start();
  await disk.open('user-forgotten');
  vi.spyOn(disk, 'keepOnly').mockImplementationOnce(() => {
    throw new Error('The app was killed.');
  });
  await expect(removeDownloads()).rejects.toContain('killed');
  await restart();
  await logIn(ADA);
  expect([...disk.databases.keys()]).not.toContain('user-forgotten');
});

test.each([
  ['as a whole', '1', undefined],
  ['in part', `(SELECT rootpage FROM sqlite_master WHERE name = 'Comment')`, { CommentId: 'A' }],
])('a database that is damaged %s is replaced for its owner, and locks out nobody', async (_, page, kept) => {
  const { disk, restart } = await start();
  const names = new Set(disk.databases.keys());
  await logIn(BOB);
  await write('B');
  const [bobs = ''] = [...disk.databases.keys()].filter(name => !names.has(name));
  await logIn(ADA);
  await write('A');
  const [adas = ''] = [...names].filter(name => name.startsWith('user-'));
  disk.databases
    .get(adas)
    ?.run(`UPDATE sqlite_dbpage SET data = zeroblob(length(data)) WHERE pgno = ${page}`);
  await failureOf(write('C'));
  await restart();

  expect(await getAccountUser()).toBe(ADA);
  expect(await DataManager.getGlobalContextData(`damaged~${ADA}`)).toBe(true);
  if (kept) expect(await read('A')).toMatchObject(kept);
  else expect(await read('A')).toBeUndefined();
  await write('C');
  await logIn(BOB);
  expect(await read('B')).toMatchObject({ CommentId: 'B' });
  await removeDownloads();
  expect([...disk.databases.keys()]).toEqual(expect.arrayContaining([adas, bobs]));
});

test('a damaged database can be replaced once there is room, and failed attempts take none', async () => {
  const { disk, restart } = await start();
  await write('A');
  const names = [...disk.databases.keys()];
  const [name = ''] = names.filter(name => name.startsWith('user-'));
  disk.databases.get(name)?.run(`UPDATE sqlite_dbpage SET data = zeroblob(length(data))
      WHERE pgno = (SELECT rootpage FROM sqlite_master WHERE name = 'Comment')`);
  await failureOf(write('B'));
  const { open } = disk;
  const opening = vi.spyOn(disk, 'open').mockImplementation(async name => {
    const transaction = () => {
      throw new Error('The disk is full.');
    };
    return { ...(await open(name)), ...(!names.includes(name) && { transaction }) };
  });
  await expect(restart()).rejects.toThrow('full');
  opening.mockRestore();
  await restart();

  expect(await read('A')).toMatchObject({ CommentId: 'A' });
  expect(disk.databases.size).toBe(names.length + 1);
});

test("a login replaces the user's damaged database, and its session lasts", async () => {
  const { disk } = await start();
  const [name = ''] = [...disk.databases.keys()].filter(name => name.startsWith('user-'));
  disk.databases.get(name)?.run('UPDATE sqlite_dbpage SET data = zeroblob(length(data))');
  await failureOf(write('C'));
  await logIn(ADA);
  // By now the cloud would have heard of a logout.
  await setTimeout(50);
  await SyncManager.startSync(SyncType.FullSync);
  expect(await DataManager.queryBusinessObject('WorkOrder', null, 'O1')).toMatchObject({ Title: 'Pump' });
});

test.each([
  ['wholly', 'TRUE', ''],
  ['in part', `pgno = (SELECT rootpage FROM sqlite_master WHERE name = 'sqlite_autoindex_value_1')`, BOB],
])(
  'a shared database that is damaged %s locks out nobody, and all keep their records',
  async (_, pages, user) => {
    const { disk, restart } = await start();
    const { uniqueId } = getDeviceInfo();
    await write('A');
    await logIn(BOB);
    await write('B');
    disk.databases
      .get('device')
      ?.run(`UPDATE sqlite_dbpage SET data = zeroblob(length(data)) WHERE ${pages}`);
    // This throws if the app couldn't read the failure.
    await failureOf(DataManager.getGlobalContextData('timer'));
    for (const _ of ['the first start', 'the next one']) {
      await restart();
      expect([await getAccountUser(), getDeviceInfo().uniqueId]).toEqual([user, uniqueId]);
    }
    for (const [email, comment] of [
      [ADA, 'A'],
      [BOB, 'B'],
    ] as const) {
      await logIn(email);
      expect(await read(comment)).toMatchObject({ CommentId: comment });
      expect(await DataManager.getGlobalContextData(`damaged~${email}`)).toBe(true);
    }
    await removeDownloads();
    expect([...disk.databases.keys()]).toEqual(expect.arrayContaining(['device', 'device-2']));
  },
);

/** Uploads a comment as it is on the device. */
async function send(key: string) {
  const data = JSON.stringify(await read(key));
  const upload = new IntegrationCallDataBuilder('create-update-bo');
  return SyncManager.callIntegration(upload.setPayload([{ poolname: 'Comment', key, data }]).build());
}

/** Has the disk lose what this work writes to an index. */
async function loseIndex(sql: Sql | undefined, index: string, work: () => Promise<unknown>) {
  const [page = null] = sql?.first('SELECT rootpage FROM sqlite_master WHERE name = ?', [index]) ?? [];
  const [data = null] = sql?.first('SELECT data FROM sqlite_dbpage WHERE pgno = ?', [page]) ?? [];
  await work();
  sql?.run('UPDATE sqlite_dbpage SET data = ? WHERE pgno = ?', [data, page]);
}

test('a database with a damaged index is replaced for its owner, with the newest version of what is unsent', async () => {
  const { cloud, disk, restart } = await start();
  const [name = ''] = [...disk.databases.keys()].filter(name => name.startsWith('user-'));
  const sql = disk.databases.get(name);
  await write('A');
  await write('sent');
  await loseIndex(sql, 'unsent', async () => {
    await write('B');
    await send('sent');
  });
  // The host doesn't find the first version any more, and stores the next one beside it, after a download.
  await loseIndex(sql, 'sqlite_autoindex_record_1', () => write('C', 'first'));
  sql?.run("REPLACE INTO mark VALUES ('Comment', 9)");
  await write('C', 'second');
  expect(await failureOf(write('B', 'edited'))).toMatchObject({ ErrorMessage: expect.any(String) });
  await restart();

  expect(await DataManager.getGlobalContextData(`damaged~${ADA}`)).toBe(true);
  expect(await Promise.all(['A', 'B', 'C', 'sent'].map(read))).toMatchObject([
    { CommentId: 'A' },
    { CommentId: 'B' },
    { Text: 'second' },
    undefined,
  ]);
  await write('B', 'edited');
  expect(await read('B')).toMatchObject({ Text: 'edited' });
  await send('C');
  expect(cloud.requests.at(-1)?.payload).toMatchObject([{ key: 'C', since: 1 }]);
});

test.each([
  ['lacks a row', 'first'],
  ['names a row that is gone', 'second'],
])(
  'the next start replaces a shared database whose index %s, and keeps the newest values',
  async (_, lost) => {
    const { disk, restart } = await start();
    const store = (value: string) => DataManager.setGlobalContextData('timer', value);
    for (const value of ['first', 'second'])
      if (value !== lost) await store(value);
      else await loseIndex(disk.databases.get('device'), 'sqlite_autoindex_value_1', () => store(value));
    await failureOf(DataManager.getGlobalContextData('timer'));
    await restart();
    expect([await getAccountUser(), await DataManager.getGlobalContextData('timer')]).toEqual([
      ADA,
      'second',
    ]);
    expect(await DataManager.getGlobalContextData(`damaged~${ADA}`)).toBe(true);
  },
);
