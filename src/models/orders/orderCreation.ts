import { Api } from '~/core/api';
import { inTurns } from '~/core/async';
import { logFailure } from '~/core/log';
import { isOnline } from '~/core/network';
import { orReport, report } from '~/core/report';
import type { Dispatch, RootState } from '~/core/store';
import { ESync } from '~/core/sync';
import { UtilsManager } from '~/platform';
import { MobileStatuses, type RecordOf } from '~/schema';
import { type LocalWorkOrder, type NewOrder, toLocalOrder, toOrder } from './newOrder';
import { storeBelongings, toBelongings } from './orderBelongings';
import { enqueue, isWaiting, sendQueue } from './orderQueue';

type Order = RecordOf<'WorkOrder'>;

const HOUR = 3_600_000;
const failed = 'notifications:workOrder.error';

/** The effects of the model `orders` that create orders. */
export const creationEffects = (dispatch: Dispatch) => {
  const inTurn = inTurns();

  /** Answers the orders that are left in the queue, or undefined if sending failed. */
  const sendOrders = () =>
    inTurn(sendQueue).catch(failure => logFailure('Cannot send the queued orders: ', failure));

  /** A failure is only logged: the order is already stored, so its form must not send it again. */
  const reload = () =>
    dispatch.app.syncAppData(ESync.ORDER).catch(failure => logFailure('Cannot reload orders: ', failure));

  async function createHere(given: NewOrder, state: RootState): Promise<Order> {
    const { generateUUID } = UtilsManager;
    const drawn = Promise.all([generateUUID(), generateUUID(), toBelongings(given, state)]);
    const [OrderId, TaskId, belongings] = await orReport(drawn, failed);
    const order = toOrder(given, OrderId, TaskId, state);
    await orReport(Api.patch('WorkOrder', order, OrderId), failed);
    let assignmentId = '';
    try {
      await dispatch.tasks.createTask({
        TaskId,
        OrderId,
        title: given.Title,
        isFromOrderCreation: true,
        CheckListIds: given.CheckListIds ?? [],
        WorkPermitCheckListIds: given.WorkPermitCheckListIds ?? [],
        WorkCompleteCheckListIds: given.WorkCompleteCheckListIds ?? [],
      });
      assignmentId = await dispatch.workOrderSchedulingAssignment.createWorkOrderAssignment({
        OrderId,
        StartDate: given.StartDate,
        EndDate: given.StartDate + HOUR,
        TaskIds: [TaskId],
        MobileStatus: MobileStatuses.DISPATCHED,
      });
      // The status comes last, since it is sent at once. If the app is closed before that, the cloud doesn't get an
      // incomplete order.
      await storeBelongings(belongings, OrderId, assignmentId);
      await dispatch.status.changeStatus({ id: assignmentId, status: MobileStatuses.DISPATCHED });
    } catch (failure) {
      // Removes what was stored. The form stays open, and its next try creates a new order.
      await Promise.all([
        ...belongings.images.map(({ DocumentId }) => Api.delete('Attachment', DocumentId)),
        Api.delete('ObjectRelation', belongings.relation?.ObjectRelationId ?? ''),
        ...[assignmentId, TaskId].map(id => Api.delete('Status', id)),
        Api.delete('WorkOrderSchedulingAssignment', assignmentId),
        Api.delete('WorkOrderTask', TaskId),
        Api.delete('WorkOrder', OrderId),
      ]);
      await dispatch.workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments();
      throw failure;
    }
    dispatch.orders.addOrders({ [OrderId]: order });
    report('info', 'notifications:workOrder.added');
    void Api.uploadBosToCloud(
      ['WorkOrderTask', 'WorkOrder', 'WorkOrderSchedulingAssignment', 'Attachment', 'ObjectRelation'],
      true,
    ).then(reload);
    return order;
  }

  async function createInCloud(given: NewOrder, state: RootState): Promise<LocalWorkOrder> {
    const order = await orReport(toLocalOrder(given, state), failed);
    await orReport(enqueue(order), failed);
    void sendNew(order);
    return order;
  }

  async function sendNew(order: LocalWorkOrder): Promise<void> {
    if (await isOnline()) {
      const left = await sendOrders();
      if (left && !isWaiting(left, order)) return report('info', 'notifications:workOrder.added');
      report('error', failed);
    }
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
