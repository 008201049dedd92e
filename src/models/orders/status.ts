import { Api, orThrow, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { Integration } from '~/core/integration';
import { orReport, report } from '~/core/report';
import { showFailure } from '~/core/showFailure';
import { createModel, type RootState, store } from '~/core/store';
import { Sync } from '~/core/sync';
import {
  IntegrationName,
  MobileStatuses,
  type PoolName,
  type RecordOf,
  WorkOrderStatusCategoryType,
} from '~/schema';
import { selectWosa } from './workOrderSchedulingAssignment';

type Status = RecordOf<'Status'>;
type Statuses = Record<string, Status>;

interface Change {
  /** The assignment's. */
  id: string;
  status: MobileStatuses;
}

const initialState: Statuses = {};

/** How far the work on assignments has come, and where tickets stand. */
export const status = createModel({
  state: initialState,

  reducers: {
    setStatus: (_, statuses: Statuses) => statuses,
    addStatus: (state, statuses: Statuses) => ({ ...state, ...statuses }),
  },

  effects: dispatch => ({
    async getStatus(_: undefined, { workOrderSchedulingAssignment }): Promise<void> {
      const ids = Object.keys(workOrderSchedulingAssignment.byId);
      if (!ids.length) return;
      const found = await Api.get('Status', whereIn('WorkOrderSchedulingAssignmentId', ids));
      if (!found) return;

      const { DISPATCHED, OPEN } = MobileStatuses;
      const statuses = Array.from(found, ([id, status]) => [
        id,
        status.MobileStatus === DISPATCHED ? { ...status, MobileStatus: OPEN } : status,
      ]);
      dispatch.status.setStatus(Object.fromEntries(statuses));
    },

    /** Reads the status of a single object such as a ticket. */
    async getPortalStatus(objectId: string): Promise<void> {
      if (!objectId) return;
      const found = await Api.get('Status', { selection: 'ObjectId = ?', selectionArgs: [objectId] });
      if (found) dispatch.status.addStatus(Object.fromEntries(found));
    },

    /** Says by itself what came of it, and rejects as long as the status is still the old one. */
    async changeStatus({ id, status }: Change): Promise<void> {
      if (status === MobileStatuses.IN_PROGRESS && isPoolOrder(store.getState(), id)) await takePoolOrder(id);
      const assignment = await orReport(store.getState().workOrderSchedulingAssignment.byId[id]);

      // The assignment's own status comes last: until it is stored, nothing has changed and all can be tried again.
      await dispatch.status.changeTaskStatus({ id, status });
      const record = toRecord(assignment, 'WorkOrderSchedulingAssignment', id, status);
      await orReport(Api.patch('Status', record, id));
      dispatch.status.addStatus({ [id]: record });
      dispatch.ticket?.setSelectedId('');

      await Api.uploadBosToCloud(['Status', 'Comment']);
      report('info', 'notifications:status.changed');
      if (status === MobileStatuses.FINISHED) await dispatch.documents?.clear();
    },

    /** The part of a status change that concerns the assignment's tasks; answers what it has stored. */
    async changeTaskStatus({ id, status }: Change, state): Promise<Status[]> {
      const assignment = selectWosa(state, id);
      const records = (assignment.TaskIds ?? [])
        .filter(taskId => state.tasks.byId[taskId])
        .map(taskId => toRecord(assignment, 'WorkOrderTask', taskId, status));
      await orReport(Promise.all(records.map(task => orThrow(Api.patch('Status', task, task.StatusId)))));
      return records;
    },
  }),
});

const isPoolOrder = ({ orders, workOrderSchedulingAssignment }: RootState, assignmentId: string) =>
  orders.byId[workOrderSchedulingAssignment.byId[assignmentId]?.OrderId ?? '']?.IsPoolOrder;

/** Has the cloud give the order to the user, and fetches what belongs to it. */
async function takePoolOrder(wosaId: string) {
  const { workOrderSchedulingAssignment, orders, tasks } = store.dispatch;
  const { INITIALIZE_POOL_ORDER_TRANSACTIONAL_DATA } = IntegrationName;
  const { Email: email } = store.getState().app.user;
  await Integration.call(INITIALIZE_POOL_ORDER_TRANSACTIONAL_DATA, { wosaId, email }).catch(failure => {
    // The cloud's own words: somebody else may have been faster.
    showFailure(failure);
    throw failure;
  });
  await Sync.download();
  await workOrderSchedulingAssignment.getWorkOrderSchedulingAssignments();
  await orders.getOrders();
  await tasks.getTasks();
}

const toRecord = (
  assignment: RecordOf<'WorkOrderSchedulingAssignment'>,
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

/** The status record of that id. A ticket that has none counts as closed. */
export const selectPortalStatus = ({ status }: RootState, id = ''): Status => status[id] ?? closed;

const closed: Status = {
  StatusCategoryTypeId: `Ticket~${WorkOrderStatusCategoryType.CLOSED}`,
  StatusCategoryKey: WorkOrderStatusCategoryType.CLOSED,
};
