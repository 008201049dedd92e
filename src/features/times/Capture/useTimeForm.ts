import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { useForm } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { isSameInput } from '~/headless/forms/isSameInput';
import { selectTasks } from '~/models/orders/tasks';
import { selectUser } from '~/models/people/users';
import { ActivityTypes, type RecordOf } from '~/schema';
import type { Booking } from '../models/writeTimes';
import { toDayKey } from '../rules/days';
import { hasTimesOf } from '../rules/entry';
import { correctEnd, correctStart, countMinutes } from '../rules/moments';
import { selectVisibleFields } from './extensionFields';
import { getSchema } from './getSchema';
import { findActivity } from './useActivities';
import { getActivityValues, getDefaultActivity, getStartValues, type Start, type TimeValues } from './values';

/** The values of the form for times, and the functions that change them. A sync never replaces the user's input. */
export function useTimeForm(start: Start) {
  const { time, capture, orderId } = start;
  const assignmentId = time?.WorkOrderSchedulingAssignmentId ?? start.assignmentId;
  // Kept even if the booking is deleted meanwhile, so that saving doesn't create a new one.
  const [TimeConfirmationId] = useState(time?.TimeConfirmationId);
  const [isTool, setTool] = useState(start.isTool);
  const [defaultValues] = useState(() => getStartValues(store.getState(), start));
  const form = useForm<TimeValues>({ defaultValues });
  const { control, formState, getValues, handleSubmit, reset, updateSchema, watch } = form;
  const values = watch();
  const activity = useSelector((state: RootState) => findActivity(state, start, values.ActivityType, isTool));
  const tasks = useSelector((state: RootState) => selectTasks(state, assignmentId));
  const fields = useSelector((state: RootState) => selectVisibleFields(state, orderId));

  const hasTasks = tasks.length > 0;
  const isCapture = Boolean(capture);
  // The running time has ended elsewhere, and this device's clock was set back since.
  const isFuture = Boolean(capture && capture.until > Date.now());
  const isShort =
    time?.ActivityType === values.ActivityType &&
    countMinutes({ start: time.StartDate, end: time.EndDate }) === 0;
  const isUntouched = Boolean(time && hasTimesOf(time, values));
  useEffect(() => {
    const kind = activity && isFuture ? { ...activity, IsFutureEnabled: true } : activity;
    const needs = { activity: kind, hasTasks, isCapture, isShort, isUntouched, fields: isTool ? [] : fields };
    updateSchema(getSchema(needs));
  }, [updateSchema, activity, hasTasks, isCapture, isFuture, isShort, isUntouched, isTool, fields]);

  /** Changes that aren't the user's input need no saving. */
  const change = (changes: Partial<TimeValues>, isInput = true) =>
    reset({ ...getValues(), ...changes }, { keepDefaultValues: isInput, keepFieldsRef: true });

  function chooseActivity(ActivityType: string, more: Partial<TimeValues> = {}) {
    const next = findActivity(store.getState(), start, ActivityType, isTool);
    change({ ActivityType, ...getActivityValues(next, activity, capture), ...more });
  }

  const { Date: day, EndDate: end } = values;

  return {
    control,
    values,
    activity,
    /** "Till", if it is on another day than "From". */
    endOnOtherDay: (isCapture || isUntouched) && end && toDayKey(end) !== toDayKey(day) ? end : undefined,
    tasks,
    fields,
    isTool,
    isEdited: formState.isDirty,
    isSaving: formState.isSubmitting,
    chooseActivity,

    /** Runs after the user has changed "From" or "Till". In a capture of the running time they also need their days. */
    placeTimes(changed: 'StartDate' | 'EndDate') {
      const { StartDate, EndDate } = getValues();
      if (!capture || !StartDate || !EndDate) return;
      const start = changed === 'StartDate' ? correctStart(StartDate, capture.since) : StartDate;
      change({ Date: start, StartDate: start, EndDate: correctEnd(EndDate, start, capture.until) });
    },

    choosePeople: (Users: string[]) => change({ Users }),

    /** Also chooses the activity that belongs to the tool. */
    chooseTool: ({ ToolId, ActivityType }: RecordOf<'Tool'> = {}) =>
      chooseActivity(ActivityType || ActivityTypes.WORK, { Tools: ToolId ? [ToolId] : [] }),

    /** Changes between people and tools. Only the day, the task and the comment are kept. */
    chooseTab(isTool: boolean) {
      const { Users } = defaultValues;
      const ActivityType = isTool ? getDefaultActivity(store.getState(), { ...start, isTool }) : '';
      // The tab only proposes these values. Other input still has to be saved.
      const proposed = { Users, Tools: [], ActivityType, Duration: '' };
      change(proposed, !isSameInput({ ...getValues(), ...proposed }, { ...defaultValues, ...proposed }));
      setTool(isTool);
    },

    /** Passes the booking on, if the form has no errors. */
    submit: (save: (booking: Booking) => Promise<unknown>) =>
      handleSubmit(({ Users, Tools, ...entry }) => {
        const state = store.getState();
        const toUser = (Email: string) =>
          Email === state.app.user.Email ? state.app.user : { ...selectUser(state, Email), Email };
        return save({
          ...entry,
          TimeConfirmationId,
          Type: activity?.Type ?? '',
          capturedUntil: capture?.until,
          Users: Users.map(toUser),
          Tools: Tools.map(ToolId => ({ ToolId })),
        });
      })(),
  };
}

export type TimeFormState = ReturnType<typeof useTimeForm>;
