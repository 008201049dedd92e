/*
 * Builds a large set of linked records, 2000 orders by default, in which a running number from
 * zero yields all ids. Order 507 thus has `part-507`, `task-507` and a finished status for that
 * part. There are at most 500 addresses, so it shares `address-7` with order 7.
 */
import type { Records } from '~host/cloud';

const DAY = 24 * 60 * 60 * 1000;

/** Planned repairs for the next two years, each with an assignment, a task, an address and a status. */
export function manyOrders(count = 2000): Records {
  const numbers = Array.from({ length: count }, (_, index) => index);
  const north = { OrganizationId: 'north' };
  // Starts lie 60 to 759 days ahead, and each order lasts a day: number 705 gives 705 % 700 = 5,
  // so it starts in 65 days and ends in 66. The clock is read at each call, so an order and its
  // assignment may differ by milliseconds.
  const toDates = (number: number) => ({
    StartDate: Date.now() + (60 + (number % 700)) * DAY,
    EndDate: Date.now() + (61 + (number % 700)) * DAY,
  });
  return {
    WorkOrder: numbers.map(number => ({
      ...north,
      ...toDates(number),
      OrderId: `order-${number}`,
      ExternalId: `9${(number * 7919) % 100_003}`,
      OrderTypeId: 'REPAIR',
      PriorityId: 'NORMAL',
      Title: `Routine check ${number}`,
      Description: 'Look after the bearings, the oil and the filter, and note the pressure. '.repeat(3),
      AddressId: `address-${number % 500}`,
    })),
    WorkOrderSchedulingAssignment: numbers.map(number => ({
      ...north,
      ...toDates(number),
      WorkOrderSchedulingAssignmentId: `part-${number}`,
      OrderId: `order-${number}`,
      UserId: 'ada@example.com',
      TaskIds: [`task-${number}`],
    })),
    WorkOrderTask: numbers.map(number => ({
      ...north,
      TaskId: `task-${number}`,
      OrderId: `order-${number}`,
      TaskCounter: '0010',
      Title: 'Check',
    })),
    Status: numbers.map(number => ({
      ...north,
      StatusId: `part-${number}`,
      ObjectId: `part-${number}`,
      ObjectType: 'WorkOrderSchedulingAssignment',
      WorkOrderSchedulingAssignmentId: `part-${number}`,
      OrderId: `order-${number}`,
      MobileStatus: 'FINISHED',
    })),
    Address: numbers.slice(0, 500).map(number => ({
      AddressId: `address-${number}`,
      Street: 'Long Road',
      HouseNumber: String(number),
      City: 'Springfield',
    })),
  };
}
