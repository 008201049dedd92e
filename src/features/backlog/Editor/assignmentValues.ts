import type { ObjectSchema } from 'yup';
import { dateTime } from '~/core/dateTime';
import { mixed, object } from '~/headless/forms/schemaBuilder';
import { getGlobalT, type TextKey } from '~/i18n';
import { AssessmentType, type RecordOf } from '~/schema';
import type { BacklogAssignment, BacklogDetails } from '../answers';
import { sumTaskDurations } from '../tasks';

/** The values of the form. A date or time of 0 isn't chosen yet. */
export interface AssignmentValues {
  /** A list with the e-mail address of the one who leads the team. */
  userId: string[];
  additionalUserIds: string[];
  startDateForm: number;
  startTimeForm: number;
  endDateForm: number;
  endTimeForm: number;
  taskIds: string[];
}

/** What the form shows at first: the assignment that is to be changed, or a new one for the current user. */
export function getStartValues(
  { Tasks = [] }: BacklogDetails,
  assignment: BacklogAssignment | undefined,
  assessmentType: AssessmentType,
  ownEmail = '',
  /** The tasks that belong to other assignments. */
  taken: string[] = [],
): AssignmentValues {
  const { UserId, AdditionalUserIds = [], StartDate = 0, EndDate = 0, TaskIds = [] } = assignment ?? {};
  const isWholeOrder = assessmentType === AssessmentType.ORDER_LEVEL;
  const chosen = isWholeOrder ? Tasks.map(({ TaskId = '' }) => TaskId) : TaskIds;
  return {
    userId: [UserId || ownEmail],
    additionalUserIds: AdditionalUserIds,
    startDateForm: StartDate,
    startTimeForm: StartDate,
    endDateForm: EndDate,
    endTimeForm: EndDate,
    taskIds: chosen.filter(taskId => !taken.includes(taskId)),
  };
}

/** The day of one time stamp at the time of day of another. */
export const joinDateAndTime = ({ date, time }: { date: number; time: number }): number =>
  dateTime(date).atTime(time).valueOf();

const getPeriod = (values: AssignmentValues) => ({
  startDate: joinDateAndTime({ date: values.startDateForm, time: values.startTimeForm }),
  endDate: joinDateAndTime({ date: values.endDateForm, time: values.endTimeForm }),
});

/** When the work ends if it takes as long as planned; undefined as long as something for that isn't chosen. */
export function proposeEnd(
  values: Pick<AssignmentValues, 'startDateForm' | 'startTimeForm' | 'taskIds'>,
  tasks: RecordOf<'WorkOrderTask'>[],
): number | undefined {
  const { startDateForm, startTimeForm, taskIds } = values;
  if (!startDateForm || !startTimeForm || !taskIds.length) return undefined;
  const chosen = tasks.filter(({ TaskId = '' }) => taskIds.includes(TaskId));
  const start = joinDateAndTime({ date: startDateForm, time: startTimeForm });
  return dateTime(start).add(sumTaskDurations(chosen), 'minute').valueOf();
}

/** What the cloud stores. */
export const toAssignment = (values: AssignmentValues) => ({
  userId: values.userId,
  additionalUserIds: values.additionalUserIds,
  taskIds: values.taskIds,
  ...getPeriod(values),
});

/** Looks the text up at each validation, since the language may have changed. */
const say = (key: TextKey) => () => getGlobalT()(key);

const chosen = (key: TextKey) => mixed().test('chosen', say(key), value => !!value);
const notEmpty = (key: TextKey) =>
  mixed().test('not empty', say(key), value => !!(value as string[] | undefined)?.length);

const sayOrder = () => {
  const t = getGlobalT();
  const [path, more] = [
    t('screens:TeamBacklogAssignments.endTime'),
    t('screens:TeamBacklogAssignments.startTime'),
  ];
  return t('validation:number.moreThan', { path, more: more.toLowerCase() });
};

export const schema = object({
  userId: notEmpty('screens:TeamBacklogAssignments.assignToRequiredError'),
  taskIds: notEmpty('screens:TeamBacklogAssignments.tasksRequiredError'),
  startDateForm: chosen('screens:TeamBacklogAssignments.startDateRequiredError'),
  startTimeForm: chosen('screens:TeamBacklogAssignments.startTimeRequiredError'),
  endDateForm: chosen('screens:TeamBacklogAssignments.endDateRequiredError'),
  endTimeForm: chosen('screens:TeamBacklogAssignments.endTimeRequiredError').test(
    'order',
    sayOrder,
    (_, { parent }) => {
      const values: AssignmentValues = parent;
      const isComplete =
        values.startDateForm && values.startTimeForm && values.endDateForm && values.endTimeForm;
      const { startDate, endDate } = getPeriod(values);
      return !isComplete || endDate > startDate;
    },
  ),
}) as unknown as ObjectSchema<AssignmentValues>;
