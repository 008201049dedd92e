import { afterEach, expect, it, vi } from 'vitest';
import { hasUnsentRecords } from '~/device/account';
import { selectOrder } from '~/models/orders/orders';
import { type PlainCloud, startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';
import { registerDialogs } from '../../dialogs';
import { GlobalContext } from '../../globalContext';
import { store } from '../../store';
import { Api, editRecord, uploadRecords } from '..';

let cloud: PlainCloud;
let device: Awaited<ReturnType<typeof startPlainDevice>>;
let told: string[];
afterEach(async () => {
  vi.useRealTimers();
  await device.stop();
});

async function start() {
  cloud = startPlainCloud({ Comment: [{ CommentId: 'theirs', ObjectId: 'pump' }] });
  device = await startPlainDevice(cloud);
  device.openOrder();
  told = [];
  registerDialogs({ showModal: ({ children }) => void told.push(children) });
}

const write = (id: string | number, Text = 'Old seal') =>
  editRecord('Comment', `${id}`, { CommentId: `${id}`, ObjectId: 'pump', Text });
async function writeNotes(count: number) {
  for (let i = 0; i < count; i++) await write(i);
}
const hasMark = () => store.getState().appError.syncError;
const line = (kinds: string) => `pump - Mend the pump (${kinds}): Not accepted.`;

/** How many of these notes the cloud has. */
const countNotes = (count: number) =>
  Array.from({ length: count }, (_, i) => cloud.get('Comment', `${i}`)).filter(Boolean).length;

/** Edits the order and deletes a note. If the cloud refuses that, no screen shows it. */
async function editAndDelete() {
  await store.dispatch.orders.editOrder({ Description: 'Mine' });
  await Api.delete('Comment', 'theirs');
}
const readEdits = () => [
  cloud.get('WorkOrder', 'pump')?.Description,
  selectOrder(store.getState()).Description,
  Boolean(cloud.get('Comment', 'theirs')),
];

it.each([
  [0, 400],
  [4, 500],
  [7, 200],
  [11, 422],
])(
  'a refused record holds up no others, and the user hears of it once (%i, status %i)',
  async (place, status) => {
    await start();
    await writeNotes(12);
    cloud.refusalStatus = status;
    cloud.refused.add(`${place}`);
    await device.sync();
    expect([countNotes(12), told, hasMark()]).toEqual([11, [line('Comments')], false]);
    cloud.takeSent();
    await device.sync();
    await device.start();
    await device.sync();
    expect(new Set(cloud.takeSent())).toEqual(new Set([`Comment ${place}`]));
    expect([told.length, hasMark(), await hasUnsentRecords()]).toEqual([1, false, true]);

    await write(place, 'New seal');
    await device.sync();
    expect(told).toEqual([line('Comments'), line('Comments')]);
    cloud.refused.clear();
    await device.sync();
    expect([countNotes(12), told.length, await hasUnsentRecords()]).toEqual([12, 2, false]);
  },
);

it('takes none of the refused records for accepted if the cloud answers for each of them', async () => {
  await start();
  await writeNotes(3);
  const refuse = (key: string) => ({ refused: [{ poolname: 'Comment', key }] });
  cloud.answer = () => ({ status: 200, data: { 1: refuse('1'), 2: refuse('2') } });
  const { accepted } = await uploadRecords();
  expect(accepted.map(({ key }) => key)).toEqual(['0']);
});

it('sends records again after those that they need, also if these were refused before', async () => {
  await start();
  await writeNotes(11);
  cloud.refused.add('3');
  const { answer } = cloud;
  cloud.answer = (user, name, payload) => {
    const isEarly = (id: string, needed: string) =>
      JSON.stringify(payload).includes(`"${id}"`) && !cloud.get('Comment', needed);
    return isEarly('10', '0') || isEarly('reply', '3')
      ? { status: 400, message: 'Not yet.' }
      : answer(user, name, payload);
  };
  await device.sync();
  expect([countNotes(11), told]).toEqual([10, [line('Comments')]]);
  cloud.refused.clear();
  await write('reply');
  await device.sync();
  expect([countNotes(11), Boolean(cloud.get('Comment', 'reply')), told.length]).toEqual([11, true, 1]);
});

it('sends only refused records by themselves, until the user corrects them', async () => {
  await start();
  await writeNotes(12);
  cloud.refused.add('3').add('11');
  await uploadRecords();
  const countSent = async () => {
    cloud.calls.length = 0;
    await uploadRecords();
    return cloud.calls.map(({ payload }) => (payload as unknown[]).length);
  };
  for (let i = 20; i < 35; i++) await write(i);
  // The two go together in one request, and then each alone.
  expect(await countSent()).toEqual([10, 5, 1, 1, 1, 1]);
  cloud.refused.delete('3');
  for (const id of [3, 'a']) await write(id, 'New seal');
  expect(await countSent()).toEqual([2, 1]);
});

it('good records get through at last, even if bad ones come first and are in each call', async () => {
  await start();
  await writeNotes(40);
  for (const bad of [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 14, 24, 34]) cloud.refused.add(`${bad}`);
  for (let i = 0; i < 2; i++) await device.sync();
  // They are found in two uploads.
  expect([countNotes(40), new Set(told), hasMark()]).toEqual([27, new Set([line('Comments')]), false]);
});

it.each([400, 404, 500, 429, 503])(
  'a cloud that answers %i to everything for a while gets few calls, and nobody hears of it',
  async status => {
    await start();
    device.host.setOnline(false);
    await editAndDelete();
    await writeNotes(58);
    device.host.setOnline(true);
    Object.assign(cloud, { refusesAll: true, refusalStatus: status });
    for (let i = 0; i < 3; i++) {
      cloud.calls.length = 0;
      expect(await uploadRecords()).toMatchObject({ worked: false, isAnswered: false });
      // Each of the 60 records may go once with others, and once in a call of its own.
      expect(cloud.calls.length).toBeLessThanOrEqual(75);
    }
    cloud.refusesAll = false;
    await device.sync();
    expect([countNotes(58), told, hasMark()]).toEqual([58, [], false]);
    expect([...readEdits(), await hasUnsentRecords()]).toEqual(['Mine', 'Mine', false, false]);
  },
);

it('sends few pictures again while a firewall lets none through, and all of them afterwards', async () => {
  await start();
  const ids = Array.from({ length: 20 }, (_, i) => `${i}`);
  const Data = 'A'.repeat(250_000);
  for (const id of ids) await editRecord('Attachment', id, { DocumentId: id, ObjectId: 'pump', Data });
  Object.assign(cloud, { refusesAll: true, refusalStatus: 403 });
  await uploadRecords();
  cloud.calls.length = 0;
  await uploadRecords();
  expect(cloud.calls).toHaveLength(1);
  cloud.refusesAll = false;
  await uploadRecords();
  expect([ids.filter(id => !cloud.get('Attachment', id)), told]).toEqual([[], []]);
});

it.each([
  [100, 0],
  [300_000, 0],
  [100, 9],
  [100, 0, 'and an outage'],
])(
  'the cloud sends no e-mail without its report (%i characters, after %i answers %s)',
  async (length, answers, outage = '') => {
    await start();
    device.host.setOnline(false);
    for (let i = 0; i < answers; i++)
      await editRecord('CheckListData', `${i}`, { CheckListDataId: `${i}`, ObjectId: 'pump' });
    const Data = 'A'.repeat(length);
    await editRecord('Attachment', 'report', { DocumentId: 'report', ObjectId: 'pump', Data });
    await editRecord('Message', 'mail', { MessageId: 'mail', ObjectId: 'report', ObjectType: 'Attachment' });
    cloud.refused.add('report');
    await write('note');
    device.host.setOnline(true);
    // After it, each record has a call of its own.
    cloud.refusesAll = Boolean(outage);
    await device.sync();
    cloud.refusesAll = false;
    await device.sync();
    const arrived = () => [cloud.get('Comment', 'note'), cloud.get('Message', 'mail')].map(Boolean);
    expect([arrived(), await hasUnsentRecords()]).toEqual([[true, false], true]);
    cloud.refused.clear();
    expect((await uploadRecords()).worked).toBe(true);
    await device.sync();
    expect([arrived(), await hasUnsentRecords()]).toEqual([[true, true], false]);
  },
);

it('an edit survives a gateway that loses the cloud for some calls, whenever that is', async () => {
  for (let begin = 0; begin < 16; begin++) {
    await start();
    cloud.refused.add('0');
    device.host.setOnline(false);
    await writeNotes(4);
    await editAndDelete();
    device.host.setOnline(true);
    const { answer } = cloud;
    let calls = 0;
    cloud.answer = (user, name, payload) => {
      if (name === 'create-update-bo') calls++;
      const isLost = calls > begin && calls < begin + 6;
      return isLost ? { status: 404, message: 'Not found' } : answer(user, name, payload);
    };
    for (let i = 4; i < 7; i++) {
      await write(i);
      await device.sync();
    }
    while (calls < begin + 6) await device.sync();
    await device.sync();
    expect([begin, told, countNotes(7), ...readEdits()]).toEqual([
      begin,
      [line('Comments')],
      6,
      'Mine',
      'Mine',
      false,
    ]);
    await device.stop();
  }
});

it("gives up a change that no screen shows, but only if the cloud hasn't accepted it for long", async () => {
  await start();
  cloud.refused.add('_pump').add('theirs');
  await editAndDelete();
  await write('a');
  await device.sync();
  expect([told, readEdits()]).toEqual([[line('Work Order, Comments')], [undefined, undefined, true]]);
  await write('b');
  await device.sync();
  expect(await hasUnsentRecords()).toBe(true);

  vi.useFakeTimers({ now: Date.now() + 2 * 3_600_000, toFake: ['Date'] });
  await write('c');
  await device.sync();
  expect([told.length, hasMark(), await hasUnsentRecords()]).toEqual([1, false, false]);
  expect(await Api.get('Comment', 'theirs')).toMatchObject({ ChangeControl: { Deleted: '' } });
});

it('the next edit of an order keeps the last one, if that has only met a fault of the cloud', async () => {
  await start();
  cloud.refused.add('_pump');
  cloud.refusalStatus = 500;
  await editAndDelete();
  await write('a');
  await device.sync();
  await store.dispatch.orders.editOrder({ Priority: 'high' });
  cloud.refused.clear();
  await device.sync();
  expect([cloud.get('WorkOrder', 'pump'), told]).toMatchObject([
    { Description: 'Mine', PriorityId: 'high' },
    [],
  ]);
});

it.each([
  ['with others', '3', 99],
  ['until the other had come back from the cloud', 'first', 2],
])(
  'the later of two changes to an asset arrives last, also if the first one was refused %s',
  async (_, bad, times) => {
    await start();
    const change = (id: string) => editRecord('AssetUpdate', id, { AssetUpdateId: id, AssetId: 'meter' });
    device.host.setOnline(false);
    await change('first');
    await writeNotes(10);
    await change('second');
    device.host.setOnline(true);
    const { answer } = cloud;
    let left = times;
    cloud.answer = (user, name, payload) =>
      JSON.stringify(payload).includes(`"${bad}"`) && left-- > 0
        ? { status: 400 }
        : answer(user, name, payload);
    cloud.takeSent();
    await device.sync();
    const sent = cloud.takeSent().filter(name => name.startsWith('AssetUpdate'));
    expect([sent.includes('AssetUpdate first'), sent.at(-1)]).toEqual([true, 'AssetUpdate second']);
  },
);

it('a refused change to an asset holds up none to others, also if nothing else is to be sent', async () => {
  await start();
  device.host.setOnline(false);
  for (const id of ['bad', 'good'])
    await editRecord('AssetUpdate', id, { AssetUpdateId: id, AssetId: `${id} meter` });
  cloud.refused.add('bad');
  device.host.setOnline(true);
  await device.sync();
  expect(cloud.get('AssetUpdate', 'good')).toBeDefined();
});

/** Lets the cloud, or a gateway on the way, answer calls with one of these records with this status. */
function disturb(status: number, isHit: (record: { poolname: string; key: string }) => boolean) {
  const { answer } = cloud;
  cloud.answer = (user, name, payload) => {
    if (name !== 'create-update-bo' || !(payload as Parameters<typeof isHit>[0][]).some(isHit))
      return answer(user, name, payload);
    cloud.calls.push({ name, payload });
    return { status };
  };
  return () => {
    cloud.answer = answer;
  };
}
const writePicture = (id: string) =>
  editRecord('Attachment', id, { DocumentId: id, ObjectId: 'pump', Data: 'A'.repeat(250_000) });

const kinds = { Comment: 'CommentId', Attachment: 'DocumentId', Status: 'StatusId' } as const;
type Kind = keyof typeof kinds;
async function work(order: string, count: number) {
  const ids = Array.from({ length: count }, (_, i) => `${order}${i}`);
  for (const id of ids)
    for (const [pool, key] of Object.entries(kinds))
      await editRecord(pool as Kind, id, {
        ObjectId: 'pump',
        [key]: id,
        ...(pool === 'Attachment' && { Data: 'A'.repeat(200_000) }),
      });
  return () => ids.flatMap(id => Object.keys(kinds).filter(pool => !cloud.get(pool as Kind, id)));
}

it('what the office refuses of a closed order holds up no others, and the user hears of it once', async () => {
  await start();
  disturb(400, ({ key }) => key.startsWith('closed'));
  await work('closed', 20);
  await device.sync();
  for (const order of ['a', 'b', 'c', 'd', 'e', 'f']) {
    const findMissing = await work(order, 2);
    await device.sync();
    expect(findMissing()).toEqual([]);
  }
  expect(told).toHaveLength(1);
});

it.each([
  [5, 'first'],
  [5, 'second'],
  [40, 'first'],
  [40, 'second'],
])(
  'after a day offline, all arrives but what the office refuses of a closed order (%i records of each kind, the %s order)',
  async (count, place) => {
    vi.useFakeTimers({ toFake: ['Date'] });
    await start();
    disturb(400, ({ key }) => key.startsWith('closed'));
    device.host.setOnline(false);
    const orders = place === 'first' ? ['closed', 'a', 'b'] : ['a', 'closed', 'b'];
    const findMissing = [];
    for (const order of orders) {
      findMissing.push(await work(order, order === 'closed' ? count : 2));
      vi.setSystemTime(Date.now() + 3_600_000);
    }
    device.host.setOnline(true);
    await device.sync();
    const expected = orders.map(order => (order === 'closed' ? 3 * count : 0));
    expect(findMissing.map(find => find().length)).toEqual(expected);
    expect(told).toEqual([expect.stringContaining('Comments')]);
  },
);

it('the last status of a day arrives after an outage, though one of its times is refused', async () => {
  await start();
  device.host.setOnline(false);
  await editRecord('TimeConfirmation', 'bad', { TimeConfirmationId: 'bad', ObjectId: 'pump' });
  await editRecord('Status', 'pump-ada', { StatusId: 'pump-ada', ObjectId: 'pump' });
  cloud.refused.add('bad');
  cloud.refusesAll = true;
  device.host.setOnline(true);
  await device.sync();
  cloud.refusesAll = false;
  await device.sync();
  expect(Boolean(cloud.get('Status', 'pump-ada'))).toBe(true);
});

it('a cloud that has got too many requests gets the others later, and nobody hears of it', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  await start();
  const { answer } = cloud;
  let calls = 0;
  cloud.answer = (...call) =>
    call[1] === 'create-update-bo' && calls++ % 4 > 1 ? { status: 429 } : answer(...call);
  for (let sync = 0; sync < 8; sync++) {
    await writeNotes(25);
    for (const id of ['a', 'b']) await writePicture(`${sync}${id}`);
    await device.sync();
    vi.setSystemTime(Date.now() + 1_800_000);
  }
  cloud.answer = answer;
  await device.sync();
  expect([countNotes(25), await hasUnsentRecords(), told]).toEqual([25, false, []]);
});

it('after a disturbance, all arrives in the order in which it was written', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  await start();
  cloud.refusesAll = true;
  for (let i = 0; i < 4; i++) {
    await write(i);
    await uploadRecords();
    vi.setSystemTime(Date.now() + 60_000);
  }
  await write(4);
  cloud.refusesAll = false;
  cloud.takeSent();
  await uploadRecords();
  expect(cloud.takeSent()).toEqual([0, 1, 2, 3, 4].map(i => `Comment ${i}`));
});

it('a note for which the cloud never has time holds up no others, and the user hears of it after an hour', async () => {
  await start();
  const end = disturb(503, ({ key }) => key === '3');
  await writeNotes(30);
  await device.sync();
  expect([countNotes(30), told, hasMark()]).toEqual([29, [], true]);
  vi.useFakeTimers({ now: Date.now() + 2 * 3_600_000, toFake: ['Date'] });
  await device.start();
  await write('new');
  await device.sync();
  expect([told.length, hasMark(), await hasUnsentRecords()]).toEqual([1, false, true]);
  end();
  await device.sync();
  expect([countNotes(30), await hasUnsentRecords()]).toEqual([30, false]);
});

it('records on which the cloud hangs each time hold up neither others nor the download, even if the app often ends', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  await start();
  const { answer } = cloud;
  cloud.answer = (user, name, payload) => {
    if (!/"(3|7|picture)"/.test(JSON.stringify(payload))) return answer(user, name, payload);
    vi.setSystemTime(Date.now() + 61_000);
    throw new Error('There was no answer in time.');
  };
  await writeNotes(30);
  for (const id of ['picture', 'other']) await writePicture(id);
  for (let i = 0; i < 8; i++) await device.sync().then(device.start);
  cloud.write('Comment', { CommentId: 'theirs', Text: 'Newer' });
  await device.sync();
  const found = [countNotes(30), Boolean(cloud.get('Attachment', 'other'))];
  expect([...found, (await Api.get('Comment', 'theirs'))?.Text, told]).toEqual([28, true, 'Newer', []]);
});

it('a status arrives though a gateway hangs on its times, and nothing else is to be sent', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  await start();
  device.host.setOnline(false);
  for (const id of ['a', 'b']) await editRecord('TimeConfirmation', id, { TimeConfirmationId: id });
  await editRecord('Status', 'pump-ada', { StatusId: 'pump-ada', ObjectId: 'pump' });
  device.host.setOnline(true);
  const { answer } = cloud;
  cloud.answer = (user, name, payload) => {
    if (!JSON.stringify(payload).includes('TimeConfirmation')) return answer(user, name, payload);
    vi.setSystemTime(Date.now() + 61_000);
    return { status: 504 };
  };
  await device.sync();
  expect(Boolean(cloud.get('Status', 'pump-ada'))).toBe(true);
});

it('a status waits for the next time, though the cloud has refused all times before', async () => {
  await start();
  const writeTime = (id: string) => editRecord('TimeConfirmation', id, { TimeConfirmationId: id });
  device.host.setOnline(false);
  for (const id of ['a', 'b', 'c', 'd']) {
    cloud.refused.add(id);
    await writeTime(id);
  }
  await write('note');
  device.host.setOnline(true);
  await device.sync();
  device.host.setOnline(false);
  await writeTime('good');
  await editRecord('Status', 'pump-ada', { StatusId: 'pump-ada', ObjectId: 'pump' });
  device.host.setOnline(true);
  cloud.takeSent();
  await device.sync();
  const sent = cloud.takeSent().filter(name => ['TimeConfirmation good', 'Status pump-ada'].includes(name));
  expect(sent).toEqual(['TimeConfirmation good', 'Status pump-ada']);
});

it('a note on which a gateway hangs holds up no others, though the phone often ends the app meanwhile', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  await start();
  device.host.setOnline(false);
  await writeNotes(2);
  device.host.setOnline(true);
  const { answer } = cloud;
  let hangs = 0;
  cloud.answer = (user, name, payload) => {
    if (!JSON.stringify(payload).includes('"0"')) return answer(user, name, payload);
    vi.setSystemTime(Date.now() + 61_000);
    if (++hangs % 2 === 0) device.host.writesLeft = 0;
    return { status: 504 };
  };
  for (let i = 0; i < 4; i++)
    await device
      .sync()
      .catch(() => undefined)
      .then(device.start);
  expect(Boolean(cloud.get('Comment', '1'))).toBe(true);
});

it.each([
  { versions: [] },
  { failures: { 'Comment 0': { count: 'often', size: {}, time: 4e12 } }, kinds: 7, most: 0 },
])('sends everything though another version of the app has noted its failures as %j', async noted => {
  await start();
  await GlobalContext.write('failed~ada@example.com', noted);
  await device.start();
  await writeNotes(2);
  await device.sync();
  expect(countNotes(2)).toBe(2);
});

it('sends everything that has failed before an update of the app', async () => {
  await start();
  device.host.setOnline(false);
  await writeNotes(12);
  const notes = Array.from({ length: 12 }, async (_, i) => {
    const stamp = (await Api.get('Comment', `${i}`))?.ChangeControl?.TimeStamp;
    return [`Comment ${i}`, { stamp, size: i % 3 ? 12 : 1, time: Date.now() - i, proof: i % 5, since: 1 }];
  });
  const failures = Object.fromEntries(await Promise.all(notes));
  await GlobalContext.write('failed~ada@example.com', { failures, kinds: { Comment: 7 }, isTroubled: true });
  device.host.setOnline(true);
  await device.start();
  await device.sync();
  expect([countNotes(12), await hasUnsentRecords(), told]).toEqual([12, false, []]);
});

it('tells the reason of each of two refused notes', async () => {
  await start();
  await writeNotes(4);
  const { answer } = cloud;
  cloud.answer = (user, name, payload) => {
    const text = JSON.stringify(payload);
    const message = ['Too old.', 'Too long.'].find((_, place) => text.includes(`"${place + 1}"`));
    return message ? { status: 400, message } : answer(user, name, payload);
  };
  await device.sync();
  expect(told).toEqual([
    'pump - Mend the pump (Comments): Too old.\npump - Mend the pump (Comments): Too long.',
  ]);
});

it.each([
  ['two short disturbances, in the evening and in the morning', 403, 14],
  ['a gateway that answers 500 to it for hours', 500, 0.7],
])('an edit that no screen shows survives %s', async (_, status, hours) => {
  vi.useFakeTimers({ toFake: ['Date'] });
  await start();
  await device.sync();
  device.host.setOnline(false);
  await editAndDelete();
  device.host.setOnline(true);
  for (const id of hours > 1 ? ['a', 'b'] : ['a', 'b', 'c', 'd']) {
    const end = disturb(status, ({ key }) => ['_pump', 'theirs'].includes(key));
    await write(id);
    await device.sync();
    end();
    vi.setSystemTime(Date.now() + hours * 3_600_000);
    await device.start();
  }
  device.openOrder();
  await device.sync();
  expect(readEdits()).toEqual(['Mine', 'Mine', false]);
});

it('tells of a record only once if the cloud names it after it has refused whole calls', async () => {
  await start();
  device.host.setOnline(false);
  await writeNotes(12);
  device.host.setOnline(true);
  const { answer } = cloud;
  let calls = 0;
  cloud.answer = (user, name, payload) => {
    if (!JSON.stringify(payload).includes('"3"')) return answer(user, name, payload);
    const refused = [{ poolname: 'Comment', key: '3', message: 'Too old.' }];
    return ++calls > 2 ? { status: 400, data: { refused } } : { status: 500 };
  };
  for (let i = 0; i < 4; i++) await device.sync();
  expect(told).toEqual(['pump - Mend the pump (Comments): Too old.']);
});

it('sends one picture with each upload while the cloud has no time for any, always another one, and all else', async () => {
  await start();
  const end = disturb(503, ({ poolname }) => poolname === 'Attachment');
  for (const id of ['a', 'b', 'c']) await writePicture(id);
  await editRecord('CheckListData', 'answers', { CheckListDataId: 'answers', ObjectId: 'pump' });
  cloud.takeSent();
  const sent = [];
  for (let i = 0; i < 4; i++) {
    await uploadRecords();
    sent.push(cloud.takeSent().join());
    await device.start();
  }
  expect(sent).toEqual([
    'Attachment a,CheckListData answers',
    'Attachment c',
    'Attachment b',
    'Attachment a',
  ]);
  end();
  expect(await uploadRecords()).toMatchObject({ worked: true });
  expect(told).toEqual([]);
});

it('a first picture that is too large holds up no others', async () => {
  await start();
  disturb(413, ({ key }) => key === 'a');
  for (const id of ['a', 'b', 'c']) await writePicture(id);
  await uploadRecords();
  expect(['a', 'b', 'c'].map(id => Boolean(cloud.get('Attachment', id)))).toEqual([false, true, true]);
});

it.each([
  [403, 10],
  // It may also be a disturbance of less than an hour.
  [503, 25],
])(
  'tells the user once, and with its reason, if a firewall answers %i to all pictures',
  async (status, minutes) => {
    vi.useFakeTimers({ toFake: ['Date'] });
    await start();
    const end = disturb(status, ({ poolname }) => poolname === 'Attachment');
    cloud.refused.add('bad');
    await write('bad');
    for (const id of ['a', 'b', 'c', 'd', 'e']) await writePicture(id);
    const heard = [];
    for (const id of ['0', '1', '2', '3']) {
      await write(id);
      await device.sync();
      heard.push(!hasMark());
      vi.setSystemTime(Date.now() + minutes * 60_000);
    }
    expect([heard, told]).toEqual([
      [false, false, false, true],
      [line('Comments'), 'pump - Mend the pump (Images): Something is wrong, try again later'],
    ]);
    end();
    cloud.refused.clear();
    await device.sync();
    expect(await hasUnsentRecords()).toBe(false);
  },
);

it("doesn't take a picture for refused that was sent during two disturbances", async () => {
  await start();
  await write('before');
  await device.sync();
  await writePicture('a');
  for (const id of ['0', '1']) {
    cloud.refusesAll = true;
    await device.sync();
    cloud.refusesAll = false;
    await write(id);
    await uploadRecords(['Comment']);
  }
  expect([told, countNotes(2), cloud.get('Attachment', 'a')]).toEqual([[], 2, undefined]);
  await device.sync();
  expect([told, await hasUnsentRecords()]).toEqual([[], false]);
});

it.each([400, 503])(
  'after a disturbance of three uploads (%i), all arrives at once, and the last change to an asset last',
  async status => {
    await start();
    device.host.setOnline(false);
    const written: string[] = [];
    const record = (pool: 'AssetUpdate' | 'TimeConfirmation' | 'Status', id: string) => {
      written.push(`${pool} ${id}`);
      return editRecord(pool, id, { [`${pool}Id`]: id, AssetId: 'meter', ObjectId: 'pump' });
    };
    for (let i = 0; i < 15; i++) await record('AssetUpdate', `${i}`);
    for (let i = 0; i < 8; i++) await record('TimeConfirmation', `${i}`);
    await record('Status', 'pump-ada');
    device.host.setOnline(true);
    Object.assign(cloud, { refusesAll: true, refusalStatus: status });
    for (let i = 0; i < 3; i++) await uploadRecords();
    cloud.refusesAll = false;
    cloud.takeSent();
    expect(await uploadRecords()).toMatchObject({ worked: true });
    const sent = cloud.takeSent();
    const isOfAsset = (name: string) => name.startsWith('AssetUpdate');
    expect([new Set(sent), told]).toEqual([new Set(written), []]);
    expect(sent.findLast(isOfAsset)).toBe(written.findLast(isOfAsset));
  },
);
