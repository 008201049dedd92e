import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, expect, it } from 'vitest';
import { bridge } from '~/platform';
import { startApp } from '~tests/app';
import { startWithOrder } from '~tests/order';
import { registerDialogs } from '../../dialogs';
import { downloadRecords } from '../../sync/download';
import { Api, editRecord, isUploaded, uploadRecords } from '..';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

async function writeComments(count: number) {
  for (let i = 0; i < count; i++) await Api.patch('Comment', { CommentId: `${i}` }, `${i}`);
}

it('sends only records that the device wrote, ten to a call, including deleted ones', async () => {
  app = await startApp({ records: { Comment: [{ CommentId: 'theirs', ChangeControl: { Source: 'BAC' } }] } });
  await writeComments(24);
  await Api.patch('Status', { StatusId: 'a' }, 'a');
  await Api.delete('Status', 'a');

  expect(await Api.uploadBosToCloud()).toBe(true);
  const chunks = app.device.requests.map(({ payload }) => payload as { key: string; data: string }[]);
  expect(chunks.map(chunk => chunk.length)).toEqual([10, 10, 5]);
  expect(chunks.flat().find(({ key }) => key === 'a')?.data).toContain('"Deleted":"X"');
  expect(JSON.stringify(chunks)).not.toContain('theirs');

  expect(await Api.uploadBosToCloud([])).toBe(true);
  expect(chunks).toHaveLength(3);
});

it('sends few pictures at a time, so that a line that breaks off only costs these', async () => {
  app = await startApp();
  for (let i = 0; i < 20; i++)
    await Api.patch('Attachment', { DocumentId: `${i}`, Data: 'A'.repeat(100_000) }, `${i}`);
  let requests = 0;
  app.device.cloud.delayRequest = ({ path }) => {
    if (path === 'integrations' && [2, 5].includes(++requests)) throw new Error('The connection broke.');
  };
  while (!(await Api.uploadBosToCloud()));
  expect(app.device.cloud.records.list('Attachment')).toHaveLength(20);
  // Two pictures at a time, and four of them twice.
  expect(requests).toBe(12);
});

it('knows which version of a record the cloud has accepted', async () => {
  app = await startApp();
  await writeComments(12);
  await Api.patch('Status', { StatusId: 'a' }, 'a');
  app.device.cloud.refuse['11'] = 422;

  const upload = await uploadRecords();
  expect(upload.worked).toBe(false);
  expect(upload.accepted).toHaveLength(12);
  expect(await isUploaded('Comment', upload)).toBe(false);
  expect(await isUploaded('Status', upload)).toBe(true);
  await Api.patch('Status', { StatusId: 'a', ObjectId: 'order' }, 'a');
  expect(await isUploaded('Status', upload)).toBe(false);
});

it('tells the user about a refused record once, with the reason, and again after an edit', async () => {
  const told: string[] = [];
  app = await startApp({ records: { WorkOrder: [{ OrderId: 'pump', Title: 'Mend the pump' }] } });
  registerDialogs({ showModal: ({ children }) => void told.push(children) });
  app.device.cloud.refuse = { a: 422, b: 422, c: 422 };
  await Api.patch('Comment', { CommentId: 'a', Text: 'Seal is worn' }, 'a');
  await Api.patch('Status', { StatusId: 'b', OrderId: 'pump' }, 'b');
  await Api.patch('TimeConfirmation', { TimeConfirmationId: 'c', OrderId: 'pump' }, 'c');
  await uploadRecords();
  await app.restart();
  await uploadRecords();
  expect(told.join('\n').split('\n').sort()).toEqual([
    'Seal is worn (Comments): The office refuses this.',
    'pump - Mend the pump (Status, Time Capturing): The office refuses this.',
  ]);
  await Api.patch('Comment', { CommentId: 'a', Text: 'Seal is old' }, 'a');
  await uploadRecords();
  expect(told.at(-1)).toBe('Seal is old (Comments): The office refuses this.');
});

it('names a refused record by its order, also if that leaves the device with the same sync or an earlier one', async () => {
  const onOrder = { ObjectId: 'pump', WorkOrderSchedulingAssignmentId: 'pump-ada' };
  const order = await startWithOrder({
    Comment: [{ CommentId: 'note', Text: 'Old seal', ...onOrder }],
    Attachment: [{ DocumentId: 'picture', ...onOrder, ObjectId: 'question' }],
  });
  app = order;
  const told: string[] = [];
  registerDialogs({ showModal: ({ children }) => void told.push(children) });
  const edit = async (Text: string) => {
    await editRecord('Comment', 'note', { Text });
    await editRecord('Attachment', 'picture', { Description: Text });
  };
  // The technician has left the order.
  app.store.dispatch.workOrderSchedulingAssignment.setSelectedId('');
  await edit('New seal');
  const giveTo = (UserId: string) => {
    const { records } = order.device.cloud;
    const assignment = records.get('WorkOrderSchedulingAssignment', 'pump-ada');
    records.put('WorkOrderSchedulingAssignment', { ...assignment, UserId });
  };
  giveTo('bob@example.com');
  await order.sync();
  const refusals = [
    'pump - Mend the pump (Comments): This was given to somebody else.',
    'pump - Mend the pump (Images): This was given to somebody else.',
  ];
  expect([await Api.get('WorkOrder', 'pump'), told]).toEqual([undefined, refusals]);

  giveTo('ada@example.com');
  await order.sync();
  await edit('Newer seal');
  giveTo('bob@example.com');
  await downloadRecords();
  await app.restart();
  expect(await Api.get('WorkOrder', 'pump')).toBeUndefined();
  await order.sync();
  expect(told.slice(2)).toEqual(refusals);
});

it('sends no older version after a newer one, however long it takes to find the records', async () => {
  app = await startApp();
  await Api.patch('Comment', { CommentId: 'a', Text: 'old' }, 'a');
  const { call } = bridge();
  bridge().call = (asked, ...answer) => {
    const isSlow = JSON.stringify(asked).includes('"Attachment"');
    setTimeout(() => call(asked, ...answer), isSlow ? 100 : 0);
  };

  const uploads = [Api.uploadBosToCloud()];
  await wait(50);
  await Api.patch('Comment', { CommentId: 'a', Text: 'new' }, 'a');
  uploads.push(Api.uploadBosToCloud(['Comment']));
  expect(await Promise.all(uploads)).toEqual([true, true]);
  expect(app.device.cloud.records.get('Comment', 'a')?.Text).toBe('new');
});

it('sends times and comments before pictures, files of tools at last, and nothing again that was accepted', async () => {
  app = await startApp();
  await Api.patch('Attachment', { DocumentId: 'manual', ObjectType: 'Tool' }, 'manual');
  await Api.patch('Attachment', { DocumentId: 'picture' }, 'picture');
  await Api.patch('TimeConfirmation', { TimeConfirmationId: 'time' }, 'time');
  const { cloud, requests } = app.device;
  const sent = () =>
    requests.splice(0).map(({ payload }) => (payload as { key: string }[]).map(({ key }) => key).join());
  // The line is too slow for pictures, and the download doesn't begin.
  cloud.delay = () => {
    if (JSON.stringify(requests.at(-1)).includes('"picture"'))
      throw new Error('There was no answer in time.');
  };
  expect(await Api.uploadBosToCloud()).toBe(false);
  expect(sent()).toEqual(['time', 'picture']);
  await app.restart();
  await Api.patch('Comment', { CommentId: 'comment' }, 'comment');
  await Api.uploadBosToCloud();
  expect(sent()).toEqual(['comment', 'picture']);
  cloud.delay = undefined;
  await Api.patch('TimeConfirmation', { TimeConfirmationId: 'time', Text: 'Longer' }, 'time');
  expect(await Api.uploadBosToCloud()).toBe(true);
  expect(sent()).toEqual(['time', 'picture', 'manual']);
  expect((await uploadRecords()).accepted).toHaveLength(4);
  expect(sent()).toEqual([]);
});

it.each([
  ['without a connection', () => app.device.goOffline()],
  ['when the cloud is silent', () => Object.assign(app.device.cloud, { offline: true })],
  ['when a pool cannot be read', () => app.device.broken.add('queryBusinessObjects')],
])('reports no success %s', async (_, disturb) => {
  app = await startApp();
  await writeComments(1);
  disturb();
  expect(await uploadRecords()).toMatchObject({ worked: false, isAnswered: false, accepted: [] });
  expect(app.device.requests).toEqual([]);
});
