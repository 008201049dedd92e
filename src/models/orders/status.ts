import { Api, orThrow, whereIn } from '~/core/api';
import { inTurns } from '~/core/async';
import { createCachedSelector } from '~/core/cachedSelector';
import { logFailure } from '~/core/log';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { MobileStatuses, type PoolName, type RecordOf, WorkOrderStatusCategoryType } from '~/schema';
import {
  type ChangeNote,
  findBrokenOffChange,
  forgetChange,
  noteChange,
  type StatusChange,
} from './changeNote';
import { selectTakesPoolOrder, takePoolOrder } from './poolOrder';
import { selectWosa } from './workOrderSchedulingAssignment';

type Status = RecordOf<'Status'>;
type Statuses = Record<string, Status>;

const initialState: Statuses = {};

/** The statuses of assignments, tasks and tickets. */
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
      // Keeps the statuses of tickets and of other users' assignments, which the screens load themselves.
      const isOther = ([, status]: [string, Status]) =>
        !workOrderSchedulingAssignment.byId[status.WorkOrderSchedulingAssignmentId ?? ''];
      const others = Object.entries(store.getState().status).filter(isOther);
      dispatch.status.setStatus(Object.fromEntries([...others, ...statuses]));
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

    /** The part of a status change that needs no cloud. It also ends or continues the running timer. */
    storeStatus: (change: StatusChange): Promise<void> =>
      inTurn(async () => {
        const note = await noteChange(change);
        try {
          await writeStatuses(change);
        } catch (failure) {
          await forgetChange();
          throw failure;
        }
        await finish(note);
      }),

    /** Runs after the start of the app. If the app was closed during a status change, this finishes the change. */
    finishChange: (): Promise<void> =>
      inTurn(async () => {
        const note = await findBrokenOffChange();
        // The order may not be loaded yet. Then the next reload tries again.
        if (!note || !store.getState().workOrderSchedulingAssignment.byId[note.id]) return;
        await writeStatuses(note);
        // A timer that runs for another order goes on.
        if (store.getState().time.wosaId === note.id) await dispatch.time.holdTime();
        await finish(note);
      }),

    /** Changes the status of the assignment's tasks, and answers the stored records. */
    async changeTaskStatus({ id, status }: StatusChange, state): Promise<Status[]> {
      const assignment = selectWosa(state, id);
      const records = (assignment.TaskIds ?? [])
        .filter(taskId => state.tasks.byId[taskId])
        .map(taskId => toRecord(assignment, 'WorkOrderTask', taskId, status));
      await orReport(Promise.all(records.map(task => orThrow(Api.patch('Status', task, task.StatusId)))));
      return records;
    },
  }),
});

/** Changes run one after the other, also one that is finished after a restart. So their records don't get mixed. */
const inTurn = inTurns();

async function writeStatuses({ id, status }: StatusChange): Promise<void> {
  const assignment = await orReport(store.getState().workOrderSchedulingAssignment.byId[id]);
  // The assignment's own status is stored last. If anything fails before that, the change can simply be repeated.
  const tasks = await store.dispatch.status.changeTaskStatus({ id, status });
  const record = toRecord(assignment, 'WorkOrderSchedulingAssignment', id, status);
  await orReport(Api.patch('Status', record, id));
  const stored = [...tasks, record].map(record => [record.StatusId, record]);
  store.dispatch.status.addStatus(Object.fromEntries(stored));
}

/** The steps after the new status is stored. None of them can undo it, and none waits for the cloud. */
async function finish({ id, status, startedAt }: ChangeNote): Promise<void> {
  const { ticket, time, documents } = store.dispatch;
  report('info', 'notifications:status.changed');
  ticket.setSelectedId('');
  Api.uploadBosToCloud(['Status', 'Comment']);
  if (status === MobileStatuses.FINISHED)
    documents
      .clear(selectWosa(store.getState(), id).OrderId ?? '')
      .catch(cause => logFailure('Cannot delete the cached documents: ', cause));
  // If the timer can't be stored, the note is kept, so that the next reload tries again.
  if (await time.followStatus({ wosaId: id, status, timestamp: startedAt })) await forgetChange();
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
