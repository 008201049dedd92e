import { LONGEST_TIME, limitToDay } from '~/core/helpers/times';
import type { RootState } from '~/core/store';
import { deserializeExtensionFields } from '~/models/assets/extensionFieldValues';
import { selectTasks } from '~/models/orders/tasks';
import { type RecordOf, TimeConfirmationField } from '~/schema';
import { fillDuration, isCounted } from '../rules/entry';
import { type Activity, findActivity, type Purpose, selectActivities } from './useActivities';

type Time = RecordOf<'TimeConfirmation'>;

/** The values of the inputs. */
export interface TimeValues {
  /** The e-mail addresses of the people whose time is booked. */
  Users: string[];
  /** The id of the tool whose time is booked. There is at most one. */
  Tools: string[];
  ActivityType: string;
  TaskId: string;
  Date: number;
  /** Time stamps. Only those of the running time name their days; of others the time of day is used. */
  StartDate: number | null;
  EndDate: number | null;
  /** In minutes, or as it was typed in the unit of the activity. */
  Duration: number | string;
  IsOverNight: boolean;
  Text: string;
  extensions: Record<string, unknown>;
}

/** The running time that is to be booked. */
interface Capture {
  activityType: string;
  since: number;
  until: number;
  /** The clock was set back, so nobody knows how long it was. The user can always correct it. */
  isUnknown?: boolean;
}

export interface Start extends Purpose {
  /** The assignment of a new booking, where it isn't the selected one. */
  assignmentId?: string;
  /** The booking to change; undefined for a new one. */
  time?: Time;
  capture?: Capture;
  isTool: boolean;
  /** The day of a new booking; today unless told otherwise. */
  date?: number;
}

/** The values with which the form opens. */
export function getStartValues(state: RootState, start: Start): TimeValues {
  const { time = {}, capture, isTool, date = Date.now() } = start;
  const [firstTask] = selectTasks(state, time.WorkOrderSchedulingAssignmentId ?? start.assignmentId);
  const ActivityType = time.ActivityType ?? capture?.activityType ?? getDefaultActivity(state, start);
  const activity = findActivity(state, start, ActivityType, isTool);
  return {
    Users: [time.UserId ?? state.app.user.Email ?? ''],
    Tools: time.ToolId ? [time.ToolId] : [],
    ActivityType,
    TaskId: time.TaskId ?? firstTask?.value ?? '',
    Date: time.StartDate ?? capture?.since ?? date,
    StartDate: time.StartDate ?? capture?.since ?? null,
    EndDate: time.EndDate ?? (capture ? limitToDay(capture.since, capture.until) : null),
    Duration: activity ? fillAmount(activity, time, capture) : '',
    IsOverNight: time.IsOverNight ?? isNight(activity),
    Text: time.Text ?? '',
    extensions: deserializeExtensionFields(time),
  };
}

/** For a tool this is the first activity. For people the user has to choose, unless there is only one. */
export function getDefaultActivity(state: RootState, start: Purpose & Pick<Start, 'isTool'>): string {
  const [first, ...others] = selectActivities(state, start);
  return first && (start.isTool || !others.length) ? first.value : '';
}

/** The values to change when another activity is chosen. An amount is only kept if its unit stays the same. */
export const getActivityValues = (
  activity: Activity | undefined,
  former: Activity | undefined,
  capture?: Capture,
) => ({
  IsOverNight: isNight(activity),
  ...((activity?.Type !== former?.Type || activity?.Unit !== former?.Unit) && {
    Duration: activity ? fillAmount(activity, {}, capture) : '',
  }),
});

const isNight = (activity?: Activity) => activity?.Type === TimeConfirmationField.TIME_FIELD_CHECKBOX;

function fillAmount(activity: Activity, time: Time, capture?: Capture): number | string {
  if (!capture) return fillDuration(time, activity);
  if (isCounted(activity)) return '';
  const measured = Math.floor((capture.until - capture.since) / 60_000);
  return fillDuration({ Duration: String(Math.min(measured, LONGEST_TIME - 1)) }, activity);
}
