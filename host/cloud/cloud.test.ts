/*
 * Starts test clouds and checks what logged-in devices get from them: downloads, refusals and the
 * effects of integration calls. Every test starts a cloud of its own, so no records or sessions
 * carry over. A download gives an object by record key with what changed since the same device's
 * last download, and null for a record that the device has to drop. So some tests download once
 * before the step they check. Writing to `cloud.records` directly plays the part of the office.
 */
import { describe, expect, test } from 'vitest';
import { ANN, assigned, BOB, logIn, startCloud as start } from '~tests/cloud';

describe('what a device downloads', () => {
  test('comes in pages, only what concerns the user, and after that only what changed', async () => {
    const cloud = start();
    const [ann, bob] = await Promise.all([logIn(cloud), logIn(cloud, BOB)]);
    expect(Object.keys(await ann.download(2)).sort()).toEqual(
      ['O1', 'O1-A', 'T1', 'TECHNICIAN', ANN, BOB].sort(),
    );
    // Bob has no assignment, so he gets no order, task or assignment. The keys are not sorted
    // here, so this also fixes the order in which they arrive.
    expect(Object.keys(await bob.download())).toEqual([ANN, BOB, 'TECHNICIAN']);
    expect(await ann.download()).toEqual({});

    cloud.records.put('WorkOrderTask', { TaskId: 'T1', OrderId: 'O1', Title: 'Seal' });
    // `toEqual` allows no further key, so the unchanged order and assignment must not come again.
    expect(await ann.download()).toEqual({ T1: expect.objectContaining({ Title: 'Seal' }) });
    expect(await bob.download()).toEqual({});
  });

  test('an assignment given to someone else takes its order, tasks and statuses with it', async () => {
    // The status has the same key as the assignment that it belongs to, so `O1-A` stands for both
    // in the results below.
    const Status = [{ StatusId: 'O1-A', ObjectId: 'O1-A', OrderId: 'O1', MobileStatus: 'PAUSED' }];
    const cloud = start({ records: { Status } });
    const [ann, bob] = await Promise.all([logIn(cloud), logIn(cloud, BOB)]);
    // Ann must hold the order before it moves, as the cloud reports null for what she had.
    await Promise.all([ann.download(), bob.download()]);

    // This has the key of Ann's assignment and replaces it. The order and the task are not
    // written, yet they have to leave Ann and reach Bob.
    cloud.records.put('WorkOrderSchedulingAssignment', assigned('O1', BOB));
    expect(await ann.download()).toEqual({ O1: null, T1: null, 'O1-A': null });
    expect(Object.keys(await bob.download()).sort()).toEqual(['O1', 'O1-A', 'T1']);
  });

  test('users who share a split assignment get all its parts', async () => {
    // The spread comes first so that the part's own key replaces the one from `assigned`. Without
    // that, both parts would have the same key.
    const part = (name: string, UserId: string) => ({
      ...assigned('O1', UserId),
      WorkOrderSchedulingAssignmentId: name,
      GroupId: 'G',
      IsSplit: true,
    });
    const WorkOrderSchedulingAssignment = [part('P1', ANN), part('P2', BOB)];
    const bob = await logIn(start({ records: { WorkOrderSchedulingAssignment } }), BOB);
    expect(await bob.download()).toMatchObject({ P1: { UserId: ANN }, P2: { UserId: BOB }, O1: {} });
  });

  test('starts from the beginning after a restart of the cloud, which still knows the session', async () => {
    // This plays a device that remembers a position from before the restart, far beyond what the
    // new cloud has counted.
    const body = { since: { WorkOrder: 1_000_000 }, limit: 100 };
    const session = (await logIn(start({ sessionSecret: 's' }))).login.session?.token;
    // The second cloud never saw the login and accepts the token because of the shared secret.
    // Logging in again would open a new session and prove nothing.
    const answer = await start({ sessionSecret: 's' }).line({ path: 'changes', session, body });
    expect(answer.body).toMatchObject({ restarted: ['WorkOrder'] });
    expect(JSON.stringify(answer.body)).toContain('Pump');
  });
});

describe('access to the cloud', () => {
  test('needs the password, which the cloud never logs', async () => {
    const cloud = start();
    const stranger = await logIn(cloud, ANN, 'guess');
    expect(stranger.login).toMatchObject({ status: 403, message: expect.stringContaining('password') });
    // A refused login doesn't throw in `logIn`. The stranger just has no session, so the calls
    // that follow are answered as for anybody unknown.
    expect(await stranger.download()).toMatchObject({ status: 401 });
    expect(await stranger.call('read-translations-mobile', { locales: ['EN'] })).toMatchObject({
      status: 401,
    });
    // `integrate` lets a caller without a session use the names in `openToAll`, and this is one of
    // them.
    expect(await stranger.call('read-user-mobile', { key: ANN })).toMatchObject({ status: 200 });

    const ann = await logIn(cloud, 'Ann@Example.com');
    expect(ann.login.session?.user).toBe(ANN);
    // A failed login is recorded too, so the wrong password must be missing as well as the right
    // one.
    expect(JSON.stringify(cloud.requests)).not.toMatch(/guess|secret/);
    cloud.endSessions();
    expect(await ann.download()).toMatchObject({ status: 401 });
  });

  test("is denied for documents of another user's order", async () => {
    // The container is named like a pool, so `findBlob` gives out file D only to those who may see
    // record D, or if its order is finished.
    const blob = { containername: 'WorkOrderAttachment', path: 'plans/', filename: 'D' };
    const cloud = start({
      records: { WorkOrderAttachment: [{ DocumentId: 'D', ObjectId: 'O1' }] },
      blobs: [{ ...blob, base64Data: 'UERG', mimeType: 'application/pdf' }],
    });
    for (const [email, status] of [
      [ANN, 200],
      [BOB, 404],
    ] as const) {
      const { login, call } = await logIn(cloud, email);
      // The blob is stored under `plans/` and asked for under `/plans`. Both are trimmed to
      // `plans` before they are compared.
      const request = {
        path: 'blob',
        session: login.session?.token,
        body: { ...blob, path: '/plans' },
      } as const;
      expect(await cloud.line(request)).toMatchObject({ status });
      expect(await call('fetch-document', { id: 'D' })).toMatchObject({ status });
    }
  });
});

test('an order is created only once, even if its answer got lost and the device sends it again', async () => {
  const cloud = start();
  const ann = await logIn(cloud);
  const order = {
    title: 'New pump',
    organizationId: 'NORTH',
    startDate: '2024-05-02T08:30:00.000Z',
    endDate: '',
    extensionFieldOne: ['A'],
    workOrderTasks: [{ taskId: 'T9', taskCounter: '0010', title: 'New pump' }],
  };
  // `delay` runs after the request was carried out and before the second connection check. So the
  // order exists, but its answer is lost.
  cloud.delay = () => {
    cloud.offline = true;
  };
  await expect(ann.call('write-work-orders-mobile', order)).rejects.toThrow('no connection');
  cloud.offline = false;
  // If this stayed set, the answer to the second attempt would be lost as well.
  cloud.delay = undefined;

  // `writeOrder` recognises the repeat by the task's key T9, which the device chose, and returns
  // the order that holds this task.
  const answer = await ann.call('write-work-orders-mobile', order);
  const { OrderIds } = answer.data as { OrderIds: string[] };
  // One order was there from the start and one is new. A duplicate would make three.
  expect(cloud.records.list('WorkOrder')).toHaveLength(2);
  expect(await ann.download()).toMatchObject({
    [OrderIds[0] as string]: { Title: 'New pump', ExtensionFieldOne: ['A'] },
    T9: { OrderId: OrderIds[0] },
  });
});

test('a pool order goes to the technician who starts it first', async () => {
  const cloud = start({ records: { WorkOrderSchedulingAssignment: [assigned('O1', '')] } });
  const [ann, bob] = await Promise.all([logIn(cloud), logIn(cloud, BOB)]);
  const take = { wosaId: 'O1-A' };
  // Bob sees the order while it belongs to nobody. He has to download it now to be told later that
  // it is gone.
  expect(await bob.download()).toMatchObject({ O1: { Title: 'Pump' } });
  expect(await ann.call('initialize-pool-order-transactional-data', take)).toMatchObject({ status: 200 });
  // The assignment carries Ann's name by now, so it is no longer free for Bob.
  expect(await bob.call('initialize-pool-order-transactional-data', take)).toMatchObject({ status: 409 });
  expect(await ann.download()).toMatchObject({ O1: { IsPoolOrder: false }, 'O1-A': { UserId: ANN } });
  expect(await bob.download()).toMatchObject({ O1: null, 'O1-A': null });
});

test('an order can only be given to a colleague whom the cloud knows', async () => {
  const ann = await logIn(start());
  const give = (newUser: string) => ann.call('reassign-work-order', { wosaId: 'O1-A', newUser });
  // The refusal comes before anything is written, so Ann still has the assignment and can give it
  // away in the next call.
  expect(await give('bop@example.com')).toMatchObject({ status: 404 });
  expect(await give(BOB)).toMatchObject({ status: 200 });
});

test('all records of a new cloud have the same time, however long it takes to load them', () => {
  let time = 0;
  // The clock moves on with each reading. If it were read once per record, the two users would get
  // different times.
  const { records } = start({ now: () => ++time });
  const times = records.list('User').map(({ ChangeControl }) => ChangeControl?.TimeStamp);
  expect(times).toEqual([times[0], times[0]]);
});
