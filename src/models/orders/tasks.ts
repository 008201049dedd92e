import { Api, changeOf, save, whereIn } from '~/core/api';
import { inTurns } from '~/core/async';
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { dateTime } from '~/core/dateTime';
import { distinct } from '~/core/helpers/lists';
import { generateKey } from '~/core/labels';
import { orReport } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { isOnItsWay } from '~/core/sync/synced';
import { UtilsManager } from '~/platform';
import { type RecordOf, UnitsOfWork } from '~/schema';

type Task = RecordOf<'WorkOrderTask'>;
type Tasks = Record<string, Task>;

interface State {
  byId: Tasks;
  selectedId: string;
}

const initialState: State = { byId: {}, selectedId: '' };

/** The tasks of orders. An assignment contains some or all tasks of its order. */
export const tasks = createModel({
  state: initialState,

  reducers: {
    setTasks: (state, byId: Tasks) => ({ ...state, byId }),
    addTasks: (state, tasks: Tasks) => ({ ...state, byId: { ...state.byId, ...tasks } }),
    setSelectedId: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    async getTasks(_: undefined, { orders }): Promise<void> {
      const ids = Object.keys(orders.byId);
      if (!ids.length) return;
      const found = await Api.get('WorkOrderTask', whereIn('OrderId', ids));
      if (found && !isOnItsWay(found)) dispatch.tasks.setTasks(Object.fromEntries(found));
    },

    /** Adds a task to the selected assignment. The duration is a time of day: half past one means 90 minutes. */
    createTaskForOrder: (
      { Duration, Title, Description }: { Duration: number; Title?: string; Description?: string },
      { workOrderSchedulingAssignment: { selectedId } },
    ): Promise<string> =>
      inTurn(async () => {
        const { tasks, workOrderSchedulingAssignment } = store.getState();
        const assignment = await orReport(workOrderSchedulingAssignment.byId[selectedId]);
        const { OrderId, OrganizationId, TaskIds = [] } = assignment;
        const TaskId = await orReport(UtilsManager.generateUUID());
        const task = newTask({
          TaskId,
          OrderId,
          OrganizationId,
          Title,
          Description,
          Duration: String(dateTime(Duration).getTimeDuration().asMinutes()),
          TaskCounter: nextCounter(TaskIds.map(id => tasks.byId[id]?.TaskCounter)),
          IsFromOrderCreation: false,
        });
        const addTask = (held: typeof assignment) => ({
          TaskIds: distinct([...(held.TaskIds ?? []), TaskId]),
        });
        const { addAssignments } = dispatch.workOrderSchedulingAssignment;
        await orReport(
          save([
            changeOf('WorkOrderSchedulingAssignment', selectedId, addTask, assignment, stored =>
              addAssignments({ [selectedId]: stored }),
            ),
            changeOf('WorkOrderTask', TaskId, task, {}, stored =>
              dispatch.tasks.addTasks({ [TaskId]: stored }),
            ),
          ]),
        );
        return TaskId;
      }),
  }),
});

/** Tasks are added one after the other, so that two tasks don't get the same number. */
const inTurn = inTurns();

/** A task with the values that all new tasks have. */
export const newTask = (fields: Task): Task => ({
  Department: '',
  Description: '',
  DurationUnit: UnitsOfWork.MIN,
  StartDate: Date.now(),
  StartTime: '00:00',
  EndDate: Date.now(),
  EndTime: '00:00',
  Status: '',
  ...fields,
});

/** The highest number plus ten, with two zeros before it: "0030" after "0020", "00100" after "0090". */
function nextCounter(counters: (string | undefined)[]): string {
  const numbers = counters.map(Number).filter(Number.isFinite);
  return `00${Math.max(0, ...numbers) + 10}`;
}

export const selectTask = ({ tasks }: RootState, id = ''): Task => tasks.byId[id] ?? emptyRecord;

/** The tasks of an assignment, sorted by number. */
export const selectWosaOrderTasks = createCachedSelector(
  (state, assignmentId: string = '') => [
    state.tasks.byId,
    state.workOrderSchedulingAssignment.byId[assignmentId],
  ],
  (tasks, { OrderId, TaskIds = [] } = {}) =>
    TaskIds.flatMap(id => tasks[id] ?? [])
      .filter(task => task.OrderId === OrderId)
      .sort((one, other) =>
        // By value, since "00100" comes after "0090".
        (one.TaskCounter ?? '').localeCompare(other.TaskCounter ?? '', undefined, { numeric: true }),
      ),
);

/** The tasks of an assignment, by default the selected one, for a picker. */
export const selectTasks = createCachedSelector(
  ({ tasks, workOrderSchedulingAssignment: { byId, selectedId } }, assignmentId: string = '') => [
    tasks.byId,
    byId[assignmentId || selectedId],
  ],
  (tasks, assignment) =>
    findCovered(tasks, assignment).map(({ TaskId = '', TaskCounter = '', Title = '' }) => ({
      key: TaskId,
      value: TaskId,
      title: `${generateKey(TaskCounter)} - ${Title}`,
    })),
);

const findCovered = (tasks: Tasks, assignment: RecordOf<'WorkOrderSchedulingAssignment'> = {}) =>
  Object.values(tasks).filter(
    ({ OrderId, TaskId = '' }) => OrderId === assignment.OrderId && assignment.TaskIds?.includes(TaskId),
  );

export const selectCurrentTasks = (state: RootState) =>
  selectWosaOrderTasks(state, state.workOrderSchedulingAssignment.selectedId);

/** One entry for each loaded checklist of the selected assignment's tasks. */
export const selectOrderTaskChecklist = createCachedSelector(
  state => [selectCurrentTasks(state), state.checklist.byId],
  (tasks, checklists) =>
    tasks.flatMap(({ TaskId = '', CheckListIds = [] }) =>
      distinct(CheckListIds).flatMap(CheckListId => (checklists[CheckListId] ? { TaskId, CheckListId } : [])),
    ),
);
