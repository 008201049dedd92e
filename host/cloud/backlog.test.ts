/*
 * Runs the team backlog through a whole demo cloud: a team lead reads and assigns orders, and a
 * technician's downloads show what arrives. Each test calls `start`, which creates a cloud and
 * returns shortcuts that fill in a valid request, so a test names just the fields it is about.
 * Some checks look directly into the cloud's records for effects beyond the answer's status.
 */
import { expect, test } from 'vitest';
import { logIn } from '~tests/cloud';
import { demo } from '../demo';
import { orderId, partId } from '../demo/jobs';
import { LENA, MARTA, NILS, NORTH, PASSWORD, SOUTH } from '../demo/people';
import { Urgency } from '../demo/words';
import { createCloud } from '.';

const FREE = orderId(7003);
const BEGUN = orderId(7001);

async function start() {
  const cloud = createCloud(demo);
  const lead = await logIn(cloud, MARTA, PASSWORD);
  const read = async (options: object = {}) =>
    (await lead.call('read-team-backlog-basic', {
      organizationIds: [NORTH, SOUTH],
      language: 'EN',
      options: { page: 1, pageLimit: 50, sortOption: {}, query: [], ...options },
    })) as { status: number; data: { itemCount: number; pageCount: number; data: { WorkOrder: object }[] } };
  // Without overrides this asks for a new assignment, as `key` is empty, of a single task for
  // `LENA`.
  const assign = (more: object) =>
    lead.call('write-team-backlog-assignment', {
      orderId: FREE,
      userId: LENA,
      additionalUserIds: [],
      taskIds: ['TASK-7003-1'],
      startDate: 1,
      endDate: 2,
      status: 'DISPATCHED',
      key: '',
      ...more,
    });
  return { cloud, lead, read, assign };
}

test('the backlog has the orders that wait, found and sorted only by known fields', async () => {
  const { cloud, read } = await start();
  // 120 orders at 50 a page make 3 pages, the last of which has 20.
  expect((await read()).data).toMatchObject({ itemCount: 120, pageCount: 3 });
  expect((await read({ page: 3 })).data.data).toHaveLength(20);
  const search = { key: ['OrderId', 'Title', 'OrderTypeId'], value: 'clean filter module 07' };
  const low = { key: 'PriorityId', value: [Urgency.LOW, Urgency.HIGH] };
  // Both conditions have to hold: the order found here drops out below, when only high urgency is
  // asked for.
  expect((await read({ query: [search, low] })).data.itemCount).toBe(1);
  expect((await read({ query: [search, { ...low, value: [Urgency.HIGH] }] })).data.itemCount).toBe(0);
  const sorted = await read({ sortOption: { sortField: 'ExternalId', sortOrder: 'desc' } });
  expect(sorted.data.data[0]).toMatchObject({ WorkOrder: { OrderId: orderId(7119) } });
  // Plain objects inherit `constructor`, so a lookup that accepts inherited keys would take it for
  // a field.
  expect((await read({ sortOption: { sortField: 'constructor', sortOrder: 'asc' } })).status).toBe(400);

  const technician = await logIn(cloud, LENA, PASSWORD);
  expect(await technician.call('read-team-backlog-detailed', { orderId: FREE })).toMatchObject({
    status: 403,
  });
});

test('an assignment reaches its technician, and no task belongs to two', async () => {
  const { cloud, lead, read, assign } = await start();
  const technician = await logIn(cloud, LENA, PASSWORD);
  // Fetches what the technician has before the assignment, so that the order can show up as new
  // afterwards.
  await technician.download(10_000);
  expect(await assign({})).toMatchObject({ status: 200 });
  // The same request has no key either, so it asks for a second assignment of a task that is taken
  // by now.
  expect(await assign({})).toMatchObject({ status: 409 });
  expect(Object.keys(await technician.download(10_000))).toContain(FREE);

  const details = await lead.call('read-team-backlog-detailed', { orderId: FREE });
  const [made] = (details.data as { Assignments: { WorkOrderSchedulingAssignmentId: string }[] }).Assignments;
  const key = made?.WorkOrderSchedulingAssignmentId;
  expect(made).toMatchObject({ UserId: LENA, MobileStatus: 'DISPATCHED', TaskIds: ['TASK-7003-1'] });
  // The work can be given to somebody else until it begins, also when no task is left.
  const all = { key, taskIds: ['TASK-7003-1', 'TASK-7003-2', 'TASK-7003-3'], userId: NILS };
  expect(await assign(all)).toMatchObject({ status: 200 });
  // No task is free any more, but the assignment is only dispatched, so the order still counts as
  // waiting.
  expect((await read()).data.itemCount).toBe(120);
  // Null takes the order off the device of the technician who lost the work.
  expect(await technician.download(10_000)).toMatchObject({ [FREE]: null });
  expect(await lead.call('delete-team-backlog-assignment', { key })).toMatchObject({ status: 200 });
  expect(cloud.records.get('Status', 'TASK-7003-1')).toBeUndefined();
});

test('the assignment of a deleted task can still be changed if it has another one', async () => {
  const { cloud, assign } = await start();
  const taskIds = ['TASK-7003-1', 'TASK-7003-2'];
  await assign({ taskIds });
  const [made] = cloud.records
    .list('WorkOrderSchedulingAssignment')
    .filter(({ OrderId }) => OrderId === FREE);
  // The request below still names this task, as a form opened earlier would.
  cloud.records.remove('WorkOrderTask', 'TASK-7003-1');
  const key = made?.WorkOrderSchedulingAssignmentId ?? '';
  expect(await assign({ taskIds, key, endDate: 3 })).toMatchObject({ status: 200 });
  const stored = cloud.records.get('WorkOrderSchedulingAssignment', key);
  expect(stored).toMatchObject({ EndDate: 3, TaskIds: ['TASK-7003-2'] });
});

// Each row spoils one field of the valid request. The foreign task is filtered out, which leaves
// no task and gives 400. The foreign key finds an assignment whose order doesn't match, which
// gives 409.
test.each([
  ['a task of another order', { taskIds: ['TASK-7002-2'] }, 400],
  ['an end before the start', { endDate: 0 }, 400],
  ['somebody unknown', { userId: 'nobody@example.com' }, 404],
  ['an assignment of another order', { key: partId(7001) }, 409],
])('%s is refused', async (_, more, status) => {
  const { assign, cloud } = await start();
  expect(await assign(more)).toMatchObject({ status });
  // A write under the foreign key would replace this `OrderId` with that of the free order.
  expect(cloud.records.get('WorkOrderSchedulingAssignment', partId(7001))).toMatchObject({ OrderId: BEGUN });
});
