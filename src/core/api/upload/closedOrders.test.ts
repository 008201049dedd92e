import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { schema } from '~/schema';
import { ADA, type PlainCloud, startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';
import { registerDialogs } from '../../dialogs';
import { store } from '../../store';
import { Api, editRecord, uploadRecords } from '..';

const HOUR = 3_600_000;

let cloud: PlainCloud;
let device: Awaited<ReturnType<typeof startPlainDevice>>;
let told: string[];
/** The orders that the office has closed. */
let closed: Set<string>;
/** Which of their records the cloud refuses, and why. */
let refuses: (poolname: string, key: string) => boolean;
let message: (key: string) => string;
/** Whether the cloud names what it refuses. Otherwise it refuses the whole call. */
let isNaming: boolean;

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(async () => {
  vi.useRealTimers();
  await device.stop();
});

/** Starts with orders that all have the same title. */
async function start(isNamed: boolean) {
  isNaming = isNamed;
  cloud = startPlainCloud();
  for (const OrderId of '123456') {
    cloud.write('WorkOrder', { OrderId, Title: 'Annual maintenance' });
    cloud.write('WorkOrderSchedulingAssignment', {
      WorkOrderSchedulingAssignmentId: `${OrderId}-ada`,
      OrderId,
      UserId: ADA,
    });
  }
  closed = new Set();
  refuses = () => true;
  message = () => 'Closed.';
  const { answer } = cloud;
  cloud.answer = (user, name, payload) => {
    const uploads = name === 'create-update-bo' ? (payload as { poolname: string; key: string }[]) : [];
    const bad = uploads.filter(({ poolname, key }) => closed.has(key[0] ?? '') && refuses(poolname, key));
    const [first] = bad;
    if (!first) return answer(user, name, payload);
    if (!isNaming) {
      cloud.calls.push({ name, payload });
      return { status: 400, message: message(first.key) };
    }
    answer(
      user,
      name,
      uploads.filter(upload => !bad.includes(upload)),
    );
    cloud.calls.push({ name, payload: bad });
    const refused = bad.map(({ poolname, key }) => ({ poolname, key, message: message(key) }));
    return { status: 400, data: { refused } };
  };
  device = await startPlainDevice(cloud);
  told = [];
  registerDialogs({
    showModal: ({ children }) => void told.push(children),
    showAlert: title => void told.push(title),
  });
}

/** What is recorded on each order. */
const records = {
  note: 'Comment',
  list: 'CheckListData',
  photo: 'Attachment',
  picture: 'Attachment',
  report: 'Attachment',
  mail: 'Message',
  end: 'Status',
} as const;

async function work(order: string, pause = HOUR / 12) {
  for (const [id, pool] of Object.entries(records)) {
    vi.setSystemTime(Date.now() + pause);
    const key = `${order} ${id}`;
    await editRecord(pool, key, {
      [schema[pool].key]: key,
      ObjectId: id === 'mail' ? `${order} report` : order,
      WorkOrderSchedulingAssignmentId: `${order}-ada`,
      ...(pool === 'Attachment' && { Data: 'A'.repeat(200_000) }),
    });
  }
}

/** What of an order the cloud doesn't have. */
const findMissing = (order: string) =>
  Object.entries(records).flatMap(([id, pool]) => (cloud.get(pool, `${order} ${id}`) ? [] : id));

async function syncFor(hours: number) {
  for (let i = 0; i < hours; i++) {
    await device.sync();
    vi.setSystemTime(Date.now() + HOUR);
  }
}

const onlyPictures = (pool: string) => pool === 'Attachment';

it.each([
  ['names what it refuses, all', true, () => true, 1],
  ['refuses whole calls, all', false, () => true, 1],
  ['names what it refuses, pictures', true, onlyPictures, 1],
  // It takes one of them for each closed order to find out.
  ['refuses whole calls, pictures', false, onlyPictures, 4],
])(
  'once an order is open again, the sync button sends all of it, though others stay closed (the cloud %s)',
  async (_, isNamed, isRefused, presses) => {
    for (const open of ['2', '4']) {
      await start(isNamed);
      refuses = isRefused;
      for (const order of '1234') {
        device.host.setOnline(false);
        await work(order);
        closed.add(order);
        await editRecord('Comment', `good ${order}`, { ObjectId: 'pump' });
        device.host.setOnline(true);
        await syncFor(8);
      }
      closed.delete(open);
      for (let i = 0; i < presses; i++) await store.dispatch.app.syncApp(true);
      expect([findMissing(open), store.getState().appError.syncError]).toEqual([[], false]);
      if (open === '2') await device.stop();
    }
  },
);

it('refused pictures are sent after new ones, and only one with each upload, until their order is open again', async () => {
  await start(true);
  for (const order of '123') {
    closed.add(order);
    // Some orders take the whole day.
    await work(order, 1.5 * HOUR);
    await device.sync();
  }
  await work('4');
  for (const isWatched of [false, true]) {
    cloud.takeSent();
    await uploadRecords(undefined, false, undefined, isWatched);
    const sent = cloud.takeSent().flatMap(name => (name.startsWith('Attachment') ? name.split(' ')[1] : []));
    expect(sent).toEqual([...(isWatched ? '' : '444'), expect.anything()]);
  }
  closed.delete('3');
  await store.dispatch.app.syncApp(true);
  expect(findMissing('3')).toEqual([]);
});

it('each message tells which order is meant, and comes once, though its text has a time in it', async () => {
  await start(true);
  cloud.write('Comment', { CommentId: '1 theirs', ObjectId: '1' });
  await device.sync();
  for (const order of '12') {
    closed.add(order);
    await work(order);
    if (order === '1') await Api.delete('Comment', '1 theirs');
    for (const time of ['14:32:10', '14:32:11']) {
      message = () => `Closed at ${time}.`;
      await device.sync();
    }
  }
  const lines = ['Comments, Status', 'Images, Smart Form'].map(
    kinds => `Annual maintenance (${kinds}): Closed at 14:32:10.`,
  );
  const inOrder = (line: string) => line.replace('Smart Form, Images', 'Images, Smart Form');
  expect(told.map(inOrder)).toEqual(['1', '2'].flatMap(order => lines.map(line => `${order} - ${line}`)));
  // The deletion was given up.
  expect(await Api.get('Comment', '1 theirs')).toBeDefined();
});

it.each([true, false])(
  'an e-mail whose report is refused leaves no mark, and no logout asks about it (the cloud names it: %s)',
  async isNamed => {
    await start(isNamed);
    refuses = (_, key) => key === '1 report' || (isNamed && key === '1 mail');
    closed.add('1');
    for (let i = 0; i < 4; i++) {
      if (!i) await work('1');
      await editRecord('Comment', `good ${i}`, { ObjectId: 'pump' });
      await syncFor(1);
    }
    expect([store.getState().appError.syncError, findMissing('1')]).toEqual([false, ['report', 'mail']]);
    told = [];
    store.dispatch.app.logoutUser().then(() => told.push('has left'));
    await expect.poll(() => told).toEqual(['has left']);
  },
);

it('whoever knows of a refused report hears nothing of its e-mail', async () => {
  await start(true);
  device.host.setOnline(false);
  for (const order of '12') {
    await work(order);
    closed.add(order);
  }
  device.host.setOnline(true);
  await syncFor(2);
  await editRecord('Message', '2 mail', { Subject: 'Your report' });
  // Once order 1 is open again, the pictures of both pass for new.
  closed.delete('1');
  told = [];
  await store.dispatch.app.syncApp(true);
  expect([findMissing('1'), told]).toEqual([[], []]);
});

it('if the app is closed while it sends an order that is open again, the next sync sends the rest', async () => {
  let isAlive = false;
  for (let writes = 0; !isAlive; writes++) {
    if (writes) await device.stop();
    await start(true);
    for (const order of '12') {
      closed.add(order);
      await work(order);
      await device.sync();
    }
    closed.delete('2');
    device.host.writesLeft = writes;
    await store.dispatch.app.syncApp(true).catch(() => undefined);
    isAlive = device.host.writesLeft > 0;
    await device.start();
    await device.sync();
    expect(findMissing('2')).toEqual([]);
  }
});

it('a logout sends all that the cloud accepts', async () => {
  await start(false);
  device.host.setOnline(false);
  for (const order of '123') await work(order);
  closed.add('2');
  device.host.setOnline(true);
  store.dispatch.app.logoutUser().then(() => told.push('has left'));
  await expect.poll(() => told).not.toEqual([]);
  expect(['1', '3'].flatMap(findMissing)).toEqual([]);
});

it('a record that was refused for a while still arrives before those that may need it', async () => {
  await start(true);
  const { answer } = cloud;
  // A firewall refuses four others of its kind.
  cloud.answer = (user, name, payload) =>
    JSON.stringify(payload ?? '').includes('<script>') ? { status: 403 } : answer(user, name, payload);
  for (const key of '1234') await editRecord('Comment', key, { ObjectId: 'pump', Text: '<script>' });
  await editRecord('Status', 'good', { ObjectId: 'pump' });
  await device.sync();
  closed.add('1');
  await editRecord('Comment', '1 new device', { ObjectId: '1' });
  await device.sync();
  closed.delete('1');
  await editRecord('Comment', '1 its reading', { ObjectId: '1' });
  cloud.takeSent();
  await device.sync();
  expect(cloud.takeSent()).toEqual(['Comment 1 new device', 'Comment 1 its reading']);
});

it.each([
  ['names it, but is sometimes busy', true, ['Part 11 is locked.', 'Busy.', 'Part 12 is locked.']],
  ['refuses whole calls', false, ['Part 11 is locked.', 'Part 12 is locked.']],
])('the user hears once of each refused part (the cloud %s)', async (_, isNamed, reasons) => {
  await start(isNamed);
  closed.add('1');
  for (const part of [11, 12]) await editRecord('ProductConfirmation', `1 ${part}`, { OrderId: '1' });
  for (let i = 0; i < 4; i++) {
    message = key => (isNamed && i % 2 === 0 && key === '1 12' ? 'Busy.' : `Part ${key.slice(2)} is locked.`);
    await editRecord('Comment', `good ${i}`, { ObjectId: 'pump' });
    vi.setSystemTime(Date.now() + HOUR);
    await device.sync();
  }
  const lines = reasons.map(reason => `1 - Annual maintenance (Spare Parts): ${reason}`);
  expect(told.join('\n').split('\n')).toEqual(lines);
});

it.each([true, false])(
  'the user hears once of refused notes, also if the cloud only sometimes names them (at first: %s)',
  async isFirst => {
    await start(isFirst);
    let second = 10;
    message = () => `Closed at 14:32:${second++}.`;
    closed.add('1');
    for (const id of 'ab') await editRecord('Comment', `1 ${id}`, { ObjectId: '1' });
    for (let i = 0; i < 6; i++) {
      isNaming = i % 3 ? !isFirst : isFirst;
      await editRecord('Comment', `good ${i}`, { ObjectId: 'pump' });
      vi.setSystemTime(Date.now() + HOUR);
      await device.sync();
    }
    expect(told).toEqual([expect.stringMatching(/^1 - Annual maintenance \(Comments\): Closed at \S+$/)]);
  },
);

it.each([
  ['one picture', () => true, 1],
  ['one picture of each order of which only these are refused', onlyPictures, 2],
])('a logout sends %s, and all of an order that is open again', async (_, isRefused, pictures) => {
  await start(true);
  refuses = isRefused;
  for (const order of '123') {
    closed.add(order);
    await work(order, 1.5 * HOUR);
    await device.sync();
  }
  closed.delete('3');
  cloud.takeSent();
  told = [];
  store.dispatch.app.logoutUser().then(() => told.push('has left'));
  await expect.poll(() => told).toEqual(['has left']);
  const sent = cloud.takeSent().filter(name => /^Attachment [12]/.test(name));
  expect([sent.length, findMissing('3')]).toEqual([pictures, []]);
});

it.each([
  ['press of the sync button', () => store.dispatch.app.syncApp(true)],
  ['logout', () => store.dispatch.app.logoutUser()],
])('a %s sends the pictures of an open order, though one of its notes stays refused', async (_, send) => {
  await start(true);
  message = key => (key.endsWith('note') ? 'Too long.' : 'Locked.');
  refuses = (pool, key) => onlyPictures(pool) || key.endsWith('note');
  for (const order of '12') {
    closed.add(order);
    await work(order, 1.5 * HOUR);
  }
  await device.sync();
  refuses = (_, key) => key.startsWith('1') || key.endsWith('note');
  await send();
  expect(findMissing('2')).toEqual(['note']);
});

it('of the refused pictures of each request, a press of the sync button sends one', async () => {
  await start(true);
  for (const request of '12') {
    closed.add(request);
    for (const id of 'abc')
      await editRecord('Attachment', `${request} ${id}`, { ObjectId: request, ObjectType: 'Ticket' });
  }
  await device.sync();
  cloud.takeSent();
  await store.dispatch.app.syncApp(true);
  expect(cloud.takeSent().map(name => name.split(' ')[1])).toEqual(['1', '2']);
});

it('new orders only wait for refused records that something new may need', async () => {
  await start(true);
  for (const order of '12') {
    closed.add(order);
    await work(order);
  }
  await device.sync();
  const { recordsOf } = cloud;
  let early: string[] | undefined;
  cloud.recordsOf = user => {
    early ??= cloud.takeSent();
    return recordsOf(user);
  };
  for (const [order, sent] of [
    ['', []],
    ['3', ['Comment 3 new']],
    ['2', ['Comment 2 note', 'Status 2 end', 'Comment 2 new']],
  ] as const) {
    if (order)
      await editRecord('Comment', `${order} new`, { WorkOrderSchedulingAssignmentId: `${order}-ada` });
    cloud.takeSent();
    early = undefined;
    await store.dispatch.app.syncApp(true);
    expect(early).toEqual(sent);
  }
});
