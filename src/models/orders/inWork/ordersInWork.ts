import { Api, type Change, isOwn, save, upToDate, variableOf, whereIn } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { distinct } from '~/core/helpers/lists';
import { type RootState, store } from '~/core/store';
import { ActivityTypes, MobileStatuses, type RecordOf } from '~/schema';
import { readStamps } from './cloudStamps';
import { readNote } from './noted';
import { readTimer } from './storedTimer';
import type { Timer } from './time';

type Status = RecordOf<'Status'>;

/** The activity that the timer measures with each status. With those that have none the user doesn't work on the order. */
export const activityTypes: { [Status in MobileStatuses]: ActivityTypes | undefined } = {
  OPEN: undefined,
  DISPATCHED: undefined,
  PLANNED: undefined,
  TRAVEL_TO: ActivityTypes.TRAVEL_TO,
  PREPARATION: ActivityTypes.PREPARATION,
  IN_PROGRESS: ActivityTypes.WORK,
  PAUSED: undefined,
  TRAVEL_BACK: ActivityTypes.TRAVEL_BACK,
  POSTPROCESSING: ActivityTypes.POSTPROCESSING,
  PARTLY_FINISHED: undefined,
  FINISHED: undefined,
  REJECTED: undefined,
};

const isActivity = (status?: string) => Boolean(activityTypes[status as MobileStatuses]);

/**
 * The assignments that a user has begun on this device and not left yet, each with the time stamp of its status. The statuses
 * alone don't tell: an order that was begun on the user's phone has the same one on the tablet.
 */
type Begun = Record<string, number>;

const variable = (user = store.getState().app.user.Email) => `begun~${user}`;

/**
 * The change of the list that belongs to a new status of an assignment. Store both in one save. `at` is the time stamp of the
 * status. A co-worker who pauses stores no status, so there is none.
 */
export async function begunChangeOf(id: string, status: MobileStatuses, at = 0): Promise<Change> {
  const { [id]: _, ...others } = await readBegun();
  return variableOf<Begun>(variable(), isActivity(status) ? { ...others, [id]: at } : others);
}

/** The assignments in work: the open one, that of the timer, and those that the user has begun on this device. */
export async function findInWork(): Promise<string[]> {
  const [timer, begun] = await Promise.all([readTimer(), readBegun()]);
  const { status, workOrderSchedulingAssignment } = store.getState();
  const { selectedId } = workOrderSchedulingAssignment;
  return distinct([isLeft(status[selectedId]) ? '' : selectedId, timer?.wosaId, ...Object.keys(begun)]);
}

/** Whether the user has begun an assignment on this device and not left it yet. */
export const hasBegun = async (id: string): Promise<boolean> => id in (await readBegun());

/** The orders of these assignments. */
export async function findOrdersInWork(): Promise<string[]> {
  const ids = await findInWork();
  if (!ids.length) return [];
  const found = await Api.getOrThrow(
    'WorkOrderSchedulingAssignment',
    whereIn('WorkOrderSchedulingAssignmentId', ids),
  );
  return distinct(Array.from(found.values(), ({ OrderId }) => OrderId));
}

/** An order that the user has finished or rejected can still be open for a moment. */
const isLeft = (status: Status = {}) =>
  isOwn(status) &&
  (status.MobileStatus === MobileStatuses.FINISHED || status.MobileStatus === MobileStatuses.REJECTED);

/** The list without the orders whose status somebody has changed since, or the user on another device. */
async function readBegun(): Promise<Begun> {
  const read = () => GlobalContext.readOrThrow<Begun>(variable());
  return upToDate([variable(), 'Status'], async () => {
    const begun = (await read()) ?? (await listBegun().then(read)) ?? {};
    if (!Object.keys(begun).length) return begun;
    const statuses = await Api.getOrThrow('Status', whereIn('StatusId', Object.keys(begun)));
    const stampOf = await readStamps();
    const isStillOwn = ([id, at]: [string, number]) => {
      const status = statuses.get(id);
      // A download that is under way may have removed the status.
      return (
        !status ||
        (isOwn(status) && isActivity(status.MobileStatus) && !isChangedElsewhere(status, stampOf(id, at)))
      );
    };
    return Object.fromEntries(Object.entries(begun).filter(isStillOwn));
  });
}

/**
 * Begins the list of a user who has none yet. Call this before the first download on a device: it brings the statuses of what
 * the user has begun elsewhere. The list can also be lost with a damaged database. Then every order with such a status counts as
 * in work.
 */
export async function listBegun(user = store.getState().app.user.Email ?? ''): Promise<void> {
  if (await GlobalContext.readOrThrow(variable(user))) return;
  const found = await Api.getOrThrow('Status', { selection: 'UserId = ?', selectionArgs: [user] });
  const statuses = new Map([...(await findNotedStatuses(user)), ...found]);
  const begun = [...statuses.values()].filter(
    ({ ObjectType, MobileStatus }) =>
      ObjectType === 'WorkOrderSchedulingAssignment' && isActivity(MobileStatus),
  );
  const list = Object.fromEntries(
    begun.map(({ ObjectId, ChangeControl }) => [ObjectId, ChangeControl?.TimeStamp ?? 0]),
  );
  await save([variableOf<Begun>(variable(user), held => held ?? list)]);
}

/**
 * The user's statuses that a download has removed, if the app was closed before it could restore them. The note holds all
 * records of each order in work, and may have survived the damage that has cost the list.
 */
async function findNotedStatuses(user: string): Promise<Map<string, Status>> {
  const noted = Object.values((await readNote(user)) ?? {}).flat();
  const statuses = noted.flatMap(({ pool, record }) => (pool === 'Status' ? (record as Status) : []));
  const own = statuses.filter(({ ChangeControl }) => ChangeControl?.UserId === user);
  return new Map(own.map(status => [status.StatusId ?? '', status]));
}

/** Whether the user has given the order a later status on another device. */
const isChangedElsewhere = (status: Status, at: number) =>
  isOwn(status) && (status.ChangeControl?.TimeStamp ?? 0) > at;

const MINUTE = 60_000;

/**
 * When the work that the timer measures has ended elsewhere: somebody has finished the order, or the user has changed its
 * status on another device. If the order is gone, that is now. Undefined if the work goes on.
 */
export function findEnd(state: RootState, timer: Timer): number | undefined {
  const { orderId, wosaId, statusAt, timestamp } = timer;
  const status = state.status[wosaId] ?? {};
  if (status.MobileStatus === MobileStatuses.FINISHED || (statusAt && isChangedElsewhere(status, statusAt))) {
    const end = status.ChangeControl?.TimeStamp ?? Date.now();
    // The user has begun without knowing of the end, or the clock of the other device is slow. All of the time counts then.
    return end - timestamp < MINUTE ? Date.now() : end;
  }
  const orders = state.orders.byId;
  const assignments = state.workOrderSchedulingAssignment.byId;
  if (assignments[wosaId] && orders[orderId]) return undefined;
  // The order may only be missing because of a failed sync, missing settings or a failed read.
  const { appError } = state;
  const isComplete = !appError.syncError && !appError.errors.length;
  const isGone = isComplete && [orders, assignments].every(held => Object.keys(held).length);
  return isGone ? Date.now() : undefined;
}
