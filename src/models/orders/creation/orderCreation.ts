/*
 * Creates an order in one of two ways and tells the user how it went. With direct processing the
 * device makes the records itself, saves them together and uploads them afterwards. Otherwise the
 * order goes into the stored queue and a run of that queue asks the cloud to create it. In both
 * cases the caller gets its answer once the order is stored, and sending goes on in the
 * background.
 */
import { Api, changeOf, save } from '~/core/api';
import { inTurns } from '~/core/async';
import { logFailure } from '~/core/log';
import { isOnline } from '~/core/network';
import { orReport, report } from '~/core/report';
import type { Dispatch, RootState } from '~/core/store';
import { UtilsManager } from '~/platform';
import { MobileStatuses, type RecordOf } from '~/schema';
import { toStatusChanges } from '../status';
import {
  type LocalWorkOrder,
  type NewOrder,
  toFirstTask,
  toLocalOrder,
  toOrder,
  toOwnAssignment,
} from './newOrder';
import { toBelongingChanges, toBelongings } from './orderBelongings';
import { enqueue, findWaiting, letGo, replace, sendQueue } from './orderQueue';
import { offerCorrections } from './refusedOrders';

type Order = RecordOf<'WorkOrder'>;

const failed = 'notifications:workOrder.error';

/** The effects of the model `orders` that create orders. */
export const creationEffects = (dispatch: Dispatch) => {
  // Runs of the queue have to follow one another: two at once would read the same orders and send
  // them twice.
  const inTurn = inTurns();

  /** Answers the orders that are left in the queue, or undefined if sending failed. */
  const sendOrders = async () => {
    const left = await inTurn(() => sendQueue(offerCorrections)).catch(failure =>
      logFailure('Cannot send the queued orders: ', failure),
    );
    // After a failure `left` is undefined, which differs from 0 as well, so orders count as unsent
    // unless the queue is known to be empty.
    dispatch.appError.setUnsentOrders(left?.length !== 0);
    return left;
  };

  async function createHere(given: NewOrder, state: RootState): Promise<Order> {
    const { generateUUID } = UtilsManager;
    // The ids are needed before any record is built, since the order, its task and its assignment
    // refer to one another.
    const ids = Promise.all([generateUUID(), generateUUID(), generateUUID()]);
    const [OrderId, TaskId, assignmentId] = await orReport(ids, failed);
    const order = toOrder(given, OrderId, TaskId, state);
    const task = toFirstTask(given, OrderId, TaskId, state);
    const assignment = toOwnAssignment(given, OrderId, TaskId, assignmentId, state);
    const belongings = await orReport(
      toBelongingChanges(toBelongings(given, state), OrderId, assignmentId),
      failed,
    );
    const { orders, tasks, workOrderSchedulingAssignment: assignments } = dispatch;
    const changes = [
      changeOf('WorkOrder', OrderId, order, {}, stored => orders.addOrders({ [OrderId]: stored })),
      changeOf('WorkOrderTask', TaskId, task, {}, stored => tasks.addTasks({ [TaskId]: stored })),
      changeOf('WorkOrderSchedulingAssignment', assignmentId, assignment, {}, stored =>
        assignments.addAssignments({ [assignmentId]: stored }),
      ),
      ...toStatusChanges(assignment, MobileStatuses.DISPATCHED, { taskIds: [TaskId] }),
      ...belongings,
    ];
    // One save for everything, so either all records exist or none. A corrected order leaves the
    // queue in the same save, which fails if it is no longer there.
    await orReport(given.refused ? replace(given.refused, [], changes) : save(changes), failed);
    report('info', 'notifications:workOrder.added');
    void Api.uploadBosToCloud(
      ['WorkOrderTask', 'WorkOrder', 'WorkOrderSchedulingAssignment', 'Status', 'ObjectRelation'],
      true,
    ).then(isSent => {
      // A failed upload only sets the mark. `sendRecords` runs in either case.
      if (!isSent) dispatch.appError.setSyncError(true);
      void dispatch.app.sendRecords();
    });
    return order;
  }

  async function createInCloud(given: NewOrder, state: RootState): Promise<LocalWorkOrder> {
    const order = await orReport(toLocalOrder(given, state), failed);
    await orReport(given.refused ? replace(given.refused, [order]) : enqueue(order), failed);
    // Only after the replacement is stored, since until then the refused order must not be sent,
    // and before the run that sends the new one.
    if (given.refused) letGo();
    void sendNew(order);
    return order;
  }

  async function sendNew(order: LocalWorkOrder): Promise<void> {
    if (await isOnline()) {
      const left = await sendOrders();
      // An order that the cloud has created may stay in the queue for its pictures. It isn't found
      // here and so counts as added.
      const waiting = left && findWaiting(left, order);
      if (left && !waiting) return report('info', 'notifications:workOrder.added');
      report('error', failed);
      // A refused order needs a correction, so the message that it will be sent later would
      // mislead. After other failures that message follows the error.
      if (waiting?.refusal) return;
    }
    dispatch.appError.setUnsentOrders(true);
    report('info', 'notifications:workOrder.addedOffline');
  }

  return {
    /**
     * Creates an order, either on the device or in the cloud. In the second case it waits in a queue until there is a
     * connection. Answers as soon as the order is stored or queued; it is sent in the background.
     */
    createWorkOrder: (given: NewOrder, state: RootState): Promise<Order | LocalWorkOrder> =>
      given.hasDirectProcessing ? createHere(given, state) : createInCloud(given, state),

    /** Sends the queued orders to the cloud. Answers whether the queue is empty afterwards. */
    uploadLocalWorkOrders: async (): Promise<boolean> => (await sendOrders())?.length === 0,
  };
};
