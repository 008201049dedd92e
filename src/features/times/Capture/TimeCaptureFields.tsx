/*
 * Lays out the inputs of the time form in two cards. The first has the owner, the inputs of the
 * caller, the task and the date, and the second has the activity with all that depends on it. The
 * values live in `form`: most inputs are bound through `control`, while the owner and the activity
 * change through methods of the form. `start` tells whether a running time, a stored one or a new
 * one is shown, which decides what can be changed.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Text } from '~/components';
import { ExtensionFieldInput, FormInputs, getExtensionFieldPayload } from '~/components/form';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectWosaLeader } from '~/models/orders/workOrderSchedulingAssignment';
import { selectMobileSettings } from '~/models/settings/mobileSettings';
import { isCounted } from '../rules/entry';
import { DurationField } from './DurationField';
import { OwnerField } from './OwnerField';
import { TimeCommentField } from './TimeCommentField';
import { useActivityItems } from './useActivities';
import type { TimeFormState } from './useTimeForm';
import type { Start } from './values';

const { DatePicker, Form, Picker, TextArea } = FormInputs;

interface TimeCaptureFieldsProps {
  form: TimeFormState;
  start: Start;
  /**
   * Doesn't reach the owner, which has its own flag below, nor the duration of a running time,
   * which follows the rule for measured times.
   */
  isLocked: boolean;
  /** The person or the tool can't be changed. */
  isOwnerFixed: boolean;
  /**
   * While false, only the owner and `children` are shown, so the user can first make the choices
   * on which the rest depends.
   */
  isReady: boolean;
  /**
   * The list itself is opened by the caller. This component only says which of the two is wanted.
   */
  onOpenList: (list: 'people' | 'tools') => void;
  /**
   * Extra inputs between the owner and the task. They stay visible while `isReady` is false.
   */
  children?: ReactNode;
}

/** The inputs for a time: whose it is, then what was done, and for how long. */
export function TimeCaptureFields({
  form,
  start,
  isLocked,
  isOwnerFixed,
  isReady,
  ...props
}: TimeCaptureFieldsProps) {
  const { onOpenList, children } = props;
  const { control, values, activity, tasks, fields, isTool } = form;
  // `capture` is set for a running time and `time` for a stored one. With `capture`, the date
  // can't be changed.
  const { capture, time, orderId } = start;
  const { t } = useTranslation();
  // Only matters for a running time, where a leader can't change the activity.
  const isLeader = useSelector((state: RootState) => selectWosaLeader(state));
  // Only an explicit `true` opens measured times for editing. A setting that is absent counts as
  // no.
  const isMeasuredEditable = useSelector(
    (state: RootState) => selectMobileSettings(state, 'AutoTimeConfirmationCreation.IsEditable') === true,
  );
  const activities = useActivityItems(start, values.ActivityType, activity?.Description);
  // The comment on why a time was declined. It is shown read-only, and left out when empty.
  const reason = time?.ChangeControl?.StatusComment;
  // A single task is shown but can't be changed, as there is nothing to choose from. The date ends
  // today unless the activity allows the future. The duration of a running time is locked only if
  // three things hold together: the setting forbids changes, the measured times are known, and the
  // activity isn't counted. So kilometres can still be typed, and so can a duration that the timer
  // couldn't measure. Tools have no activity picker, comment or extension fields.
  return (
    <>
      <Card title={t('screens:TimeCapture.captureTime')} dir="column">
        <View style={styles.fields}>
          <OwnerField
            form={form}
            disabled={isOwnerFixed}
            onOpen={() => onOpenList(isTool ? 'tools' : 'people')}
          />
          {children}
          {isReady && (
            <>
              {tasks.length > 0 && (
                <Form control={control} name="TaskId">
                  <Picker
                    label={t('screens:TimeCapture.task')}
                    required
                    values={tasks}
                    disabled={isLocked || tasks.length < 2}
                  />
                </Form>
              )}
              <Form control={control} name="Date">
                <DatePicker
                  label={t('screens:TimeCapture.date')}
                  required
                  maxDate={activity?.IsFutureEnabled ? undefined : Date.now()}
                  disabled={isLocked || Boolean(capture)}
                />
              </Form>
            </>
          )}
        </View>
      </Card>
      {isReady && (
        <Card title={t('commons:details')} dir="column">
          <View style={styles.fields}>
            {!isTool && (
              <Picker
                label={t('screens:TimeCapture.activity')}
                required
                values={activities}
                value={values.ActivityType}
                disabledValues={[values.ActivityType]}
                disabled={isLocked || !activities.length || (Boolean(capture) && isLeader)}
                onChange={id => form.chooseActivity(String(id))}
              />
            )}
            {activity && (
              <DurationField
                form={form}
                Type={activity.Type}
                Unit={activity.Unit}
                label={activity.Description}
                disabled={
                  capture ? !isMeasuredEditable && !capture.isUnknown && !isCounted(activity) : isLocked
                }
              />
            )}
            {!isTool && activity && (
              <Form control={control} name="Text">
                <TimeCommentField orderId={orderId} disabled={isLocked} />
              </Form>
            )}
            {!!reason && (
              <>
                <Text type="body2">{t('screens:TimeCapture.declinedComment')}</Text>
                <TextArea value={reason} disabled />
              </>
            )}
            {!isTool &&
              fields.map(({ definition, isMandatory }) => {
                // `key` is taken out because React wants it given directly, and not as part of
                // spread props.
                const { key, ...field } = getExtensionFieldPayload(definition);
                return (
                  <ExtensionFieldInput
                    key={key}
                    {...field}
                    control={control}
                    required={isMandatory}
                    disabled={isLocked}
                  />
                );
              })}
          </View>
        </Card>
      )}
    </>
  );
}

const styles = StyleSheet.create({ fields: { gap: 20, paddingTop: 8 } });
