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

  /** Answers what is left in the queue, or nothing when nobody can tell. */
  const sendOrders = () =>
    inTurn(sendQueue).catch(failure => logFailure('Cannot send the queued orders: ', failure));

  /** Whatever this meets, the order is stored: its form must not send it again. */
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
      // The status comes last: it is sent at once, and an app closed meanwhile must leave no half order behind.
      await storeBelongings(belongings, OrderId, assignmentId);
      await dispatch.status.changeStatus({ id: assignmentId, status: MobileStatuses.DISPATCHED });
    } catch (failure) {
      // The form stays open, and what it sends next must not stand beside half an order.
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
    await Api.uploadBosToCloud(
      ['WorkOrderTask', 'WorkOrder', 'WorkOrderSchedulingAssignment', 'Attachment', 'ObjectRelation'],
      true,
    );
    await reload();
    report('info', 'notifications:workOrder.added');
    return order;
  }

  async function createInCloud(given: NewOrder, state: RootState): Promise<LocalWorkOrder> {
    const order = await orReport(toLocalOrder(given, state), failed);
    await orReport(enqueue(order), failed);
    if (await isOnline()) {
      const left = await sendOrders();
      if (left && !isWaiting(left, order)) {
        report('info', 'notifications:workOrder.added');
        return order;
      }
      report('error', failed);
    }
    report('info', 'notifications:workOrder.addedOffline');
    return order;
  }

  return {
    /** Stores the order here, or has the cloud make it as soon as there is a connection. */
    createWorkOrder: (given: NewOrder, state: RootState): Promise<Order | LocalWorkOrder> =>
      given.hasDirectProcessing ? createHere(given, state) : createInCloud(given, state),

    /** Has the cloud make the orders that wait for it. Answers whether nothing is left to do. */
    uploadLocalWorkOrders: async (): Promise<boolean> => (await sendOrders())?.length === 0,
  };
};
