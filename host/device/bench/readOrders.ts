import { BOQueryBuilder, DataManager } from '~/platform';

/** Reads 2,000 assignments with their orders and statuses. */
export const readOrders = () =>
  DataManager.queryBusinessObjects(
    new BOQueryBuilder('WorkOrderSchedulingAssignment')
      .setJoins([
        'JOIN "WorkOrder" ON "WorkOrder".OrderId = "WorkOrderSchedulingAssignment".OrderId',
        'JOIN "Status" ON "Status".OrderId = "WorkOrderSchedulingAssignment".OrderId',
      ])
      .setLimit('2000')
      .build(),
  );
