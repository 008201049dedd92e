import { afterEach, expect, it, vi } from 'vitest';
import { hasUnsentRecords } from '~/device/account';
import { selectOrder } from '~/models/orders/orders';
import { type PlainCloud, startPlainCloud, startPlainDevice } from '~tests/plainBackEnd';
import { registerDialogs } from '../../dialogs';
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
const line = (kinds: string) => `Mend the pump (${kinds}): Not accepted.`;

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
  await uploadRecords();
  expect([countNotes(11), told]).toEqual([10, [line('Comments')]]);
  cloud.refused.clear();
  await write('reply');
  await uploadRecords();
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
  expect(await countSent()).toEqual([10, 5, 1, 1]);
  cloud.refused.delete('3');
  for (const id of [3, 'a']) await write(id, 'New seal');
  expect(await countSent()).toEqual([2, 1]);
});

it('good records get through at last, even if bad ones come first and are in each call', async () => {
  await start();
  await writeNotes(40);
  for (const bad of [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 14, 24, 34]) cloud.refused.add(`${bad}`);
  for (let i = 0; i < 2; i++) await device.sync();
  expect([countNotes(40), told, hasMark()]).toEqual([27, [line('Comments')], false]);
});

it.each([
  [400, 11],
  [404, 11],
  [500, 11],
  [429, 6],
  [503, 6],
])(
  'a cloud that answers %i to everything for a while gets few calls, and nobody hears of it',
  async (status, most) => {
    await start();
    device.host.setOnline(false);
    await editAndDelete();
    await writeNotes(58);
    device.host.setOnline(true);
    Object.assign(cloud, { refusesAll: true, refusalStatus: status });
    for (let i = 0; i < 3; i++) {
      cloud.calls.length = 0;
      expect(await uploadRecords()).toMatchObject({ worked: false, isAnswered: false });
      expect(cloud.calls.length).toBeLessThanOrEqual(most);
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
  expect(cloud.calls).toHaveLength(5);
  cloud.refusesAll = false;
  await uploadRecords();
  expect([ids.filter(id => !cloud.get('Attachment', id)), told]).toEqual([[], []]);
});

it.each([100, 300_000])('the cloud sends no e-mail without its report (%i characters)', async length => {
  await start();
  const Data = 'A'.repeat(length);
  await editRecord('Attachment', 'report', { DocumentId: 'report', ObjectId: 'pump', Data });
  await editRecord('Message', 'mail', { MessageId: 'mail', ObjectId: 'report', ObjectType: 'Attachment' });
  cloud.refused.add('report');
  await write('note');
  await device.sync();
  const arrived = () => [cloud.get('Comment', 'note'), cloud.get('Message', 'mail')].map(Boolean);
  expect([arrived(), await hasUnsentRecords()]).toEqual([[true, false], true]);
  cloud.refused.clear();
  // The report goes last, so the e-mail follows with the next upload.
  expect((await uploadRecords()).worked).toBe(false);
  await device.sync();
  expect([arrived(), await hasUnsentRecords()]).toEqual([[true, true], false]);
});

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

it('the later of two changes to an asset arrives last, also if the first one was refused with others', async () => {
  await start();
  const change = (id: string) => editRecord('AssetUpdate', id, { AssetUpdateId: id, AssetId: 'meter' });
  device.host.setOnline(false);
  await change('first');
  await writeNotes(10);
  await change('second');
  device.host.setOnline(true);
  cloud.refused.add('3');
  cloud.takeSent();
  await device.sync();
  expect(cloud.takeSent().findLast(name => name.startsWith('AssetUpdate'))).toBe('AssetUpdate second');
});
