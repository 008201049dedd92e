/*
 * Checks how the backlog is read page by page and how assignments are stored, joined and deleted.
 * Each test starts its own app, calls the effects of the store and compares what the state shows
 * with what the records of the cloud hold. Failures are made by switching fields of the cloud,
 * such as `refuse`, `delay` and `offline`, so a test has to switch them back before the calls that
 * are to succeed.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { demo } from '~host/demo';
import { orderId, partId } from '~host/demo/jobs';
import { JONAS, LENA, MARTA, NORTH, SOUTH } from '~host/demo/people';
import { answerOddly } from '~tests/answerOddly';
import { startApp } from '~tests/app';
import { selectBacklogs } from './teamBacklog';

const user = { Email: MARTA, MainOrganizationId: NORTH, Organizations: [NORTH, SOUTH] };

let app: Awaited<ReturnType<typeof startApp>>;
beforeEach(async () => {
  app = await startApp({ user, cloud: { records: demo.records } });
  // The effects do nothing or throw while `hasInternet` is false, so a test that began sooner
  // would read nothing.
  await expect.poll(() => app.store.getState().app.hasInternet).toBe(true);
});
afterEach(() => app.stop());

const titles = () => selectBacklogs(app.store.getState()).map(({ WorkOrder }) => WorkOrder.Title);
const search = (value: string) =>
  app.store.dispatch.filters.setActiveFilters({ key: 'backlog', name: 'search', value });

/** The cloud does what this integration asks, but its answer never arrives. */
function loseAnswer(integration: string) {
  const { cloud } = app.device;
  cloud.delay = () => {
    // An edit reads the details before it writes, so other requests have to pass until the named
    // one comes. The hook then removes itself, but the cloud stays offline until the test sets
    // `offline` back.
    if (cloud.requests.at(-1)?.name !== integration) return;
    cloud.offline = true;
    cloud.delay = undefined;
  };
}

const at = (minute: number) => new Date(2026, 4, 5, 8, minute).getTime();

/**
 * An empty `key` asks for a new assignment. The plan lasts one minute, so an `endDate` of `at(3)`
 * changes its length, too.
 */
const assignment = {
  orderId: orderId(7003),
  userId: [LENA],
  additionalUserIds: [],
  taskIds: ['TASK-7003-1'],
  startDate: at(1),
  endDate: at(2),
  key: '',
  formId: 'first',
};
const assignmentsOf = (id: string) =>
  app.device.cloud.records.list('WorkOrderSchedulingAssignment').filter(({ OrderId }) => OrderId === id);

test('pages follow each other until the last one, and only the newest search counts', async () => {
  const { getBacklog, reload } = app.store.dispatch.teamBacklog;
  // The second call makes the first one stale, and the third is dropped because no page was read
  // yet, so one page of 50 remains.
  await Promise.all([getBacklog(0), getBacklog(0), getBacklog('')]);
  expect(titles()).toHaveLength(50);
  await getBacklog('');
  await getBacklog('');
  expect(titles()).toHaveLength(120);
  app.device.requests.length = 0;
  await getBacklog('');
  expect(app.device.requests).toEqual([]);
  await reload();
  expect(titles()).toHaveLength(120);
  await getBacklog(0);
  // The wish for a next page comes while page 1 is read again. `getBacklog` remembers it in
  // `isNextWanted` and adds page 2 after the reload, which gives 100 entries instead of 50.
  await Promise.all([reload(), getBacklog('')]);
  expect(titles()).toHaveLength(100);

  let release = () => {};
  const released = new Promise<void>(resolve => {
    release = resolve;
  });
  // Only the request for module 07 is held back. It is released after the list for module 08 is
  // there, so its load finds that it is no longer the current one and leaves the list alone.
  app.device.cloud.delayRequest = () => released;
  search('module 07');
  const late = getBacklog(0);
  app.device.cloud.delayRequest = undefined;
  search('module 08');
  await getBacklog(0);
  release();
  await late;
  expect(titles()).toEqual(['Clean filter module 08', 'Test filter module 08']);

  // The old pages stay until there are new ones.
  app.device.cloud.refuse['read-team-backlog-basic'] = 500;
  await getBacklog(0);
  expect(titles()).toHaveLength(2);
  expect(app.store.getState().teamBacklog.failed).toBe('list');
});

test('an edit leaves the status of begun work alone, unless the lead changes', async () => {
  const { checkAndAddBacklogAssignment, getBacklogDetails } = app.store.dispatch.teamBacklog;
  const { records } = app.device.cloud;
  await checkAndAddBacklogAssignment(assignment);
  const key = assignmentsOf(orderId(7003))[0]?.WorkOrderSchedulingAssignmentId ?? '';
  await getBacklogDetails(orderId(7003));
  // The work begins while the form is open.
  records.put('Status', { ...records.get('Status', key), StatusId: key, MobileStatus: 'IN_PROGRESS' });
  // No `opened` is given, so `joinPlans` compares the input with the assignment as it is now. The
  // status comes from the details that are read again here, not from those read before the work
  // began.
  await checkAndAddBacklogAssignment({ ...assignment, key, endDate: at(3) });
  expect(records.get('Status', key)?.MobileStatus).toBe('IN_PROGRESS');
  await checkAndAddBacklogAssignment({ ...assignment, key, userId: [JONAS] });
  expect(records.get('Status', key)?.MobileStatus).toBe('DISPATCHED');
});

test('of two team leads the later one counts, but only for what they have changed', async () => {
  // At package level the tasks are joined one by one; at task level `joinPlans` would take the
  // list as a whole.
  app.store.dispatch.globalSettings.setGlobalSettings({ all: { AssessmentType: 'PACKAGE_LEVEL' } });
  const { checkAndAddBacklogAssignment, deleteBacklogAssignment, getBacklogDetails } =
    app.store.dispatch.teamBacklog;
  const order = orderId(7003);
  await checkAndAddBacklogAssignment(assignment);
  const stored = () => assignmentsOf(order)[0];
  const key = stored()?.WorkOrderSchedulingAssignmentId ?? '';
  const open = async (formId: string) => {
    const { Assignments = [] } = (await getBacklogDetails(order)) ?? {};
    return { ...assignment, key, formId, opened: Assignments[0] };
  };
  const [first, second] = [await open('first'), await open('second')];

  await checkAndAddBacklogAssignment({ ...first, userId: [JONAS], taskIds: ['TASK-7003-1', 'TASK-7003-2'] });
  const more = { ...second, endDate: at(3), taskIds: ['TASK-7003-1', 'TASK-7003-3'] };
  const TaskIds = ['TASK-7003-1', 'TASK-7003-3', 'TASK-7003-2'];
  // A second try from the same form can take back what the first one has done, though its answer was lost.
  loseAnswer('write-team-backlog-assignment');
  await expect(checkAndAddBacklogAssignment({ ...more, userId: [MARTA] })).rejects.toThrow();
  app.device.cloud.offline = false;
  expect(stored()).toMatchObject({ UserId: MARTA, EndDate: at(3), TaskIds });
  // LENA also led when the form was opened, so compared with that version the input would seem
  // unchanged and MARTA would stay. The unanswered try is a known version as well, so the form
  // counts as having shown MARTA, and LENA is a change. Task 2 stays because this form never
  // showed it.
  await checkAndAddBacklogAssignment(more);
  expect(assignmentsOf(order)).toMatchObject([{ UserId: LENA, EndDate: at(3), TaskIds }]);

  const third = await open('third');
  await deleteBacklogAssignment({ key, orderId: order });
  await expect(checkAndAddBacklogAssignment(third)).rejects.toThrow('Somebody else has deleted this');
  expect(assignmentsOf(order)).toEqual([]);
});

test('after a refusal the list and the details tell what somebody else has changed', async () => {
  const { checkAndAddBacklogAssignment, getBacklog, getBacklogDetails } = app.store.dispatch.teamBacklog;
  const { records } = app.device.cloud;
  const order = orderId(7003);
  await Promise.all([getBacklog(0), getBacklogDetails(order)]);
  /** The numbers of assigned tasks by the list and by the details. */
  const counts = () => {
    const { teamBacklog } = app.store.getState();
    const entry = selectBacklogs(app.store.getState()).find(({ WorkOrder }) => WorkOrder.OrderId === order);
    const { Assignments = [] } = teamBacklog.backlogDetails[order] ?? {};
    return [entry?.AssignedTasksCount, Assignments.flatMap(({ TaskIds = [] }) => TaskIds).length];
  };
  const theirs = { WorkOrderSchedulingAssignmentId: 'theirs', OrderId: order, TaskIds: ['TASK-7003-1'] };
  records.put('WorkOrderSchedulingAssignment', theirs);
  await expect(checkAndAddBacklogAssignment(assignment)).rejects.toThrow('Somebody else has this task');
  // The effect rejects without waiting for the reading that it starts after a refusal, hence the
  // poll.
  await expect.poll(counts).toEqual([1, 1]);

  records.remove('WorkOrderSchedulingAssignment', 'theirs');
  // The list isn't read here. `setBacklogDetails` counts the tasks anew and writes the numbers
  // into the entry of the list.
  await getBacklogDetails(order);
  expect(counts()).toEqual([0, 0]);
});

test('an assignment counts as soon as the cloud has stored it, and a lost answer makes no second one', async () => {
  const { checkAndAddBacklogAssignment, deleteBacklogAssignment } = app.store.dispatch.teamBacklog;
  const { cloud } = app.device;
  // A new assignment from a form without unanswered tries is written without reading the details
  // first, and the later refresh isn't awaited, so this refusal can't make the call fail.
  cloud.refuse['read-team-backlog-detailed'] = 500;
  await checkAndAddBacklogAssignment({ ...assignment, taskIds: ['TASK-7003-2'], userId: [JONAS] });
  delete cloud.refuse['read-team-backlog-detailed'];

  loseAnswer('write-team-backlog-assignment');
  await expect(checkAndAddBacklogAssignment(assignment)).rejects.toThrow();
  cloud.offline = false;
  // The lost try is kept under the form's id, so this one reads the details, finds the assignment
  // with LENA and TASK-7003-1 and changes its end. That of JONAS doesn't match, as the lead
  // differs.
  await checkAndAddBacklogAssignment({ ...assignment, endDate: at(3) });
  expect(assignmentsOf(orderId(7003))).toMatchObject([
    { UserId: JONAS, TaskIds: ['TASK-7003-2'] },
    { UserId: LENA, TaskIds: ['TASK-7003-1'], EndDate: at(3) },
  ]);

  // Another form gives out another task, also if the answer to the first one was lost.
  loseAnswer('write-team-backlog-assignment');
  const another = { ...assignment, orderId: orderId(7004), taskIds: ['TASK-7004-1'] };
  await expect(checkAndAddBacklogAssignment(another)).rejects.toThrow();
  cloud.offline = false;
  await checkAndAddBacklogAssignment({ ...another, taskIds: ['TASK-7004-2'], formId: 'second' });
  expect(assignmentsOf(orderId(7004))).toMatchObject([
    { TaskIds: ['TASK-7004-1'] },
    { TaskIds: ['TASK-7004-2'] },
  ]);

  const open = { key: partId(7001), orderId: orderId(7001) };
  cloud.refuse['delete-team-backlog-assignment'] = 500;
  // After a failed delete the details decide. Here they still list the assignment. On the second
  // try they can't be read either, which also counts as an error. On the third the assignment is
  // gone, which is a success although an earlier try removed it.
  expect(await deleteBacklogAssignment(open)).toBe(false);
  delete cloud.refuse['delete-team-backlog-assignment'];
  loseAnswer('delete-team-backlog-assignment');
  expect(await deleteBacklogAssignment(open)).toBe(false);
  cloud.offline = false;
  expect(await deleteBacklogAssignment(open)).toBe(true);
  expect(app.reports.map(({ kind }) => kind)).toEqual(['error', 'error', 'info']);
  expect(assignmentsOf(orderId(7001))).toEqual([]);
});

test('an answer of `false` counts as a lost one, and an error replaces neither the list nor the details', async () => {
  const { checkAndAddBacklogAssignment, deleteBacklogAssignment, getBacklog, getBacklogDetails } =
    app.store.dispatch.teamBacklog;
  const { cloud } = app.device;
  let end = answerOddly(cloud, 'write-team-backlog-assignment', false);
  await expect(checkAndAddBacklogAssignment(assignment)).rejects.toThrow('Something is wrong');
  end();
  await checkAndAddBacklogAssignment({ ...assignment, endDate: at(3) });
  expect(assignmentsOf(orderId(7003))).toMatchObject([{ UserId: LENA, EndDate: at(3) }]);

  const open = { key: partId(7001), orderId: orderId(7001) };
  end = answerOddly(cloud, 'delete-team-backlog-assignment', false);
  cloud.refuse['delete-team-backlog-assignment'] = 500;
  expect(await deleteBacklogAssignment(open)).toBe(false);
  cloud.refuse = {};
  expect(await deleteBacklogAssignment(open)).toBe(true);
  end();
  expect(app.reports.map(({ kind }) => kind)).toEqual(['error', 'info']);

  await Promise.all([getBacklog(0), getBacklogDetails(open.orderId)]);
  const shown = () => [titles().length, app.store.getState().teamBacklog.backlogDetails[open.orderId]?.Tasks];
  const before = shown();
  // This error comes as the content of an answer. `getBacklog` catches the failure and only sets
  // `failed`, while `getBacklogDetails` passes it on to its caller.
  const error = { status: 500, message: 'Internal error', data: null };
  answerOddly(cloud, 'read-team-backlog-basic', error);
  answerOddly(cloud, 'read-team-backlog-detailed', error);
  await getBacklog(0);
  await expect(getBacklogDetails(open.orderId)).rejects.toThrow('Internal error');
  expect(shown()).toEqual(before);
  expect(app.store.getState().teamBacklog.failed).toBe('list');
});

test('brings the records of an answer into the form of their kinds', async () => {
  await app.stop();
  const WorkOrder = { OrderId: 'odd', Title: 7, Tags: null };
  const answers = {
    'read-team-backlog-basic': () => ({
      data: [{ WorkOrder, Tasks: null, Address: {} }, null, {}],
      pageCount: 1,
    }),
    'read-team-backlog-detailed': () => ({ Assignments: [{ TaskIds: null }, null], Users: null }),
  };
  app = await startApp({ user, cloud: { records: demo.records, answers } });
  await expect.poll(() => app.store.getState().app.hasInternet).toBe(true);
  const { getBacklog, getBacklogDetails } = app.store.dispatch.teamBacklog;
  await getBacklog(0);
  // The number 7 becomes text, and values that don't fit their field are left out. The `null`
  // entry must be gone before `getBacklog` filters, because taking `WorkOrder` out of `null` would
  // throw; the filter itself drops `{}`.
  expect(selectBacklogs(app.store.getState())).toEqual([{ WorkOrder: { OrderId: 'odd', Title: '7' } }]);
  expect(await getBacklogDetails('odd')).toEqual({ Assignments: [{}] });
});
