import { editRecord, removalOf, save } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { getWosaData } from '~/core/helpers/assignments';
import { newestFirst } from '~/core/helpers/records';
import { orReport, report } from '~/core/report';
import { createModel, store } from '~/core/store';
import { UtilsManager } from '~/platform';
import type { RecordOf } from '~/schema';
import { selectWosaGroupIds } from './workOrderSchedulingAssignment';
import { readWosaRecords, type WosaRecords } from './wosaRecords';

type Task = RecordOf<'FollowUpTask'>;
type Tasks = WosaRecords<'FollowUpTask'>;

interface State {
  data: Tasks;
  /** The task that is open in the form. */
  selectedId?: string;
}

const initialState: State = { data: {} };

/** Work that the technician leaves for later. The assignments of a split order show the same tasks. */
export const followUpTask = createModel({
  state: initialState,

  reducers: {
    setFollowUpTasks: (state, tasks: Tasks) => ({ ...state, data: { ...state.data, ...tasks } }),
    setSelected: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    getFollowUpTasks: (_: undefined, state): Promise<void> => load(selectWosaGroupIds(state)),

    /** Stores a new task, or changes the one with the given id. Answers the id. */
    async addFollowUpTask(
      { id, followUpTask: Text, code: Code }: { id?: string; followUpTask: string; code: string },
      state,
    ): Promise<string> {
      const { byId, selectedId } = state.workOrderSchedulingAssignment;
      const { OrderId = '' } = await orReport(byId[selectedId]);
      const groupIds = selectWosaGroupIds(state);
      const FollowUpTaskId = id || (await orReport(UtilsManager.generateUUID()));
      const started: Task = {
        FollowUpTaskId,
        ObjectId: OrderId,
        ObjectType: 'WorkOrder',
        OrganizationId: state.orders.byId[OrderId]?.OrganizationId ?? state.app.user.MainOrganizationId,
        WorkOrderSchedulingAssignmentId: selectedId,
      };
      await orReport(editRecord('FollowUpTask', FollowUpTaskId, { Text, Code }, started));
      await load(groupIds);
      report('info', id ? 'notifications:followUpTasks.changed' : 'notifications:followUpTasks.added');
      dispatch.followUpTask.setSelected(FollowUpTaskId);
      return FollowUpTaskId;
    },

    async removeFollowUpTask(id: string, state): Promise<void> {
      await orReport(save([removalOf('FollowUpTask', id)]));
      await load(selectWosaGroupIds(state));
      report('info', 'notifications:followUpTasks.deleted');
      dispatch.followUpTask.setSelected('');
    },
  }),
});

async function load(assignmentIds: string[]): Promise<void> {
  const found = await readWosaRecords('FollowUpTask', assignmentIds);
  if (found) store.dispatch.followUpTask.setFollowUpTasks(found);
}

/** The tasks of the selected assignment and, if its order is split, of the other assignments. */
export const selectFollowUpTasks = createCachedSelector(
  state => [state.followUpTask.data, ...selectWosaGroupIds(state)],
  (data, ...ids) => newestFirst(getWosaData<Task>(data, ids)),
);
