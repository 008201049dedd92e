import { Pool, schema } from '~/schema';
import { type Answer, Refusal } from './answer';
import type { RecordIn, RecordStore } from './records';
import type { Uploaded } from './rules';

/** Gives a pool order to the technician who starts it, unless somebody was faster. */
export const takePoolOrder: Answer<{ wosaId: string }> = ({ wosaId }, { records, user, sees }) => {
  const assignment = records.get(Pool.WorkOrderSchedulingAssignment, wosaId);
  const order = records.get(Pool.WorkOrder, assignment?.OrderId ?? '');
  const isFree = !assignment?.UserId || assignment.UserId === user;
  if (!assignment || !order || !isFree || !sees(Pool.WorkOrderSchedulingAssignment, wosaId))
    throw new Refusal(409, 'Somebody else has taken this order.');
  records.put(Pool.WorkOrderSchedulingAssignment, { ...assignment, UserId: user });
  records.put(Pool.WorkOrder, { ...order, IsPoolOrder: false });
};

/** How long a part of a split order stays reserved for the technician who may begin it, in milliseconds. */
const RESERVED = 10 * 60_000;

/**
 * Lets a technician begin a part of a split order, unless somebody is working on another part or has just been allowed
 * to. The permits come between the answer and the new status.
 */
export function createSplitStart(now: () => number): Answer<{ wosaId: string; groupId: string }> {
  const reservations = new Map<string, { id: string; by: string; status?: object; until: number }>();
  return ({ wosaId, groupId }, { records, user }) => {
    const reserved = reservations.get(groupId);
    const isFree = (part: Part) => {
      const { WorkOrderSchedulingAssignmentId: id = '' } = part;
      const status = records.get(Pool.Status, id);
      const isReserved = reserved?.id === id && reserved.status === status && now() < reserved.until;
      // The office may have given the part to somebody else since. A pool order belongs to nobody until its work begins.
      const isAboutToStart = isReserved && (!part.UserId || isOn(part, reserved.by));
      const writer = (status as Uploaded | undefined)?.ChangeControl?.UserId;
      const isInWork = status?.MobileStatus === 'IN_PROGRESS' && (!writer || isOn(part, writer));
      return id === wosaId || (!isInWork && !isAboutToStart);
    };
    if (!partsOf(records, groupId).every(isFree))
      throw new Refusal(409, 'Somebody else is working on this order.');
    const status = records.get(Pool.Status, wosaId);
    reservations.set(groupId, { id: wosaId, by: user, status, until: now() + RESERVED });
  };
}

/** Whether a technician works on this part, alone or with others. */
const isOn = ({ UserId, AdditionalUserIds = [] }: Part, technician: string) =>
  [UserId, ...AdditionalUserIds].includes(technician);

type Part = RecordIn<'WorkOrderSchedulingAssignment'>;

const partsOf = (records: RecordStore, groupId?: string) =>
  records.list(Pool.WorkOrderSchedulingAssignment).filter(part => part.IsSplit && part.GroupId === groupId);

/** If the given status finishes a part of a split order, all other parts and their tasks are finished, too. */
export function closeSplitOrder(records: RecordStore, statusId: string) {
  const finished = records.get(Pool.Status, statusId);
  const own = records.get(Pool.WorkOrderSchedulingAssignment, statusId);
  if (!own?.IsSplit || finished?.MobileStatus !== 'FINISHED') return;
  for (const { WorkOrderSchedulingAssignmentId: part = '', TaskIds = [] } of partsOf(records, own.GroupId))
    for (const id of [part, ...TaskIds]) {
      const status = records.get(Pool.Status, id);
      if (status?.MobileStatus === 'FINISHED' || status?.MobileStatus === 'REJECTED') continue;
      const ObjectType = id === part ? Pool.WorkOrderSchedulingAssignment : Pool.WorkOrderTask;
      records.put(Pool.Status, {
        ...finished,
        StatusId: id,
        ObjectId: id,
        ObjectType,
        WorkOrderSchedulingAssignmentId: part,
        ChangeControl: undefined,
      });
    }
}

/** Hands an assignment over to a colleague, unless the office was faster. */
export const reassign: Answer<{ wosaId: string; newUser: string }> = (
  { wosaId, newUser },
  { records, sees, may },
) => {
  if (!may('REASSIGN_WORKORDER')) throw new Refusal(403, 'You may not reassign orders.');
  const assignment = records.get(Pool.WorkOrderSchedulingAssignment, wosaId);
  if (!assignment || !sees(Pool.WorkOrderSchedulingAssignment, wosaId))
    throw new Refusal(409, 'The office has given this order to somebody else.');
  if (!records.get(Pool.User, newUser)) throw new Refusal(404, 'This colleague is unknown.');
  const AdditionalUserIds = assignment.AdditionalUserIds?.filter(helper => helper !== newUser);
  records.put(Pool.WorkOrderSchedulingAssignment, { ...assignment, UserId: newUser, AdditionalUserIds });
};

/** An order as a device requests it. Its fields are those of the records, but begin with a small letter. */
interface RequestedOrder {
  title: string;
  organizationId: string;
  /** ISO texts. An order without an end has "" here. */
  startDate: string;
  endDate: string;
  workOrderTasks: { taskId: string; title: string; taskCounter: string }[];
}

const HOUR = 3_600_000;

/**
 * Creates an order with its tasks and assigns it to the caller. A repeated request gets the order that was created
 * first.
 */
export const writeOrder: Answer<RequestedOrder> = (asked, { records, user, may }) => {
  if (!may('CREATE_WORKORDER')) throw new Refusal(403, 'You may not create orders.');
  const known = asked.workOrderTasks
    .map(({ taskId }) => records.get(Pool.WorkOrderTask, taskId)?.OrderId)
    .find(Boolean);
  if (known) return { OrderIds: [known] };

  const OrderId = crypto.randomUUID();
  const StartDate = Date.parse(asked.startDate) || Date.now();
  const OrganizationId = asked.organizationId;
  const tasks = asked.workOrderTasks.map(task => fieldsOf(Pool.WorkOrderTask, task));
  const order = fieldsOf(Pool.WorkOrder, asked);

  records.put(Pool.WorkOrder, {
    ...order,
    OrderId,
    ExternalId: String(4_000_000 + records.list(Pool.WorkOrder).length),
    AddressId: records.get(Pool.Asset, order.AssetId || order.AssetLocationId || '')?.AddressId,
    StartDate,
    EndDate: Date.parse(asked.endDate) || undefined,
    IsPoolOrder: false,
    WorkOrderTasks: tasks.map(({ TaskId, Title, TaskCounter }) => ({
      OrganizationId,
      TaskCounter,
      TaskId,
      Title,
    })),
  });
  for (const task of tasks) records.put(Pool.WorkOrderTask, { ...task, OrderId });
  const id = crypto.randomUUID();
  records.put(Pool.WorkOrderSchedulingAssignment, {
    WorkOrderSchedulingAssignmentId: id,
    GroupId: id,
    OrderId,
    OrganizationId,
    UserId: user,
    StartDate,
    EndDate: StartDate + HOUR,
    TaskIds: tasks.flatMap(({ TaskId }) => TaskId ?? []),
  });
  return { OrderIds: [OrderId] };
};

function fieldsOf<P extends 'WorkOrder' | 'WorkOrderTask'>(pool: P, asked: object): RecordIn<P> {
  const fields = Object.entries(asked).map(([name, value]) => [
    name[0]?.toUpperCase() + name.slice(1),
    value,
  ]);
  return Object.fromEntries(fields.filter(([name]) => name in schema[pool].fields)) as RecordIn<P>;
}
