/*
 * Lets the user fill in or change one assignment of a work order and hands it to the teamBacklog
 * model. The start values are taken once from the details; from then on a subscription to the
 * form's changes keeps the fields in step: a new lead drops out of the coworkers, a new start or
 * task choice moves the end, and changed dates have the end checked again. On submit the validated
 * values are joined into a period and dispatched, and the promise goes both to the failure message
 * and to the saving state.
 */
import { useEffect, useId, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { KeyboardAwareScrollView, Row, Text } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { FormInputs, useForm, useSaving } from '~/components/form';
import { theme } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import { generateKey } from '~/core/labels';
import { canPerformAction } from '~/core/permissions';
import { showFailure } from '~/core/showFailure';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectUsers } from '~/models/people/users';
import { selectAssessmentType } from '~/models/settings/globalSettings';
import { useNavigation } from '~/routing/useNavigation';
import { EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, UserSelectionTypes } from '~/schema';
import type { BacklogDetails } from '../answers';
import { isFromForm, selectCurrentBacklog } from '../models/teamBacklog';
import { type AssignmentValues, getStartValues, proposeEnd, schema, toAssignment } from './assignmentValues';
import { BacklogTaskSelector } from './BacklogTaskSelector';
import { UserPickerModal } from './UserPickerModal';

const { DatePicker, Form, TimePicker } = FormInputs;

interface Props {
  /** Shown above the form, unless its frame has it. */
  title: string;
  isModal: boolean;
  details: BacklogDetails;
  orderId: string;
  /** The assignment that is to be changed. */
  wosaId?: string;
}

/** Who does which tasks of an order, and when. It is filled once; later changes of the details only bar tasks. */
export function TeamBacklogAssignmentForm({ title, isModal, details, orderId, wosaId = '' }: Props) {
  const { t } = useTranslation('screens:TeamBacklogAssignments');
  const { goBack } = useNavigation();
  const formId = useId();
  const { Tasks = [], Assignments = [], Users = {} } = details;
  // State without a setter keeps the assignment as it was at the first render, even if details are
  // replaced later. The submit sends this snapshot along as opened. It is undefined when no
  // assignment has the given id, as for a new one.
  const [assignment] = useState(() =>
    Assignments.find(({ WorkOrderSchedulingAssignmentId: id }) => id === wosaId),
  );
  const isOwn = isFromForm(formId);
  // Tasks of the edited assignment, and of those that isOwn recognises, stay free to choose. If
  // the edited one has task 1 and another has tasks 2 and 3, taken is ['2', '3'].
  const taken = Assignments.filter(
    other => other.WorkOrderSchedulingAssignmentId !== wosaId && !isOwn(other),
  ).flatMap(({ TaskIds = [] }) => TaskIds);
  const assessmentType = useSelector(selectAssessmentType);
  // May be missing, so the number shown below falls back to orderId, as it does for an empty
  // ExternalId.
  const order = useSelector((state: RootState) => selectCurrentBacklog(state, orderId))?.WorkOrder;
  // The user's address is read straight from the store, without a subscription, because it only
  // serves as a start value. Passing taken here keeps barred tasks out of the first selection.
  const { control, formState, getValues, handleSubmit, setValue, trigger, watch } = useForm<AssignmentValues>(
    {
      mode: 'all',
      schema,
      defaultValues: getStartValues(
        details,
        assignment,
        assessmentType,
        store.getState().app.user.Email,
        taken,
      ),
    },
  );
  const save = useSaving(formState.isDirty);

  const offered = useSelector((state: RootState) =>
    selectUsers(state, '', '', UserSelectionTypes.ORGANIZATION, true),
  );
  // Somebody of another organisation may be in the team already.
  const people = useMemo(
    () => [
      ...offered,
      ...Object.values(Users).filter(user => !offered.some(({ Email }) => Email === user.Email)),
    ],
    [offered, Users],
  );
  // Bars both people pickers only; dates and tasks can still be changed without this permission.
  const mayChoosePeople = canPerformAction(
    EPERMISSIONS_MOBILE.TEAM_BACKLOG_ADD_USER,
    EPERMISSION_LEVEL.WRITE,
  );
  // The outer brackets unpack the list of watched fields, the inner ones the first address in
  // userId. Watching it renders the form again when the lead changes, so that the coworkers'
  // picker stops offering that person.
  const [[lead]] = watch(['userId']);

  // Each setValue in here calls this callback again under the name of the field it sets. That
  // can't go round in circles, since neither additionalUserIds, endTimeForm nor endDateForm leads
  // to a branch that sets a value.
  useEffect(() => {
    const changes = watch((_, { name }) => {
      // Read afresh at each change, so the nested calls also see what was set just before.
      const values = getValues();
      // One person can't be lead and coworker at once: with coworkers a and b, choosing b as lead
      // leaves only a.
      if (name === 'userId')
        setValue(
          'additionalUserIds',
          values.additionalUserIds.filter(email => email !== values.userId[0]),
          { shouldDirty: true },
        );
      if (name === 'startDateForm' || name === 'startTimeForm' || name === 'taskIds') {
        // A start at 08:30 with a task of two hours gives 10:30. This replaces an end that the
        // user has set by hand, as the proposal follows each change of start or tasks.
        const proposed = proposeEnd(values, Tasks);
        // An end that shows as it did at first is the first one again. That can have seconds, and a proposed one has none.
        const first = assignment?.EndDate;
        // With 10:30:20 stored and 10:30:00 proposed, the stored value is put back, so the end
        // equals its start value again and doesn't count as a change.
        const end = proposed && first && dateTime(first).isSame(proposed, 'minute') ? first : proposed;
        // Without a start or a task there is no proposal, and the end stays as it is.
        if (end) {
          // The date comes last, since its change checks both.
          setValue('endTimeForm', end, { shouldDirty: true });
          setValue('endDateForm', end, { shouldDirty: true });
        }
      }
      // The name can be undefined, hence the optional call. The prefix covers both the day and the
      // time of the start, on which the order check of the end depends too.
      if (name?.startsWith('start') || name === 'endDateForm') {
        // As long as one of the two is 0, a check would report a missing value that the user may
        // not have reached yet.
        if (values.endDateForm && values.endTimeForm) trigger(['endDateForm', 'endTimeForm']);
      }
    });
    // The effect runs again when the tasks or their durations arrive anew; without this the old
    // subscription would go on proposing ends from the old ones.
    return () => changes.unsubscribe();
  }, [watch, getValues, setValue, trigger, Tasks, assignment]);

  // The callback runs only with values that have passed the schema, so the period is complete and
  // its end lies after its start.
  const submit = handleSubmit(values => {
    // The key is '' for a new assignment. The formId is the same one that isOwn is built from.
    const input = { ...toAssignment(values), orderId, key: wosaId, formId, opened: assignment };
    const answer = store.dispatch.teamBacklog.checkAndAddBacklogAssignment(input);
    // This handles a copy of the promise chain: answer itself still rejects, so save learns of the
    // failure as well.
    answer.catch(showFailure);
    return save(answer);
  });

  return (
    <View style={styles.screen}>
      <KeyboardAwareScrollView>
        <View style={styles.form}>
          {!!title && <Text role="heading">{title}</Text>}
          <Text type="body2" color="grey700">
            {t('workOrder')}
            <Text type="body2">{generateKey(order?.ExternalId || orderId)}</Text>
          </Text>
          <Form control={control} name="userId">
            <UserPickerModal label={t('assignTo')} required disabled={!mayChoosePeople} list={people} />
          </Form>
          <Row align="flex-start" style={styles.row}>
            <Form control={control} name="startDateForm" style={styles.field}>
              <DatePicker label={t('startDate')} required />
            </Form>
            <Form control={control} name="startTimeForm" style={styles.field}>
              <TimePicker label={t('startTime')} required />
            </Form>
          </Row>
          <Row align="flex-start" style={styles.row}>
            <Form control={control} name="endDateForm" style={styles.field}>
              <DatePicker label={t('endDate')} required />
            </Form>
            <Form control={control} name="endTimeForm" style={styles.field}>
              <TimePicker label={t('endTime')} required />
            </Form>
          </Row>
          <Form control={control} name="additionalUserIds">
            <UserPickerModal
              label={t('coworkers')}
              multiple
              disabled={!mayChoosePeople}
              list={people.filter(({ Email }) => Email !== lead)}
            />
          </Form>
          <Text role="heading">{t('tasks')}</Text>
          <Form control={control} name="taskIds">
            <BacklogTaskSelector tasks={Tasks} taken={taken} assessmentType={assessmentType} />
          </Form>
        </View>
      </KeyboardAwareScrollView>
      <ActionFooter
        isModal={isModal}
        onCancel={goBack}
        onSubmit={submit}
        submitLabel={t('assign')}
        loading={formState.isSubmitting}
      />
    </View>
  );
}

/**
 * Two fields stand side by side from a width of 2 × 130 + 20 = 280. In a narrower row the second
 * one wraps, and flexGrow lets each fill its line.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  form: { gap: 20, margin: 8, padding: 12, borderRadius: 6, backgroundColor: theme.colors.white },
  row: { flexWrap: 'wrap', gap: 20 },
  field: { flexGrow: 1, flexBasis: 130 },
});
