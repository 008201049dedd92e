import { afterEach, expect, it } from 'vitest';
import { startWithOrder } from '~tests/order';
import { selectFollowUpTaskTypesBySettings } from '../types/followUpTaskTypes';
import { selectFollowUpTasks } from './followUpTask';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

it("shows the follow-up tasks of all assignments of a split order, and doesn't move them to another one", async () => {
  const part = (name: string) => ({
    WorkOrderSchedulingAssignmentId: name,
    OrderId: 'pump',
    UserId: 'ada@example.com',
    GroupId: 'split',
    IsSplit: true,
  });
  app = await startWithOrder({
    WorkOrderSchedulingAssignment: [part('morning'), part('evening')],
    FollowUpTask: [
      {
        FollowUpTaskId: 'seal',
        Text: 'Order a seal',
        Title: 'Seal',
        ObjectId: 'pump',
        WorkOrderSchedulingAssignmentId: 'morning',
        CloudStatusControl: { SentToBackend: 'X' },
      },
    ],
  });
  const { dispatch, getState } = app.store;
  const { getFollowUpTasks, addFollowUpTask, removeFollowUpTask } = dispatch.followUpTask;
  const list = () => selectFollowUpTasks(getState()).map(({ Text }) => Text);
  dispatch.workOrderSchedulingAssignment.setSelectedId('evening');

  // This task is written before the others are loaded. They must be loaded all the same.
  const paint = await addFollowUpTask({ followUpTask: 'Paint it', code: 'PAINT' });
  await getFollowUpTasks();
  expect(list().toSorted()).toEqual(['Order a seal', 'Paint it']);

  await addFollowUpTask({ id: 'seal', followUpTask: 'Order two seals', code: 'PART' });
  expect(selectFollowUpTasks(getState())[0]).toMatchObject({
    Text: 'Order two seals',
    Title: 'Seal',
    WorkOrderSchedulingAssignmentId: 'morning',
  });
  expect(selectFollowUpTasks(getState())[0]?.CloudStatusControl).toBeUndefined();
  await removeFollowUpTask(paint);
  expect(list()).toEqual(['Order two seals']);

  await app.restart();
  expect(Object.keys(app.store.getState().followUpTask.data)).toEqual(['morning', 'evening']);
});

it('offers the types that the order’s settings allow', async () => {
  app = await startWithOrder({
    FollowUpTaskType: ['PAINT', 'PART', 'CALL'].map(FollowUpTaskTypeId => ({
      FollowUpTaskTypeId,
      Descriptions: [{ Language: 'EN', Text: FollowUpTaskTypeId.toLowerCase() }],
    })),
  });
  const { dispatch, getState } = app.store;
  const titles = () => selectFollowUpTaskTypesBySettings(getState()).map(({ title }) => title);
  expect(titles()).toEqual([]);
  const [settings] = Object.values(getState().workOrderSettings);
  dispatch.workOrderSettings.setWorkOrderSettings({
    repairs: { ...settings, FollowUpTask: { Types: ['CALL', 'PAINT', 'GONE'] } },
  });
  expect(titles()).toEqual(['paint', 'call']);
});
