import { Api, type Change, changeOf, save, stampAfter, whereIn } from '~/core/api';
import { inTurns } from '~/core/async';
import { createCachedSelector } from '~/core/cachedSelector';
import { mapValues } from '~/core/helpers/lists';
import { logFailure } from '~/core/log';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { MobileStatuses, type PoolName, type RecordOf, WorkOrderStatusCategoryType } from '~/schema';
import { begunChangeOf } from './inWork/ordersInWork';
import { toTimerChanges } from './inWork/time';
import { selectTakesPoolOrder, takePoolOrder } from './poolOrder';
import { toShownStatus } from './shownStatus';
import { isTakenAway, keptChangeOf, keptStamp, layOver } from './takenAway';

type Status = RecordOf<'Status'>;
type Statuses = Record<string, Status>;
type Assignment = RecordOf<'WorkOrderSchedulingAssignment'>;

const initialState: Statuses = {};

const toShown = (status: Status): Status => ({ ...status, MobileStatus: toShownStatus(status.MobileStatus) });

/** The statuses of assignments, tasks and tickets, as the app shows them. */
export const status = createModel({
  state: initialState,

  reducers: {
    setStatus: (_, statuses: Statuses) => mapValues(statuses, toShown),
    addStatus: (state, statuses: Statuses) => ({ ...state, ...mapValues(statuses, toShown) }),
  },

  effects: dispatch => ({
    async getStatus(_: undefined, { workOrderSchedulingAssignment }): Promise<void> {
      const ids = Object.keys(workOrderSchedulingAssignment.byId);
      if (!ids.length) return;
      const found = await Api.get('Status', whereIn('WorkOrderSchedulingAssignmentId', ids));
      if (!found) return;

      // Keeps the statuses of tickets and of other users' assignments, which the screens load themselves.
      const isOther = ([, status]: [string, Status]) =>
        !workOrderSchedulingAssignment.byId[status.WorkOrderSchedulingAssignmentId ?? ''];
      const others = Object.entries(store.getState().status).filter(isOther);
      dispatch.status.setStatus(Object.fromEntries([...others, ...found]));
    },

    /** Loads the status of a single object, such as a ticket. */
    async getPortalStatus(objectId: string): Promise<void> {
      if (!objectId) return;
      const found = await Api.get('Status', { selection: 'ObjectId = ?', selectionArgs: [objectId] });
      if (found) dispatch.status.addStatus(Object.fromEntries(found));
    },

    /** Loads the status that tells whether the office lets the order be edited. */
    async getEditStatus(orderId: string): Promise<void> {
      const id = toEditStatusId(orderId);
      const found = await Api.get('Status', { selection: 'ObjectId = ?', selectionArgs: [id] });
      const [status = await Api.get('Status', id)] = found?.values() ?? [];
      if (status) dispatch.status.addStatus({ [id]: status });
    },

    /** Changes a status and tells the user the result. Rejects if the status could not be changed. */
    async changeStatus(change: StatusChange): Promise<void> {
      if (selectTakesPoolOrder(store.getState(), change.id, change.status)) await takePoolOrder(change.id);
      await dispatch.status.storeStatus(change);
    },

    /** The part of a status change that needs no cloud. It also starts, ends or continues the timer. */
    storeStatus: (change: StatusChange): Promise<void> =>
      inTurn(async () => {
        const assignment = await orReport(store.getState().workOrderSchedulingAssignment.byId[change.id]);
        await orReport(toChanges(assignment, change).then(save));
        report('info', 'notifications:status.changed');
        dispatch.ticket.setSelectedId('');
        // If the office has taken the order away, the status isn't sent, and a download that is under way may replace it.
        dispatch.orders.renewNote().catch(cause => logFailure('Cannot note the new status: ', cause));
        Api.uploadBosToCloud(['Status', 'Comment']);
        if (change.status === MobileStatuses.FINISHED)
          dispatch.documents
            .clear(assignment.OrderId ?? '')
            .catch(cause => logFailure('Cannot delete the cached documents: ', cause));
      }),
  }),
});

/** The change of an assignment to a new status. */
interface StatusChange {
  /** The id of the assignment. */
  id: string;
  status: MobileStatuses;
  /** When the new activity began. By default now. */
  startedAt?: number;
  /** What is stored together with the status, such as the reason of a rejection. */
  more?: Change[];
}

/** Changes run one after the other, since the timer of one depends on the last. */
const inTurn = inTurns();

/** All changes that belong to a new status. */
async function toChanges(assignment: Assignment, { id, status, startedAt, more = [] }: StatusChange) {
  const stamp = stampAfter(await Api.getOrThrow('Status', id), id);
  const statusAt = stamp.TimeStamp;
  return [
    ...toStatusChanges(assignment, status, { stamp, isTakenAway: await isTakenAway(assignment) }),
    ...(await toTimerChanges({ wosaId: id, status, timestamp: startedAt, statusAt })),
    await begunChangeOf(id, status, statusAt),
    ...more,
  ];
}

interface StatusGiven {
  /** By default the tasks that are on the device. */
  taskIds?: string[];
  stamp?: Status['ChangeControl'];
  /** Whether the office has taken the order away. Then its status is the new owner's. */
  isTakenAway?: boolean;
}

/** The changes that give a status to an assignment and its tasks. */
export function toStatusChanges(
  assignment: Assignment,
  status: MobileStatuses,
  { taskIds, stamp, isTakenAway }: StatusGiven,
): Change[] {
  const { WorkOrderSchedulingAssignmentId = '', TaskIds = [] } = assignment;
  const ids = taskIds ?? TaskIds.filter(id => store.getState().tasks.byId[id]);
  // After each change of the store the whole screen looks for what is new, and an inspection round has hundreds of tasks. So
  // their statuses are shown together with that of the assignment, which comes last.
  const stored: Statuses = {};
  const show = (record: Status) => {
    stored[record.StatusId ?? ''] = record;
    if (record.StatusId === WorkOrderSchedulingAssignmentId) store.dispatch.status.addStatus(stored);
  };
  return [
    ...ids.map(id => toRecord(assignment, 'WorkOrderTask', id, status)),
    toRecord(assignment, 'WorkOrderSchedulingAssignment', WorkOrderSchedulingAssignmentId, status),
  ].flatMap(record => {
    const id = record.StatusId ?? '';
    const ownStamp = id === WorkOrderSchedulingAssignmentId ? stamp : undefined;
    const ChangeControl = isTakenAway ? keptStamp(id, stamp) : ownStamp;
    const given = { ...record, ChangeControl };
    const change = changeOf('Status', id, given, {}, show);
    return isTakenAway ? [layOver(change), keptChangeOf(given)] : [change];
  });
}

const toRecord = (
  assignment: Assignment,
  ObjectType: PoolName,
  ObjectId: string,
  MobileStatus: MobileStatuses,
): Status => ({
  StatusId: ObjectId,
  MobileStatus,
  ObjectId,
  ObjectType,
  OrganizationId: assignment.OrganizationId,
  Text: '',
  WorkOrderSchedulingAssignmentId: assignment.WorkOrderSchedulingAssignmentId,
  OrderId: assignment.OrderId,
});

/** The status of an assignment, with its colour and labels. */
export const selectStatus = createCachedSelector(
  (state, assignmentId: string = '') => {
    const status = (state.status[assignmentId]?.MobileStatus || MobileStatuses.OPEN) as MobileStatuses;
    return [status, state.statusTypes[status]];
  },
  (status, statusType) => ({ status, ...statusType }),
);

/** The status of the selected assignment. */
export const selectCurrentStatus = (state: RootState) =>
  selectStatus(state, state.workOrderSchedulingAssignment.selectedId);

/** The status record with this id. A ticket without a status counts as closed. */
export const selectPortalStatus = ({ status }: RootState, id = ''): Status => status[id] ?? closed;

const toEditStatusId = (orderId: string) => `Temp~${orderId}`;

/** Whether the office lets the order be edited. See `getEditStatus`. */
export const selectIsOrderEditable = (state: RootState, orderId: string): boolean =>
  selectPortalStatus(state, toEditStatusId(orderId)).StatusCategoryKey !== WorkOrderStatusCategoryType.CLOSED;

const closed: Status = {
  StatusCategoryTypeId: `Ticket~${WorkOrderStatusCategoryType.CLOSED}`,
  StatusCategoryKey: WorkOrderStatusCategoryType.CLOSED,
};
