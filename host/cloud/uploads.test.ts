import { describe, expect, test } from 'vitest';
import type { PoolName } from '~/schema';
import { ANN, assigned, BOB, logIn, person, stamp, startCloud as start } from '~tests/cloud';

const stored = (cloud: ReturnType<typeof start>, pool: 'WorkOrder' | 'Comment', key: string) =>
  cloud.records.get(pool, key) as Record<string, unknown>;

describe('what a device uploads', () => {
  test("is stored as the back end's own and comes back as such, also when it was deleted", async () => {
    const cloud = start();
    const ann = await logIn(cloud);
    const comment = { CommentId: 'C', ObjectId: 'O1', CloudStatusControl: { SentToBackend: '' } };
    for (const Deleted of ['', 'X']) {
      const ChangeControl = { ...stamp(ANN), Deleted };
      expect(await ann.upload('Comment', 'C', { ...comment, ChangeControl })).toMatchObject({ status: 200 });
      const expected = { ...comment, ChangeControl: { ...ChangeControl, Source: 'BAC' } };
      expect(await ann.download()).toMatchObject({ C: expected });
    }
  });

  test('an edited copy changes its order and is removed; a repeated upload undoes nothing', async () => {
    const cloud = start({ records: { WorkOrder: [{ OrderId: 'O1', Title: 'Pump', Department: 'D' }] } });
    const ann = await logIn(cloud);
    const copy = { OrderId: 'O1', Title: 'Pump leaks', ChangeControl: stamp(ANN) };
    await ann.upload('WorkOrder', '_O1', copy);
    expect(await ann.download()).toMatchObject({ O1: { Title: 'Pump leaks', Department: 'D' }, _O1: null });

    cloud.records.put('WorkOrder', { OrderId: 'O1', Title: 'Pump runs dry' });
    await ann.upload('WorkOrder', '_O1', copy);
    expect(await ann.download()).toMatchObject({ O1: { Title: 'Pump runs dry' }, _O1: null });
  });

  test('a new order goes only to its author until its assignment has arrived', async () => {
    const cloud = start();
    const [ann, bob] = await Promise.all([logIn(cloud), logIn(cloud, BOB)]);
    await ann.upload('WorkOrder', 'O2', { OrderId: 'O2', ChangeControl: stamp(ANN) });
    expect(await ann.download()).toMatchObject({ O2: { OrderId: 'O2' } });
    expect(await bob.download()).not.toHaveProperty('O2');
  });

  test('a new order arrives with its status, also beside changes of other orders', async () => {
    const cloud = start();
    const ann = await logIn(cloud);
    const statusOf = (order: string, MobileStatus: string) => {
      const id = `${order}-A`;
      return ['Status', id, { ObjectId: id, WorkOrderSchedulingAssignmentId: id, MobileStatus }] as const;
    };
    const records = [
      statusOf('O1', 'PAUSED'),
      ['WorkOrder', 'O2', { OrderId: 'O2' }],
      ['WorkOrderSchedulingAssignment', 'O2-A', assigned('O2', ANN)],
      statusOf('O2', 'IN_PROGRESS'),
    ] as const;
    const entries = records.map(([poolname, key, record]) => ({
      poolname,
      key,
      data: JSON.stringify({ ...record, ChangeControl: stamp(ANN) }),
    }));
    expect(await ann.call('create-update-bo', entries)).toMatchObject({ status: 200 });
    expect(cloud.records.get('Status', 'O2-A')).toMatchObject({ MobileStatus: 'IN_PROGRESS' });
  });

  test('a comment that a colleague corrects keeps its author, and has the later correction', async () => {
    const records = {
      WorkOrderSchedulingAssignment: [{ ...assigned('O1', ANN), AdditionalUserIds: [BOB] }],
    };
    const cloud = start({ records });
    const correct = async (email: string, Text: string, TimeStamp: number) =>
      (await logIn(cloud, email)).upload('Comment', 'C', {
        CommentId: 'C',
        ObjectId: 'O1',
        Text,
        ChangeControl: { ...stamp(email), TimeStamp },
      });
    await correct(ANN, 'Leeks', 1);
    await correct(BOB, 'Leaks', 3);
    await correct(BOB, 'Leaches', 2);
    expect(stored(cloud, 'Comment', 'C')).toMatchObject({ Text: 'Leaks', ChangeControl: { UserId: ANN } });
  });

  test("can't take another record's id", async () => {
    const cloud = start({ records: { WorkOrder: [{ OrderId: 'O1' }] } });
    const ann = await logIn(cloud);
    await ann.upload('Comment', 'C', { CommentId: 'D', ObjectId: 'O1' });
    await ann.upload('WorkOrder', '_O1', { OrderId: 'O2' });
    expect(await ann.download()).toMatchObject({ C: { CommentId: 'C' }, O1: { OrderId: 'O1' } });
  });

  test('an e-mail is refused together with its report', async () => {
    const cloud = start();
    cloud.refuse.R1 = 422;
    const ann = await logIn(cloud);
    const pairs = ['R1', 'R2'].flatMap(id => [
      ['Attachment', id, { DocumentId: id }] as const,
      ['Message', `${id} mail`, { MessageId: `${id} mail`, ObjectId: id, ObjectType: 'Attachment' }] as const,
    ]);
    const entries = pairs.map(([poolname, key, record]) => ({
      poolname,
      key,
      data: JSON.stringify({ ...record, ChangeControl: stamp(ANN) }),
    }));
    expect(await ann.call('create-update-bo', entries)).toMatchObject({
      data: { refused: [{ key: 'R1' }, { key: 'R1 mail' }] },
    });
    expect(['R1 mail', 'R2 mail'].map(key => Boolean(cloud.records.get('Message', key)))).toEqual([
      false,
      true,
    ]);
  });

  test('the answer names a refused record, and the others are stored', async () => {
    const cloud = start();
    cloud.refuse.C1 = 422;
    const ann = await logIn(cloud);
    const entries = ['C1', 'C2'].map(key => ({ key, poolname: 'Comment', data: '{"ObjectId":"O1"}' }));
    const answer = await ann.call('create-update-bo', [...entries, { ...entries[1], poolname: 'User' }]);
    expect(answer).toMatchObject({ status: 422, data: { refused: [{ key: 'C1' }, { poolname: 'User' }] } });
    expect([stored(cloud, 'Comment', 'C1'), stored(cloud, 'Comment', 'C2')]).toEqual([
      undefined,
      expect.objectContaining({ ObjectId: 'O1' }),
    ]);
  });
});

describe('newer changes stay', () => {
  const order = { OrderId: 'O1', Title: 'Pump', Description: 'Leaks' };
  const assignment = { ...assigned('O1', ANN), TaskIds: ['T1', 'T2'] };

  /** Ann's device at eight o'clock, after a download. `at` sets the time for the next changes by the office. */
  async function startDay() {
    let hour = 8;
    const cloud = start({
      now: () => hour,
      records: { WorkOrder: [order], WorkOrderSchedulingAssignment: [assignment] },
    });
    const ann = await logIn(cloud);
    await ann.download();
    return {
      cloud,
      ann,
      at: (next: number) => {
        hour = next;
      },
      write: (
        pool: PoolName,
        key: string,
        record: object,
        TimeStamp: number,
        Deleted = '',
        marks = ann.marks(),
      ) => ann.upload(pool, key, { ...record, ChangeControl: { ...stamp(ANN), TimeStamp, Deleted } }, marks),
      order: () => cloud.records.get('WorkOrder', 'O1'),
    };
  }

  test('when an upload that was given up arrives after newer ones', async () => {
    const { cloud, write } = await startDay();
    const comment = { CommentId: 'C', ObjectId: 'O1' };
    await write('Comment', 'C', comment, 10, 'X');
    expect(await write('Comment', 'C', comment, 9)).toMatchObject({ status: 200 });
    expect(cloud.records.get('Comment', 'C')?.ChangeControl).toMatchObject({ Deleted: 'X' });
  });

  test('when other fields of an order were edited', async () => {
    const { cloud, ann, at, write, order: now } = await startDay();
    at(9);
    cloud.records.put('WorkOrder', { ...order, Title: 'Pump 2' });
    await write('WorkOrder', '_O1', { ...order, Description: 'Drips' }, 10);
    expect(now()).toMatchObject({ Title: 'Pump 2', Description: 'Drips' });

    // The next edit starts from the copy that is still on the device.
    at(11);
    cloud.records.put('WorkOrder', { ...order, Title: 'Pump 3', Description: 'Runs dry' });
    await write('WorkOrder', '_O1', { ...order, Description: 'Drips', Priority: 'HIGH' }, 12);
    expect(now()).toMatchObject({ Title: 'Pump 3', Description: 'Runs dry', Priority: 'HIGH' });

    // The device may have downloaded a newer version since the edit.
    at(14);
    const marks = ann.marks();
    await ann.download();
    await write('WorkOrder', '_O1', { ...order, Priority: 'LOW' }, 13, '', marks);
    expect(now()).toMatchObject({ Title: 'Pump 3', Priority: 'LOW' });

    // Putting back an old value is an edit like any other.
    at(15);
    await ann.download();
    await write('WorkOrder', '_O1', { ...now(), Title: 'Pump' }, 16);
    expect(now()).toMatchObject({ Title: 'Pump', Priority: 'LOW' });
  });

  test('when a task was added to an assignment that went to a colleague', async () => {
    const { cloud, ann, at, write } = await startDay();
    at(9);
    cloud.records.put('WorkOrderSchedulingAssignment', { ...assignment, UserId: BOB, TaskIds: ['T1'] });
    await write('WorkOrderSchedulingAssignment', 'O1-A', { ...assignment, TaskIds: ['T1', 'T2', 'T9'] }, 10);
    const held = cloud.records.get('WorkOrderSchedulingAssignment', 'O1-A');
    expect(held).toMatchObject({ UserId: BOB, TaskIds: ['T1', 'T9'] });
    expect(await ann.download()).toMatchObject({ O1: null, 'O1-A': null });
  });

  test('when the office has approved a time that is edited or deleted later', async () => {
    const { cloud, write } = await startDay();
    const time = { TimeConfirmationId: 'T', OrderId: 'O1', Duration: '60' };
    await write('TimeConfirmation', 'T', time, 9);
    const approved = { ...time, ChangeControl: { ...stamp(ANN), Status: 'APPROVED' } };
    cloud.records.put('TimeConfirmation', approved);
    for (const Deleted of ['', 'X']) {
      const answer = await write('TimeConfirmation', 'T', { ...time, Duration: '90' }, 10, Deleted);
      const message = 'The office has already closed this time.';
      expect(answer).toMatchObject({ status: 422, data: { refused: [{ message, isOver: true }] } });
    }
    expect(cloud.records.get('TimeConfirmation', 'T')).toMatchObject(approved);
  });

  test.each<[PoolName, string, string]>([
    ['WorkOrder', '_O1', 'O1'],
    ['WorkOrderSchedulingAssignment', 'O1-A', 'O1-A'],
  ])('when the office has deleted a %s, which an edit would create anew', async (pool, key, ownKey) => {
    const { cloud, write } = await startDay();
    cloud.records.remove(pool, ownKey);
    expect(await write(pool, key, { OrderId: 'O1' }, 10)).toMatchObject({
      status: 422,
      message: 'This has been deleted.',
    });
    expect(cloud.records.list(pool)).toEqual([]);
  });

  test('when a device deletes an order, unless it has made it', async () => {
    const { cloud, write } = await startDay();
    await write('WorkOrder', 'O2', { OrderId: 'O2' }, 9);
    for (const OrderId of ['O1', 'O2']) await write('WorkOrder', OrderId, { OrderId }, 10, 'X');
    const deleted = cloud.records.list('WorkOrder').map(({ ChangeControl }) => ChangeControl?.Deleted);
    expect(deleted).toEqual(['', 'X']);
  });
});

describe('a smart form whose order has gone to a colleague', () => {
  const CARA = 'cara@example.com';
  const answer = (QuestionId: string, value: string, ValuesTimeStamp: number) => ({
    QuestionId,
    Values: [value],
    ValuesTimeStamp,
  });
  const picture = { ObjectType: 'SmartFormData', WorkOrderSchedulingAssignmentId: 'O1-A' };

  /** These had the order before Bob, who has submitted its form. Cara has another order. */
  async function submitForm(...before: object[]) {
    const cloud = start({
      records: {
        User: [person(ANN), person(BOB), person(CARA)],
        WorkOrderSchedulingAssignment: [assigned('O2', CARA)],
      },
      users: { [ANN]: 'secret', [BOB]: 'secret', [CARA]: 'secret' },
    });
    for (const assignment of [...before, assigned('O1', BOB)])
      cloud.records.put('WorkOrderSchedulingAssignment', assignment);
    const write = async (email: string) => {
      const device = await logIn(cloud, email);
      return (pool: 'SmartFormData' | 'Attachment', TimeStamp: number, record: object, Deleted = '') => {
        const ChangeControl = { ...stamp(email), TimeStamp, Deleted };
        return device.upload(pool, 'R', { OrderId: 'O1', ...record, ChangeControl });
      };
    };
    const bob = await write(BOB);
    const Answers = [answer('A', 'Bob', 2), answer('B', 'Bob', 5), answer('C', 'Bob', 2)];
    await bob('SmartFormData', 5, { Status: 'COMPLETED', Answers });
    await bob('Attachment', 5, { ...picture, Description: 'Bob' });
    return { cloud, ann: await write(ANN), cara: await write(CARA) };
  }

  test.each([
    ['had the order', [assigned('O1', ANN)]],
    ['had it before somebody else', [assigned('O1', ANN), assigned('O1', CARA)]],
    ['helped', [{ ...assigned('O1', CARA), AdditionalUserIds: [ANN] }]],
    [
      'had another part of it',
      [ANN, CARA].map(user => ({ ...assigned('O1', user), WorkOrderSchedulingAssignmentId: 'P' })),
    ],
  ])('gets what a user who %s has entered offline, unless Bob has changed it later', async (_, before) => {
    const { cloud, ann } = await submitForm(...before);
    const Status = 'IN_PROGRESS';
    const Answers = [answer('A', 'Ann', 3), answer('B', 'Ann', 3), answer('D', 'Ann', 3)];
    const sent = [
      await ann('SmartFormData', 3, { Status, Answers }),
      await ann('SmartFormData', 4, { Status, Answers: [...Answers, answer('E', 'Ann', 4)] }),
      await ann('Attachment', 4, { ...picture, Description: 'Ann' }),
    ];
    const form = cloud.records.get('SmartFormData', 'R');
    const found = form?.Answers?.map(({ QuestionId, Values }) => `${QuestionId} ${Values}`);
    expect(found?.sort()).toEqual(['A Ann', 'B Bob', 'C Bob', 'D Ann', 'E Ann']);
    expect(form?.Status).toBe('COMPLETED');
    expect(cloud.records.get('Attachment', 'R')).toMatchObject({ Description: 'Bob' });
    sent.push(await ann('Attachment', 6, { ...picture, Description: 'Ann' }));
    expect(cloud.records.get('Attachment', 'R')).toMatchObject({ Description: 'Ann' });
    expect(sent.map(({ status }) => status)).toEqual([200, 200, 200, 200]);
  });

  test('takes nothing from others, whatever order they name, and no deletion', async () => {
    const { cloud, ann, cara } = await submitForm(assigned('O1', ANN));
    const before = cloud.records.changes();
    const own = { OrderId: 'O2', WorkOrderSchedulingAssignmentId: 'O2-A', Answers: [answer('A', 'Cara', 9)] };
    const answers = [
      await cara('SmartFormData', 9, { ...own, OrderId: 'O1' }),
      await cara('SmartFormData', 9, own),
      await cara('Attachment', 9, { ...picture, ...own }),
      await ann('SmartFormData', 9, { Answers: [] }, 'X'),
    ];
    const message = 'This was given to somebody else.';
    expect(answers).toMatchObject(answers.map(() => ({ status: 422, message })));
    expect(cloud.records.changes()).toBe(before);
  });
});

describe('with two devices of one user', () => {
  /** Uploads a change of Ann's, made at that time. */
  const send = (
    device: Awaited<ReturnType<typeof logIn>>,
    pool: PoolName,
    record: object,
    TimeStamp: number,
  ) =>
    device.upload(pool, pool === 'WorkOrder' ? '_O1' : 'R', {
      ...record,
      ChangeControl: { ...stamp(ANN), TimeStamp },
    });

  test.each<[PoolName, object, object, object, object]>([
    [
      'WorkOrder',
      { OrderId: 'O1', Title: 'Pump', Description: 'Leaks' },
      { Title: 'Pump 2' },
      { Description: 'Drips' },
      { Title: 'Pump 2', Description: 'Drips' },
    ],
    [
      'CheckListData',
      { OrderId: 'O1', Answers: { A: { Value: '1' } } },
      { Answers: { A: { Value: '1' }, B: { Value: '2' } }, Tickets: [{ TicketId: 'B' }] },
      { Answers: { A: { Value: '3' }, C: { Value: '4' } }, Tickets: [{ TicketId: 'C' }] },
      {
        Answers: { A: { Value: '3' }, B: { Value: '2' }, C: { Value: '4' } },
        Tickets: [{ TicketId: 'C' }, { TicketId: 'B' }],
      },
    ],
    [
      'SmartFormData',
      { OrderId: 'O1', Answers: [{ QuestionId: 'A', Values: ['1'] }] },
      { Answers: [{ QuestionId: 'B', Values: ['2'] }], Tickets: [{ TicketId: 'B' }] },
      {
        Answers: [
          { QuestionId: 'A', Values: ['1'] },
          { QuestionId: 'C', Values: ['3'] },
        ],
        Tickets: [{ TicketId: 'C' }],
      },
      {
        Answers: [
          { QuestionId: 'B', Values: ['2'] },
          { QuestionId: 'C', Values: ['3'] },
        ],
        Tickets: [{ TicketId: 'C' }, { TicketId: 'B' }],
      },
    ],
  ])('a %s has the changes of both, in whichever order they arrive', async (pool, first, one, two, both) => {
    for (const times of [
      [3, 2],
      [2, 3],
    ] as const) {
      const cloud = start();
      const [phone, tablet] = [await logIn(cloud), await logIn(cloud)];
      await send(phone, pool, first, 1);
      await Promise.all([phone.download(), tablet.download()]);
      await send(phone, pool, { ...first, ...one }, times[0]);
      await send(tablet, pool, { ...first, ...two }, times[1]);
      expect(await phone.download()).toMatchObject({ [pool === 'WorkOrder' ? 'O1' : 'R']: both });
    }
  });

  test('a smart form that both have begun keeps the answers of each, and stays submitted', async () => {
    const cloud = start();
    const form = (Status: string, ...values: string[]) => ({
      OrderId: 'O1',
      Status,
      Answers: values.map((value, id) => ({
        QuestionId: String(id),
        Values: value ? [value] : [],
        Comment: '',
      })),
    });
    await send(await logIn(cloud), 'SmartFormData', form('COMPLETED', 'Good', ''), 2);
    await send(await logIn(cloud), 'SmartFormData', form('IN_PROGRESS', '', '80'), 3);
    expect(cloud.records.get('SmartFormData', 'R')).toMatchObject(form('COMPLETED', 'Good', '80'));
  });

  test('notes about a meter are joined, and removed ones stay away', async () => {
    const notes = (...ids: string[]) => ({ Hints: ids.map(HintId => ({ HintId })) });
    let time = Date.now();
    const records = { Asset: [{ AssetId: 'A', Metering: notes('old') }] };
    // On a fast machine a download and the next upload can have the same millisecond.
    const cloud = start({ now: () => time++, records });
    const update = (...ids: string[]) => ({
      OrderId: 'O1',
      AssetId: 'A',
      ObjectId: 'A',
      ObjectType: 'Asset',
      UpdatedFields: [{ Key: 'Metering', Value: notes(...ids) }],
    });
    const [phone, tablet] = [await logIn(cloud), await logIn(cloud)];
    await Promise.all([phone.download(), tablet.download()]);
    await send(phone, 'AssetUpdate', update('dog', 'old'), 2);
    await send(tablet, 'AssetUpdate', update('key'), 3);
    expect(cloud.records.get('Asset', 'A')?.Metering).toEqual(notes('key', 'dog'));
    await send(phone, 'AssetUpdate', update(), 4);
    expect(cloud.records.get('Asset', 'A')?.Metering).toEqual(notes('key'));
  });

  test('a note that a colleague has added stays, also if the device has heard of it before it could send its own', async () => {
    const notes = (...ids: string[]) => ({ Hints: ids.map(HintId => ({ HintId })) });
    const cloud = start({ records: { Asset: [{ AssetId: 'A', Metering: notes('old') }] } });
    const phone = await logIn(cloud);
    await phone.download();
    const marks = phone.marks();
    cloud.records.put('Asset', { AssetId: 'A', Metering: notes('dog', 'old') });
    await phone.download();
    const change = {
      OrderId: 'O1',
      AssetId: 'A',
      ObjectId: 'A',
      ObjectType: 'Asset',
      UpdatedFields: [{ Key: 'Metering', Value: notes('key') }],
    };
    await phone.upload('AssetUpdate', 'R', { ...change, ChangeControl: stamp(ANN) }, marks);
    expect(cloud.records.get('Asset', 'A')?.Metering).toEqual(notes('key', 'dog'));
  });

  test("a change of an asset doesn't repeat what the other one has changed before", async () => {
    const cloud = start({ records: { Asset: [{ AssetId: 'A', AssetStatusId: 'ON' }] } });
    const update = (Key: string, Value: string) => ({
      OrderId: 'O1',
      AssetId: 'A',
      ObjectId: 'A',
      ObjectType: 'Asset',
      UpdatedFields: [{ Key, Value }],
    });
    await send(await logIn(cloud), 'AssetUpdate', update('AssetStatusId', 'OFF'), 2);
    expect(cloud.records.get('Asset', 'A')).toMatchObject({ AssetStatusId: 'OFF' });
    cloud.records.put('Asset', { AssetId: 'A', AssetStatusId: 'REPAIRED' });
    await send(await logIn(cloud), 'AssetUpdate', update('Description', 'Loud'), 3);
    expect(cloud.records.get('Asset', 'A')).toMatchObject({ AssetStatusId: 'REPAIRED', Description: 'Loud' });
  });

  test('an order that was finished on one stays so when the other pauses it', async () => {
    const statuses = [
      ['FINISHED', 2],
      ['PAUSED', 3],
    ] as const;
    for (const order of [statuses, statuses.toReversed()]) {
      const cloud = start();
      for (const [MobileStatus, time] of order) {
        const status = { WorkOrderSchedulingAssignmentId: 'R', MobileStatus };
        await send(await logIn(cloud), 'Status', status, time);
      }
      expect(cloud.records.get('Status', 'R')?.MobileStatus).toBe('FINISHED');
    }
  });

  test('a time has the later change, even if that arrives first', async () => {
    const cloud = start();
    const [phone, tablet] = [await logIn(cloud), await logIn(cloud)];
    await send(phone, 'TimeConfirmation', { OrderId: 'O1', Duration: '60' }, 3);
    await send(tablet, 'TimeConfirmation', { OrderId: 'O1', Duration: '30' }, 2);
    expect(await tablet.download()).toMatchObject({ R: { Duration: '60' } });
  });
});

describe('a split order', () => {
  const part = (id: string, user: string) => ({
    ...assigned('O1', user),
    WorkOrderSchedulingAssignmentId: id,
    GroupId: 'G',
    IsSplit: true,
    TaskIds: [`${id}-T`],
  });
  const startSplit = async () => {
    let minute = 0;
    const cloud = start({
      now: () => minute * 60_000,
      records: { WorkOrderSchedulingAssignment: [part('P1', ANN), part('P2', BOB)] },
    });
    const [ann, bob] = [await logIn(cloud), await logIn(cloud, BOB)];
    const ask = (who: typeof ann, wosaId: string) => who.call('start-split-wosa', { wosaId, groupId: 'G' });
    const report = (MobileStatus: string) =>
      ann.upload('Status', 'P1', { StatusId: 'P1', ObjectId: 'P1', MobileStatus, ChangeControl: stamp(ANN) });
    return { cloud, ann, bob, ask, report, wait: (minutes: number) => (minute += minutes) };
  };

  test('is begun by one technician at a time', async () => {
    const { ann, bob, ask, report, wait } = await startSplit();
    expect(await ask(ann, 'P1')).toMatchObject({ status: 200 });
    expect(await ask(bob, 'P2')).toMatchObject({ status: 409 });
    expect(await ask(ann, 'P1')).toMatchObject({ status: 200 });
    await report('IN_PROGRESS');
    wait(60);
    expect(await ask(bob, 'P2')).toMatchObject({ status: 409 });
    await report('PAUSED');
    expect(await ask(bob, 'P2')).toMatchObject({ status: 200 });
    // Bob never begins.
    wait(60);
    expect(await ask(ann, 'P1')).toMatchObject({ status: 200 });
  });

  test('can be begun if the office has moved the part in work to somebody else', async () => {
    const { cloud, ann, bob, ask, report } = await startSplit();
    const moved = part('P1', 'cara@example.com');
    await ask(ann, 'P1');
    // The status with which Ann begins may arrive later, or be refused.
    cloud.records.put('WorkOrderSchedulingAssignment', moved);
    expect(await ask(bob, 'P2')).toMatchObject({ status: 200 });
    cloud.records.put('WorkOrderSchedulingAssignment', part('P1', ANN));
    await report('IN_PROGRESS');
    cloud.records.put('WorkOrderSchedulingAssignment', { ...moved, AdditionalUserIds: [ANN] });
    expect(await ask(bob, 'P2')).toMatchObject({ status: 409 });
    cloud.records.put('WorkOrderSchedulingAssignment', moved);
    expect(await ask(bob, 'P2')).toMatchObject({ status: 200 });
  });

  test('is finished for everybody', async () => {
    const { cloud, report } = await startSplit();
    await report('FINISHED');
    const ofBob = { MobileStatus: 'FINISHED', WorkOrderSchedulingAssignmentId: 'P2' };
    expect(cloud.records.get('Status', 'P2')).toMatchObject({ ...ofBob, ObjectId: 'P2' });
    expect(cloud.records.get('Status', 'P2-T')).toMatchObject({ ...ofBob, ObjectType: 'WorkOrderTask' });
  });
});

describe('permissions', () => {
  const rejected = { StatusId: 'O1-A', ObjectId: 'O1-A', MobileStatus: 'REJECTED' };
  const upload = (poolname: string, key: string, record: object) =>
    ['create-update-bo', [{ key, poolname, data: JSON.stringify(record) }]] as const;

  test.each([
    ['reassign an order', 'reassign', ['reassign-work-order', { wosaId: 'O1-A', newUser: BOB }]],
    ['create an order', 'create', ['write-work-orders-mobile', { workOrderTasks: [] }]],
    ['upload a new order', 'create', upload('WorkOrder', 'O9', { OrderId: 'O9' })],
    [
      'take over an order with a new assignment',
      'create',
      upload('WorkOrderSchedulingAssignment', 'N', assigned('O2', BOB)),
    ],
    [
      'take over an order as its helper',
      'Somebody else has taken',
      ['initialize-pool-order-transactional-data', { wosaId: 'O1-A' }],
    ],
    ["finish a colleague's order", 'somebody else', upload('Status', 'O2-A', { MobileStatus: 'FINISHED' })],
    ['reject an order', 'reject', upload('Status', 'O1-A', rejected)],
    [
      "write in a colleague's name",
      'Somebody else',
      upload('Comment', 'N', { ObjectId: 'O1', ChangeControl: stamp(ANN) }),
    ],
    ['change a comment on an unseen order', 'somebody else', upload('Comment', 'C', { Text: 'Mine' })],
    ['change the settings', 'Only the office', upload('MobileSettings', 'S', {})],
  ] as const)(
    'without the right to it a user cannot %s, and the answer says why',
    async (_, reason, [name, payload]) => {
      const cloud = start({
        records: {
          User: [person(ANN), person(BOB, 'APPRENTICE')],
          WorkOrder: [{ OrderId: 'O1' }, { OrderId: 'O2' }],
          WorkOrderSchedulingAssignment: [
            { ...assigned('O1', ANN), AdditionalUserIds: [BOB] },
            assigned('O2', ANN),
          ],
          Comment: [{ CommentId: 'C', ObjectId: 'O2' }],
        },
      });
      const bob = await logIn(cloud, BOB);
      const before = cloud.records.changes();
      const { status, message, data } = await bob.call(name, payload);
      expect(status).toBeGreaterThanOrEqual(403);
      expect(message).toContain(reason);
      if (name === 'create-update-bo')
        expect(data).toMatchObject({ refused: [{ key: payload[0].key, message }] });
      expect(cloud.records.changes()).toBe(before);
    },
  );

  test('booking time needs none, even on an order that was taken away', async () => {
    const cloud = start({ records: { User: [person(ANN), person(BOB, 'APPRENTICE')] } });
    const bob = await logIn(cloud, BOB);
    const time = { TimeConfirmationId: 'N', OrderId: 'O1', ChangeControl: stamp(BOB) };
    expect(await bob.call(...upload('TimeConfirmation', 'N', time))).toMatchObject({ status: 200 });
  });
});

test("a technician's change to an asset can't name another asset", async () => {
  const cloud = start({ records: { Asset: [{ AssetId: 'P1' }, { AssetId: 'P2', Title: 'Valve' }] } });
  const UpdatedFields = [
    { Key: 'AssetId', Value: 'P2' },
    { Key: 'Description', Value: 'Leaks' },
  ];
  const change = { AssetId: 'P1', ObjectId: 'P1', ObjectType: 'Asset', UpdatedFields };
  await (await logIn(cloud)).upload('AssetUpdate', 'U', { ...change, ChangeControl: stamp(ANN) });
  expect(cloud.records.list('Asset')).toMatchObject([
    { AssetId: 'P1', Description: 'Leaks' },
    { AssetId: 'P2', Title: 'Valve' },
  ]);
});
