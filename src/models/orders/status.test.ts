/*
 * Follows a status from the change in the store to the records on the device and in the simulated
 * cloud, for an assignment together with its tasks. Further tests cover what surrounds such a
 * change: the running timer, an unknown assignment, a pool order that the cloud must assign first,
 * and the values shown for dispatched or missing statuses. Every test starts its own app with the
 * records it needs, and `afterEach` stops it.
 */
import { afterEach, expect, it } from 'vitest';
import { Api, save } from '~/core/api';
import { registerDialogs } from '~/core/dialogs';
import { ESync } from '~/core/sync';
import { MobileStatuses } from '~/schema';
import { startWithOrder } from '~tests/order';
import { selectStatusType } from '../types/statusTypes';
import { selectPortalStatus, selectStatus } from './status';
import { takenAwayChangeOf } from './takenAway';
import { selectWosaLeader } from './workOrderSchedulingAssignment';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

/**
 * Leaves out the `read-user-mobile` requests, so that the tests can compare the remaining ones
 * exactly.
 */
const calls = () => app.device.requests.map(({ name }) => name).filter(name => name !== 'read-user-mobile');
const statuses = () =>
  app.device.cloud.records.list('Status').map(({ StatusId, MobileStatus }) => [StatusId, MobileStatus]);

it('changes together with the status of the tasks, and is sent together with the comments', async () => {
  app = await startWithOrder({
    StatusType: [
      { StatusTypeId: 'OPEN', Color: 'grey' },
      {
        StatusTypeId: 'PAUSED',
        Color: 'blue',
        Descriptions: [
          { Language: 'DE', Text: 'Pause' },
          { Language: 'EN', Text: 'Paused' },
        ],
      },
    ],
  });
  const { dispatch, getState } = app.store;
  // Empties the list of requests in place, so that `calls` later reports only what the comment and
  // the status have caused.
  app.device.requests.length = 0;
  expect(selectStatus(getState(), 'pump-ada')).toMatchObject({ status: 'OPEN', Color: 'grey' });

  await dispatch.comments.addComment({ comment: 'Out of seals', CommentType: 'NOTE' });
  await dispatch.status.changeStatus({ id: 'pump-ada', status: MobileStatuses.PAUSED });
  expect(selectStatus(getState(), 'pump-ada')).toMatchObject({ status: 'PAUSED', Color: 'blue' });
  // Sending may still be under way when `changeStatus` resolves, so the cloud is polled. One
  // change gives three records: the assignment's and one for each of its two tasks.
  await expect.poll(statuses).toEqual([
    ['pump-ada', 'PAUSED'],
    ['pump-0020', 'PAUSED'],
    ['pump-0010', 'PAUSED'],
  ]);
  // A task's status has the task's own id as `ObjectId`, but the assignment, order and
  // organization of the order it belongs to.
  expect(app.device.cloud.records.get('Status', 'pump-0010')).toMatchObject({
    ObjectId: 'pump-0010',
    ObjectType: 'WorkOrderTask',
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    OrderId: 'pump',
    OrganizationId: 'north',
  });
  expect(app.device.cloud.records.list('Comment')).toHaveLength(1);
  // One request carries the comment and all three statuses. A comment that was sent on its own
  // would add a second.
  expect(calls()).toEqual(['create-update-bo']);

  // The text comes from the English description, not from the German one that precedes it. A type
  // without descriptions has no text, and without an id there is no type.
  expect(selectStatusType(getState(), 'PAUSED')?.Text).toBe('Paused');
  expect(selectStatusType(getState(), 'OPEN')?.Text).toBeUndefined();
  expect(selectStatusType(getState())).toBeUndefined();
});

it.each(['its user', 'somebody else'])(
  'is shown at once with those of all tasks, as they are stored, if the order belongs to %s',
  async owner => {
    // What the office has entered at a task stays.
    const held = { StatusId: 'pump-0010', WorkOrderSchedulingAssignmentId: 'pump-ada', IsActive: true };
    app = await startWithOrder({ Status: [held] });
    const { dispatch, getState, subscribe } = app.store;
    // Saved directly to the device before any status is stored. `storeStatus` must still write the
    // assignment and both tasks.
    if (owner !== 'its user') await save([takenAwayChangeOf({ 'pump-ada': true })]);
    const shown = [getState().status];
    subscribe(() => {
      // Compares by reference, so each replacement of the status slice counts once, while changes
      // elsewhere in the store are ignored.
      if (getState().status !== shown.at(-1)) shown.push(getState().status);
    });
    for (const status of ['IN_PROGRESS', 'PAUSED', 'FINISHED'] as const) {
      await dispatch.status.storeStatus({ id: 'pump-ada', status });
      const stored = await Api.getOrThrow('Status');
      expect([...stored.values()].map(({ MobileStatus }) => MobileStatus)).toEqual([status, status, status]);
      // Compares arrays of entries, so the state must match the stored records in sequence as well
      // as in content.
      expect(Object.entries(shown.at(-1) ?? {})).toEqual([...stored]);
    }
    // The initial state and one for each of the three changes. If the assignment and its tasks
    // reached the store one by one, there would be more.
    expect(shown).toHaveLength(4);
  },
);

it('leaves the time of the order at work alone when another order gets a status', async () => {
  const lamp = { OrderId: 'lamp', OrganizationId: 'north' };
  app = await startWithOrder({
    WorkOrder: [{ ...lamp, OrderTypeId: 'REPAIR' }],
    WorkOrderSchedulingAssignment: [
      { ...lamp, WorkOrderSchedulingAssignmentId: 'lamp-ada', UserId: 'ada@example.com' },
    ],
  });
  await app.store.dispatch.time.startTime(MobileStatuses.IN_PROGRESS);
  // Noted before the other order gets its status. The restart and the full sync below make the app
  // load its data again, so a timer that was altered only in storage would show up too.
  const { time: timer } = app.store.getState();
  await app.store.dispatch.status.storeStatus({ id: 'lamp-ada', status: 'REJECTED' });
  expect(app.store.getState().status['lamp-ada']?.MobileStatus).toBe('REJECTED');
  await app.restart();
  await app.store.dispatch.app.syncAppData(ESync.FULL);
  expect(app.store.getState().time).toEqual(timer);
});

it('fails for an unknown assignment', async () => {
  app = await startWithOrder();
  const change = app.store.dispatch.status.changeStatus({ id: 'gone', status: 'FINISHED' });
  await expect(change).rejects.toThrow();
  // The failure reaches the caller and is also reported, exactly once. Nothing is left behind in
  // the cloud.
  expect(app.reports.map(({ kind }) => kind)).toEqual(['error']);
  expect(statuses()).toEqual([]);
});

it('asks the cloud for a pool order before its work starts', async () => {
  const wosaId = 'lamp-free';
  // The assignment has no user and names a task that has no record yet.
  app = await startWithOrder({
    WorkOrder: [{ OrderId: 'lamp', OrderTypeId: 'REPAIR', OrganizationId: 'north', IsPoolOrder: true }],
    WorkOrderSchedulingAssignment: [
      {
        WorkOrderSchedulingAssignmentId: wosaId,
        OrderId: 'lamp',
        OrganizationId: 'north',
        TaskIds: ['lamp-0010'],
      },
    ],
  });
  const { device, store } = app;
  const start = () => store.dispatch.status.changeStatus({ id: wosaId, status: 'IN_PROGRESS' });
  device.requests.length = 0;
  expect(selectWosaLeader(store.getState(), wosaId)).toBe(true);

  const shown: string[] = [];
  const offline: string[] = [];
  // Keeps the two kinds of dialog apart: a refusal arrives as an alert with the cloud's text,
  // being offline as a modal that is recognized by its title.
  registerDialogs({
    showAlert: (_, text) => void shown.push(text),
    showModal: ({ title }) => void offline.push(String(title)),
  });
  device.cloud.refuse['initialize-pool-order-transactional-data'] = 409;
  await expect(start()).rejects.toThrow('The server refuses');
  // The cloud is asked before any status is stored, so a refusal leaves nothing to undo on the
  // device or in the cloud.
  expect(selectStatus(store.getState(), wosaId).status).toBe('OPEN');
  expect(shown).toEqual(['The server refuses initialize-pool-order-transactional-data.']);
  expect(statuses()).toEqual([]);

  device.goOffline();
  await expect(start()).rejects.toBeDefined();
  expect(offline).toEqual(["You're offline"]);
  device.goOnline();

  // The order's task is only created now.
  device.cloud.refuse = {};
  // Taking the order downloads the records again. Only because that happens before the status is
  // stored does the new task get one as well.
  device.cloud.records.put('WorkOrderTask', { TaskId: 'lamp-0010', OrderId: 'lamp' });
  await start();
  await expect.poll(statuses).toEqual([
    [wosaId, 'IN_PROGRESS'],
    ['lamp-0010', 'IN_PROGRESS'],
  ]);
  // The statuses have arrived by now, so the request that assigned the order is no longer the last
  // one but the one before.
  const prepare = device.requests.at(-2);
  expect(prepare).toMatchObject({
    name: 'initialize-pool-order-transactional-data',
    payload: { wosaId, email: 'ada@example.com' },
  });
  expect(store.getState().orders.byId.lamp?.IsPoolOrder).toBe(false);

  await store.dispatch.status.changeStatus({ id: wosaId, status: 'PAUSED' });
  // The two are the refused request and the successful one. The offline try fails before anything
  // is sent, and `PAUSED` needs no assignment by the cloud, since only `IN_PROGRESS` takes a pool
  // order.
  expect(calls().filter(name => name.startsWith('initialize'))).toHaveLength(2);
});

it('shows dispatched assignments as open, and tickets without a status as closed', async () => {
  const ticket = { StatusId: 'Ticket~7', ObjectId: '7', ObjectType: 'Ticket', StatusCategoryKey: 'OPEN' };
  app = await startWithOrder({
    Ticket: [{ TicketId: '7', OrganizationId: 'north' }],
    Status: [
      {
        StatusId: 'pump-ada',
        MobileStatus: 'DISPATCHED',
        WorkOrderSchedulingAssignmentId: 'pump-ada',
      },
      ticket,
    ],
  });
  const { dispatch, getState } = app.store;
  expect(getState().status['pump-ada']?.MobileStatus).toBe('OPEN');
  // The cloud has an open status for the ticket, but until `getPortalStatus` loads it the selector
  // answers with this closed one.
  const closed = { StatusCategoryKey: 'CLOSED', StatusCategoryTypeId: 'Ticket~CLOSED' };
  expect(selectPortalStatus(getState(), 'Ticket~7')).toEqual(closed);
  await dispatch.status.getPortalStatus('7');
  expect(selectPortalStatus(getState(), 'Ticket~7')).toMatchObject(ticket);
  // Loading the status of one ticket must add to the slice and not replace it, or the assignment's
  // status would be gone.
  expect(getState().status['pump-ada']).toBeDefined();
});
