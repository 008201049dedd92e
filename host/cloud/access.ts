import {
  type EPERMISSION_LEVEL,
  type EPERMISSIONS_MOBILE,
  Pool,
  type PoolName,
  type RecordOf,
  sentPools,
} from '~/schema';
import type { RecordStore, StoredRecord } from './records';

const personalPools = new Set<PoolName>([
  ...sentPools,
  Pool.TicketAttachment,
  Pool.UserEvent,
  Pool.UserShift,
  Pool.WorkOrderAttachment,
]);

/** Whether only the users concerned get a pool's records. The records of all other pools go to everybody. */
export const isPersonal = (pool: PoolName) => personalPools.has(pool);

/**
 * Tells which personal records concern a user: the assignments given to the user (or to nobody yet, in the user's
 * organisations), their orders, the organisations' tickets, and all records that belong to one of these.
 */
export function accessOf(email: string, records: RecordStore) {
  const user = records.get(Pool.User, email);
  const organizations = new Set([user?.MainOrganizationId, ...(user?.Organizations ?? [])]);
  const isAuthor = (record: { ChangeControl?: unknown }) =>
    (record.ChangeControl as { UserId?: string } | undefined)?.UserId === email;

  const assignments = records.list(Pool.WorkOrderSchedulingAssignment);
  // A rejected assignment goes back to the office.
  const isRejected = (id = '') => records.get(Pool.Status, id)?.MobileStatus === 'REJECTED';
  const isGiven = ({
    WorkOrderSchedulingAssignmentId,
    UserId,
    AdditionalUserIds = [],
    OrganizationId,
  }: RecordOf<'WorkOrderSchedulingAssignment'>) => {
    if (isRejected(WorkOrderSchedulingAssignmentId)) return false;
    const people = [UserId, ...AdditionalUserIds].filter(Boolean);
    return people.length ? people.includes(email) : organizations.has(OrganizationId);
  };
  // Users who work on one part of a split assignment get the records of all its parts.
  const groups = new Set(assignments.filter(part => part.IsSplit && isGiven(part)).map(part => part.GroupId));
  const own = assignments.filter(part => isGiven(part) || (part.IsSplit && groups.has(part.GroupId)));

  // An order created on a device may arrive before its assignment. Until then only its author gets it.
  const assigned = new Set(assignments.map(({ OrderId }) => OrderId));
  const made = records.list(Pool.WorkOrder).filter(order => isAuthor(order) && !assigned.has(order.OrderId));
  const orders = new Set([...own, ...made].map(({ OrderId }) => OrderId));

  const origins = new Set([...orders].map(id => id && records.get(Pool.WorkOrder, id)?.TicketId));
  const tickets = records
    .list(Pool.Ticket)
    .filter(
      ticket =>
        isAuthor(ticket) ||
        organizations.has(ticket.OrganizationId) ||
        orders.has(ticket.ObjectId) ||
        origins.has(ticket.TicketId),
    );

  const reached = new Set<unknown>([
    email,
    ...own.map(assignment => assignment.WorkOrderSchedulingAssignmentId),
    ...orders,
    ...tickets.map(ticket => ticket.TicketId),
  ]);

  return (pool: PoolName, key: string, record: StoredRecord): boolean => {
    if (!isPersonal(pool)) return true;
    if (owners.includes(pool)) return reached.has(key);
    const owned = ownerFields.flatMap(field => record[field] ?? []).filter(isOwner);
    return owned.length ? owned.some(id => reached.has(id)) : isAuthor(record);
  };

  function isOwner(id: unknown) {
    return typeof id === 'string' && owners.some(pool => records.get(pool, id));
  }
}

const owners: readonly PoolName[] = [
  Pool.WorkOrderSchedulingAssignment,
  Pool.WorkOrder,
  Pool.Ticket,
  Pool.User,
];

const ownerFields = [
  'WorkOrderSchedulingAssignmentId',
  'OrderId',
  'WorkOrderId',
  'ObjectId',
  'FromObjectId',
  'ToObjectId',
  'UserId',
  'SentTo',
];

/** Whether one of the user's roles grants this permission at that level, or a higher one. */
export function isPermitted(
  email: string,
  permission: EPERMISSIONS_MOBILE,
  level: EPERMISSION_LEVEL,
  records: RecordStore,
) {
  const roles = records.get(Pool.User, email)?.Roles ?? [];
  return roles.some(({ RoleAssignmentId = '' }) => {
    const { Type, IsAdmin, Permissions } = records.get(Pool.RoleAssignment, RoleAssignmentId) ?? {};
    const given = Permissions?.find(({ Name }) => Name === permission);
    return Type === 'MOBILE' && (IsAdmin || Number(given?.Level) >= level);
  });
}
