/*
 * Answers a team lead's calls to list waiting orders, look into one, and create, change or delete
 * assignments. The handlers limit the lead to certain organisations through `organizationsOf` or
 * `findOrder`, and refuse by way of `check`. Who has a task is worked out anew from the `TaskIds`
 * of the stored assignments, and progress from status records kept under the ids of assignments
 * and tasks. The writing handlers finish their checks before they store or remove anything, so a
 * refused call leaves the records as they were.
 */
import { EPERMISSION_LEVEL, type MobileStatuses, Pool, type RecordOf } from '~/schema';
import { type Answer, type Caller, Refusal } from './answer';
import { type Condition, type Fields, findEntries, type Sort } from './findEntries';
import { findTitle, isPast } from './histories';
import type { RecordStore } from './records';

/** The orders of a team lead's organisations that wait for technicians, and the assignments that the lead makes. */

type Part = RecordOf<'WorkOrderSchedulingAssignment'>;

interface Question {
  organizationIds: string[];
  language: string;
  options: {
    /** Counted from 1. */
    page: number;
    pageLimit: number;
    /**
     * An empty object asks for no particular order.
     */
    sortOption: Partial<Sort>;
    query: { key: string | string[]; value: string | string[] }[];
  };
}

interface AssignmentRequest {
  orderId: string;
  userId: string;
  additionalUserIds: string[];
  taskIds: string[];
  startDate: number;
  endDate: number;
  status: MobileStatuses;
  /** The assignment's id; "" for a new one. */
  key: string;
}

/**
 * The only fields by which a device can search and sort. Both ids stand for the external one if
 * there is one, and a missing start becomes an empty string.
 */
const fields: Fields<RecordOf<'WorkOrder'>> = {
  OrderId: order => order.ExternalId || order.OrderId,
  ExternalId: order => order.ExternalId || order.OrderId,
  Title: order => order.Title,
  OrderTypeId: order => order.OrderTypeId,
  PriorityId: order => order.PriorityId,
  StartDate: order => String(order.StartDate ?? ''),
};

const partsOf = (records: RecordStore, orderId?: string) =>
  records.list(Pool.WorkOrderSchedulingAssignment).filter(({ OrderId }) => OrderId === orderId);

const tasksOf = (records: RecordStore, orderId?: string) =>
  records.list(Pool.WorkOrderTask).filter(({ OrderId }) => OrderId === orderId);

/**
 * An assignment without a status record counts as open.
 */
const statusOf = (records: RecordStore, { WorkOrderSchedulingAssignmentId = '' }: Part) =>
  records.get(Pool.Status, WorkOrderSchedulingAssignmentId)?.MobileStatus ?? 'OPEN';

/**
 * The assertion also narrows the type, so callers can use an order or assignment without another
 * test once it has been checked.
 */
function check(isFine: unknown, status: number, reason: string): asserts isFine {
  if (!isFine) throw new Refusal(status, reason);
}

/** The organisations whose orders the user plans. */
function organizationsOf({ user, records, may }: Caller) {
  check(may('TEAM_BACKLOG', EPERMISSION_LEVEL.READ), 403, 'You may not plan orders.');
  const { MainOrganizationId, Organizations = [] } = records.get(Pool.User, user) ?? {};
  // Dropping empty ids matters: with undefined in the set, a user without a main organisation
  // would match orders that have no organisation.
  return new Set([MainOrganizationId, ...Organizations].filter(Boolean));
}

function findOrder(orderId: string, caller: Caller) {
  const order = caller.records.get(Pool.WorkOrder, orderId);
  // For a lead, an order of another organisation looks the same as one that doesn't exist.
  check(order && organizationsOf(caller).has(order.OrganizationId), 404, 'There is no such order.');
  return order;
}

/**
 * An order waits while one of its tasks belongs to nobody. One that a team lead has given out stays until somebody begins
 * to work on it, so that the lead can still change that.
 */
function isWaiting(records: RecordStore) {
  // These sets are built once for all orders. The function returned only looks them up, so it
  // describes the records as they were at this moment.
  const parts = records.list(Pool.WorkOrderSchedulingAssignment);
  const given = new Set(parts.flatMap(({ TaskIds = [] }) => TaskIds));
  // `writeAssignment` stores the lead's id in `ChangeControl`. An assignment without such an id
  // doesn't keep its order waiting.
  const isPlannedHere = (part: Part) =>
    part.ChangeControl?.UserId && ['OPEN', 'DISPATCHED'].includes(statusOf(records, part));
  // Tasks and assignments both carry an `OrderId`, so they can share one list. If one of three
  // tasks is assigned, the other two keep the order here. If all three are, only an open or
  // dispatched assignment of a lead does.
  const waiting = new Set(
    [
      ...records.list(Pool.WorkOrderTask).filter(({ TaskId = '' }) => !given.has(TaskId)),
      ...parts.filter(isPlannedHere),
    ].map(({ OrderId }) => OrderId),
  );
  const isOver = isPast(records);
  return (order: RecordOf<'WorkOrder'>) => waiting.has(order.OrderId) && !order.IsPoolOrder && !isOver(order);
}

const readBacklog: Answer<Question> = ({ organizationIds, language, options }, caller) => {
  const { records } = caller;
  const { page, pageLimit, sortOption, query } = options;
  const own = organizationsOf(caller);
  // The organisations asked for can narrow the lead's own ones but never add to them.
  const waiting = records
    .list(Pool.WorkOrder)
    .filter(({ OrganizationId = '' }) => own.has(OrganizationId) && organizationIds.includes(OrganizationId))
    .filter(isWaiting(records));
  const conditions = query.map(({ key, value }): Condition => ({ key: [key].flat(), value }));
  const sorts = sortOption.sortField ? [sortOption as Sort] : [];
  const found = findEntries(waiting, fields, conditions, sorts);
  // With 120 orders and a limit of 50, page 3 takes the entries from 100 up to 150, which are the
  // last 20, and `pageCount` is 2.4 rounded up to 3. A page past the end is empty.
  return {
    data: found
      .slice((page - 1) * pageLimit, page * pageLimit)
      .map(order => summarise(order, records, language)),
    page,
    pageCount: Math.ceil(found.length / pageLimit),
    itemCount: found.length,
  };
};

function summarise(order: RecordOf<'WorkOrder'>, records: RecordStore, language: string) {
  const { Street, HouseNumber, PostalCode, City } = records.get(Pool.Address, order.AddressId ?? '') ?? {};
  const tasks = tasksOf(records, order.OrderId);
  // Tasks of all the order's assignments count, whatever their status.
  const given = new Set(partsOf(records, order.OrderId).flatMap(({ TaskIds = [] }) => TaskIds));
  return {
    WorkOrder: order,
    Address: [[Street, HouseNumber].filter(Boolean).join(' '), [PostalCode, City].filter(Boolean).join(' ')]
      .filter(Boolean)
      .join(', '),
    Partner: records.get(Pool.BusinessPartner, order.BusinessPartnerId ?? '')?.BusinessPartnerName,
    Asset: { Title: findTitle(records, order.AssetId, language) },
    AssetLocation: { Title: findTitle(records, order.AssetLocationId, language) },
    Tasks: tasks.map(({ TaskCounter }) => TaskCounter),
    TasksCount: tasks.length,
    AssignedTasksCount: tasks.filter(({ TaskId = '' }) => given.has(TaskId)).length,
  };
}

const readDetails: Answer<{ orderId: string }> = ({ orderId }, caller) => {
  const { records } = caller;
  // Called only for its checks; it throws if the lead may not see the order.
  findOrder(orderId, caller);
  const parts = partsOf(records, orderId);
  const tasks = tasksOf(records, orderId);
  const people = parts.flatMap(({ UserId = '', AdditionalUserIds = [] }) => [UserId, ...AdditionalUserIds]);
  // Leaves out ids for which nothing is found. Somebody who appears in several assignments ends up
  // as one entry.
  const byId = <Value>(ids: string[], find: (id: string) => Value | undefined) =>
    Object.fromEntries(ids.flatMap(id => (find(id) ? [[id, find(id)]] : [])));
  return {
    Assignments: parts.map(part => ({ ...part, MobileStatus: statusOf(records, part) })),
    Tasks: tasks,
    Status: byId(
      tasks.map(({ TaskId = '' }) => TaskId),
      id => records.get(Pool.Status, id),
    ),
    Users: byId(people, email => {
      // An assignment given to nobody yields an empty e-mail address, which `byId` drops. Somebody
      // without a user record still gets an entry, with the address but no names.
      const { FirstName, LastName } = records.get(Pool.User, email) ?? {};
      return email && { Email: email, FirstName, LastName };
    }),
  };
};

/** Gives tasks of an order to a team, or changes who does them and when. */
const writeAssignment: Answer<AssignmentRequest> = (asked, caller) => {
  const { records, may, user } = caller;
  const { orderId, userId, additionalUserIds, startDate, endDate, key } = asked;
  const order = findOrder(orderId, caller);
  const stored = key ? records.get(Pool.WorkOrderSchedulingAssignment, key) : undefined;
  if (key) {
    check(may('TEAM_BACKLOG_EDIT', EPERMISSION_LEVEL.READ), 403, 'You may not change assignments.');
    // Covers a deleted assignment, where `stored` is undefined, as well as a key that belongs to
    // another order.
    check(stored?.OrderId === orderId, 409, 'Somebody else has deleted this assignment.');
    check(statusOf(records, stored) !== 'FINISHED', 409, 'This work is finished already.');
  } else check(may('TEAM_BACKLOG_CREATE'), 403, 'You may not assign orders.');

  const team = [userId, ...additionalUserIds];
  // A new assignment is compared with the lead alone, so leads can take work themselves without
  // the permission to choose others.
  const former = stored ? [stored.UserId, ...(stored.AdditionalUserIds ?? [])] : [user];
  // The sequence of people doesn't matter: the same two in reverse are no change.
  const isTeamChanged = team.length !== former.length || team.some(email => !former.includes(email));
  check(!isTeamChanged || may('TEAM_BACKLOG_ADD_USER'), 403, 'You may not choose who does the work.');
  check(
    team.every(email => records.get(Pool.User, email)),
    404,
    'This colleague is unknown.',
  );
  check(startDate < endDate, 400, 'The work has to end after its start.');

  // Some of the tasks may have been deleted while the lead's form was open.
  const own = tasksOf(records, orderId).map(({ TaskId }) => TaskId);
  // Deleted tasks are dropped silently; the call is refused only if none remains.
  const taskIds = asked.taskIds.filter(id => own.includes(id));
  check(taskIds.length, 400, 'The order has no such task.');
  // The assignment being changed is left out, or its own tasks would count as taken. For a new one
  // the key is empty and the order's other assignments all stay in.
  const others = partsOf(records, orderId).filter(part => part.WorkOrderSchedulingAssignmentId !== key);
  const isTaken = others.some(({ TaskIds = [] }) => TaskIds.some(id => taskIds.includes(id)));
  check(!isTaken, 409, 'Somebody else has this task already.');

  const id = key || crypto.randomUUID();
  // The sequence of the spread matters. A new assignment forms a group of its own, while a changed
  // one keeps its stored `GroupId` and `IsSplit`. The fields after `stored` replace the old
  // values.
  records.put(Pool.WorkOrderSchedulingAssignment, {
    GroupId: id,
    IsSplit: false,
    ...stored,
    WorkOrderSchedulingAssignmentId: id,
    OrderId: orderId,
    OrganizationId: order.OrganizationId,
    UserId: userId,
    AdditionalUserIds: additionalUserIds,
    TaskIds: taskIds,
    StartDate: startDate,
    EndDate: endDate,
    ChangeControl: { UserId: user },
  });
  // A task that leaves the assignment loses its status, so the next technician doesn't inherit any
  // progress.
  const dropped = stored?.TaskIds?.filter(taskId => !taskIds.includes(taskId)) ?? [];
  for (const taskId of dropped) records.remove(Pool.Status, taskId);
  // The assignment is stored already, but its status record isn't, so `statusOf` still gives the
  // former status here.
  if (!stored || statusOf(records, stored) !== asked.status) {
    const status = { WorkOrderSchedulingAssignmentId: id, OrderId: orderId, MobileStatus: asked.status };
    // Writes one status for the assignment and one for each task. Each uses its object's id as
    // `StatusId`, the key by which `statusOf` and `readDetails` look it up.
    for (const ObjectId of [id, ...taskIds])
      records.put(Pool.Status, {
        ...status,
        OrganizationId: order.OrganizationId,
        StatusId: ObjectId,
        ObjectId,
        ObjectType: ObjectId === id ? 'WorkOrderSchedulingAssignment' : 'WorkOrderTask',
      });
  }
  return true;
};

const deleteAssignment: Answer<{ key: string }> = ({ key }, caller) => {
  const { records, may } = caller;
  check(may('TEAM_BACKLOG_DELETE', EPERMISSION_LEVEL.READ), 403, 'You may not delete assignments.');
  const stored = records.get(Pool.WorkOrderSchedulingAssignment, key);
  check(stored, 404, 'Somebody else has deleted this assignment.');
  // The key alone says nothing about the organisation, so the assignment's order has to pass the
  // lead's checks too.
  findOrder(stored.OrderId ?? '', caller);
  check(statusOf(records, stored) !== 'FINISHED', 409, 'This work is finished already.');
  records.remove(Pool.WorkOrderSchedulingAssignment, key);
  // The statuses go along with the assignment. Its tasks then belong to nobody, which is what lets
  // `isWaiting` pick up the order again.
  for (const id of [key, ...(stored.TaskIds ?? [])]) records.remove(Pool.Status, id);
  return true;
};

export const backlogAnswers = {
  'read-team-backlog-basic': readBacklog,
  'read-team-backlog-detailed': readDetails,
  'write-team-backlog-assignment': writeAssignment,
  'delete-team-backlog-assignment': deleteAssignment,
};
