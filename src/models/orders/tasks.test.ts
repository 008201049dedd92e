/*
 * Checks how tasks are added to the selected assignment, numbered, uploaded and read back through
 * the selectors. The tests run the real store with a simulated cloud, and each starts an app of
 * its own.
 */
import { afterEach, expect, it } from 'vitest';
import { startWithOrder } from '~tests/order';
import { selectOrderTaskChecklist, selectTask, selectTasks, selectWosaOrderTasks } from './tasks';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

it('adds tasks with consecutive numbers to the selected assignment, and uploads them', async () => {
  app = await startWithOrder();
  const { dispatch, getState } = app.store;
  const counters = () => selectWosaOrderTasks(getState(), 'pump-ada').map(({ TaskCounter }) => TaskCounter);
  expect(counters()).toEqual(['0010', '0020']);

  // Only the time of day counts: 2:15 gives 2 * 60 + 15 = 135 minutes.
  const add = (Title: string) =>
    dispatch.tasks.createTaskForOrder({ Duration: new Date(2026, 0, 1, 2, 15).getTime(), Title });
  // Both are started at once. They must take turns, or both would see 0020 as the highest number
  // and become 0030.
  const [id] = await Promise.all([add('Clean up'), add('Paint')]);
  expect(counters()).toEqual(['0010', '0020', '0030', '0040']);
  expect(selectTask(getState(), id)).toMatchObject({ OrderId: 'pump', Duration: '135', DurationUnit: 'MIN' });
  expect(selectTasks(getState()).at(-1)).toMatchObject({ title: '40 - Paint' });

  await app.sync();
  const { records } = app.device.cloud;
  const { TaskIds, ...assignment } = records.get('WorkOrderSchedulingAssignment', 'pump-ada') ?? {};
  expect(TaskIds).toHaveLength(4);
  expect(assignment).toMatchObject({ OrderId: 'pump', UserId: 'ada@example.com' });
  expect(records.get('WorkOrderTask', id)).toMatchObject({ Title: 'Clean up', TaskCounter: '0030' });
});

// The highest number plus ten follows two zeros: 90 gives "00100", and no tasks give "0010". The
// "-" is not a number and is ignored.
it.each([
  [[], '0010'],
  [['0090', '-'], '00100'],
  [['0090', '00100'], '00110'],
])('after the numbers %j the next one is %s', async (held, next) => {
  const TaskIds = held.map((_, index) => `lamp-${index}`);
  app = await startWithOrder({
    WorkOrderTask: held.map((TaskCounter, index) => ({
      TaskId: `lamp-${index}`,
      OrderId: 'pump',
      TaskCounter,
    })),
    WorkOrderSchedulingAssignment: [
      { WorkOrderSchedulingAssignmentId: 'second', OrderId: 'pump', UserId: 'ada@example.com', TaskIds },
    ],
  });
  const { dispatch, getState } = app.store;
  dispatch.workOrderSchedulingAssignment.setSelectedId('second');
  const id = await dispatch.tasks.createTaskForOrder({ Duration: 0 });
  expect(selectTask(getState(), id).TaskCounter).toBe(next);
  // The new task must come last by value, since as plain text "00100" would come before "0090".
  expect(selectWosaOrderTasks(getState(), 'second').at(-1)?.TaskId).toBe(id);
});

it('finds the loaded checklists of the tasks', async () => {
  app = await startWithOrder();
  const { dispatch, getState } = app.store;
  dispatch.tasks.addTasks({
    'pump-0010': { ...selectTask(getState(), 'pump-0010'), CheckListIds: ['oil', 'not loaded'] },
  });
  const oil = { id: 'oil', type: 'CHECKLIST', title: 'Oil', externalId: '', sections: [] };
  dispatch.checklist.setChecklists({ orderId: 'pump', byId: { oil }, missing: [], ofAssets: {} });
  expect(selectOrderTaskChecklist(getState())).toEqual([{ TaskId: 'pump-0010', CheckListId: 'oil' }]);
});
