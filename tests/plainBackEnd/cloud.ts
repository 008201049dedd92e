import type { StoredRecord } from '~/platform';
import { type PoolName, schema } from '~/schema';

/** The answer to an integration call, with a status as in HTTP. */
interface Answer {
  status: number;
  message?: string;
  data?: unknown;
}

/** A record as the app uploads it: `data` is the record as JSON text. */
export interface Upload {
  poolname: PoolName;
  key: string;
  data: string;
}

export type PlainCloud = ReturnType<typeof createPlainCloud>;

/** By these fields a record belongs to an assignment or an order. The first one that is filled counts. */
const ownerFields = ['WorkOrderSchedulingAssignmentId', 'OrderId', 'WorkOrderId', 'ObjectId'];

/**
 * The least cloud on which the app works. It keeps whole records, and the last one that arrives counts. A call is accepted or
 * refused as a whole, and the answer doesn't tell which of its records was the reason.
 */
export function createPlainCloud(
  records: { [Pool in PoolName]?: object[] },
  /** Whether a record gets the time at which the cloud has accepted it, in place of the device's. */
  { hasOwnTimes = false } = {},
) {
  const pools = new Map<PoolName, Map<string, StoredRecord>>();
  let time = 0;
  const now = () => {
    time = Math.max(Date.now(), time + 1);
    return time;
  };
  const all = (pool: PoolName) => [...(pools.get(pool)?.values() ?? [])];
  const keyOf = (pool: PoolName, record: StoredRecord) => String(record[schema[pool].key]);

  function put(pool: PoolName, record: StoredRecord) {
    const held = pools.get(pool) ?? new Map();
    pools.set(pool, held.set(keyOf(pool, record), record));
  }

  function accept({ poolname, data }: Upload) {
    const record: StoredRecord = JSON.parse(data);
    // An edited order comes under another key. Its changes belong to the order itself.
    const key = keyOf(poolname, record);
    const held = cloud.get(poolname, key);
    const stamp = record.ChangeControl as StoredRecord;
    const ChangeControl = { ...stamp, Source: 'BAC', TimeStamp: hasOwnTimes ? now() : stamp.TimeStamp };
    if (stamp.Deleted) return pools.get(poolname)?.delete(key);
    if (poolname !== 'WorkOrderSchedulingAssignment' || !held)
      return put(poolname, { ...record, ChangeControl });
    // Technicians only add tasks to an assignment. The device may not have heard of its new owner.
    const tasks = [held.TaskIds, record.TaskIds].flatMap(ids => (ids as string[] | undefined) ?? []);
    put(poolname, { ...held, TaskIds: [...new Set(tasks)], ChangeControl });
  }

  /** Creates an order for the user. One that arrives twice is known by its task. */
  function createOrder(
    user: string,
    { workOrderTasks, title, orderTypeId, organizationId }: NewOrder,
  ): Answer {
    const [{ taskId: TaskId }] = workOrderTasks;
    const known = cloud.get('WorkOrderTask', TaskId)?.OrderId as string | undefined;
    const OrderId = known ?? `order-${TaskId}`;
    const data = cloud.answersOrderIds ? { OrderIds: [OrderId] } : {};
    if (known) return { status: 200, data };
    const common = { OrderId, OrganizationId: organizationId };
    cloud.write('WorkOrder', { ...common, Title: title, OrderTypeId: orderTypeId });
    cloud.write('WorkOrderTask', { ...common, TaskId });
    const assignment = { WorkOrderSchedulingAssignmentId: `${OrderId}-1`, UserId: user, TaskIds: [TaskId] };
    cloud.write('WorkOrderSchedulingAssignment', { ...common, ...assignment });
    return { status: 200, data };
  }

  const cloud = {
    /** All integration calls, in the order in which they came. */
    calls: [] as { name: string; payload: unknown }[],
    /** The records that devices have sent since this was asked last, such as "Comment note". */
    takeSent: () =>
      cloud.calls
        .splice(0)
        .flatMap(({ name, payload }) => (name === 'create-update-bo' ? (payload as Upload[]) : []))
        .map(({ poolname, key }) => `${poolname} ${key}`),
    /** The keys of records with which a call is refused. */
    refused: new Set<string>(),
    /** While this is set, all calls with records are refused. */
    refusesAll: false,
    refusalStatus: 400,
    /** Whether the answer to a new order tells its id. */
    answersOrderIds: true,

    get: (pool: PoolName, key: string) => pools.get(pool)?.get(key),

    /** Creates or corrects a record, as the office does. */
    write(pool: PoolName, record: StoredRecord) {
      const held = cloud.get(pool, keyOf(pool, record));
      const stamp = {
        UserId: '',
        ...(held?.ChangeControl as object),
        Deleted: '',
        Source: 'BAC',
        TimeStamp: now(),
      };
      put(pool, { ...held, ...record, ChangeControl: stamp });
    },

    answer(user: string, name: string, payload: unknown): Answer {
      cloud.calls.push({ name, payload });
      if (name === 'write-work-orders-mobile') return createOrder(user, payload as NewOrder);
      if (name === 'read-user-mobile') return { status: 200, data: { Settings: { IsUserActive: true } } };
      if (name !== 'create-update-bo') return { status: 404, message: `There is no ${name}.` };
      const uploads = payload as Upload[];
      const message = 'Not accepted.';
      if (cloud.refusesAll || uploads.some(({ key }) => cloud.refused.has(key)))
        return { status: cloud.refusalStatus, message, data: { success: false, message } };
      for (const upload of uploads) accept(upload);
      return { status: 200 };
    },

    /** All that a device of this user should have: what belongs to the user's orders, and what belongs to everybody. */
    recordsOf(user: string) {
      const own = all('WorkOrderSchedulingAssignment').filter(
        ({ UserId, AdditionalUserIds }) =>
          UserId === user || (AdditionalUserIds as string[] | undefined)?.includes(user),
      );
      const reached = own.flatMap(({ WorkOrderSchedulingAssignmentId: id, OrderId }) => [id, OrderId]);
      const isFor = (record: StoredRecord) => {
        const owner = ownerFields.map(name => record[name]).find(Boolean);
        const { UserId: author } = (record.ChangeControl ?? {}) as { UserId?: string };
        return owner ? reached.includes(owner) : !author || author === user;
      };
      return [...pools].flatMap(([pool, held]) =>
        [...held].flatMap(([key, record]) => (isFor(record) ? { pool, key, record } : [])),
      );
    },
  };
  for (const [pool, given] of Object.entries(records))
    for (const record of given) cloud.write(pool as PoolName, record as StoredRecord);
  return cloud;
}

interface NewOrder {
  title: string;
  orderTypeId?: string;
  organizationId?: string;
  workOrderTasks: [{ taskId: string }];
}
