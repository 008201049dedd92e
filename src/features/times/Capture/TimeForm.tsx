/*
 * Shows the fields of a time and the lists of people and tools in turn, in one frame.
 * `useTimeForm` holds the values, which the fields and lists change, and `list` tells which part
 * is visible. The footer follows that state: with a list open its button just closes the list,
 * otherwise it submits the form, whose booking goes through `save` to the caller's `write`.
 * Deleting takes the same way through `save`, with `remove`.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button, KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { useSaving } from '~/components/form';
import { setTestID, testIds } from '~/components/testIds';
import { type RootState, store } from '~/core/store';
import { usePartFocus } from '~/device/focus/partFocus';
import { useTranslation } from '~/i18n';
import { SegmentedControl } from '~/kit';
import { selectSettings } from '~/models/settings/workOrderSettings';
import { useNavigation } from '~/routing/useNavigation';
import { type Booking, isTimeLocked } from '../models/writeTimes';
import { TimeCaptureFields } from './TimeCaptureFields';
import { ToolSelectionList } from './ToolSelectionList';
import { UserSelectionList } from './UserSelectionList';
import { useTimeForm } from './useTimeForm';
import type { Start } from './values';

interface TimeFormProps {
  /** The values with which the form opens. Later changes are ignored, so use another `key` for another booking. */
  start: Start;
  /** Nothing can be changed. */
  isLocked?: boolean;
  /** Time can also be booked for a tool. */
  hasTools?: boolean;
  /** The time is the user's own. Nobody else can be chosen. */
  isOwn?: boolean;
  /** Stores the booking. If this fails, it tells the user and rejects, and the form stays open with its input. */
  write: (booking: Booking) => Promise<unknown>;
  remove: (id: string) => Promise<unknown>;
  /** Shown below the person. */
  children?: ReactNode;
  /** Whether the user has chosen what the time is for. The other inputs only appear then. */
  isReady?: boolean;
}

/** The form with which all times are entered, changed and deleted. */
export function TimeForm({ start, isLocked: isShownOnly = false, isOwn = false, ...props }: TimeFormProps) {
  const { hasTools = false, write, remove, children, isReady = true } = props;
  const { time, capture } = start;
  const { t } = useTranslation('commons');
  const { goBack } = useNavigation();
  // Undefined means that the fields are shown, not a list. The chosen people and tools live in
  // `form`, so closing a list loses nothing.
  const [list, setList] = useState<'people' | 'tools'>();
  const [isRemoving, setRemoving] = useState(false);
  const form = useTimeForm(start);
  const { values, isTool } = form;
  const isUserAlone = useSelector(
    (state: RootState) =>
      selectSettings(state, 'TimeConfirmation.UserSelectionType', start.orderId) === 'USER',
  );
  // A new booking has no `time` and must not count as somebody else's. Without the `Boolean(time)`
  // check, undefined would differ from the user's address and a new form would be locked under the
  // 'USER' setting.
  const isOfOther = useSelector(({ app }: RootState) => Boolean(time) && time?.UserId !== app.user.Email);
  // Each of three reasons is enough: the caller wants it, the time itself is locked, or the
  // settings allow just the user and the time belongs to someone else.
  const isLocked = isShownOnly || Boolean(time && isTimeLocked(time)) || (isUserAlone && isOfOther);

  // Both loads run once, when the form opens. The tool list reads its tools and their loading
  // state from the store, so it needs no request of its own.
  useEffect(() => {
    const { extensionField, tools } = store.dispatch;
    tools.getAllTools();
    extensionField.getExtensionField('TimeConfirmation');
  }, []);

  // Points to the group around the visible part. The group's `tabIndex` of -1 lets code focus it
  // without making it a stop for the Tab key, and its label changes with `list`.
  const part = useRef<View>(null);
  usePartFocus(part, list);
  const closeList = () => setList(undefined);
  const save = useSaving(form.isEdited, list ? closeList : undefined);

  async function removeTime(id: string) {
    setRemoving(true);
    await save(remove(id));
    setRemoving(false);
  }

  // `write` is called inside the callback, so storing doesn't begin before `form.submit` has
  // handed over a booking.
  const submit = () => form.submit(booking => save(write(booking)));
  // `isTool` decides which choice counts. With an activity, `Users` of one person and no `Tools`,
  // a booking for people is complete, but one for a tool is not.
  const isComplete = values.ActivityType && (isTool ? values.Tools : values.Users).length > 0;
  const { TimeConfirmationId: id } = time ?? {};
  // An open list can be closed even if the form is locked or incomplete, because `list` is checked
  // first. Without a list, a locked or incomplete form gets no `onSubmit`. The switch between user
  // and tool appears for new bookings outside a capture, and the delete button needs a stored id.
  return (
    <>
      <KeyboardAwareScrollView
        {...setTestID(testIds.timeForm.screen)}
        style={styles.scroll}
        contentContainerStyle={[styles.screen, capture && styles.dialog]}
      >
        <View
          ref={part}
          role="group"
          aria-label={t(`screens:TimeCapture.${partNames[list ?? 'form']}`)}
          tabIndex={-1}
          style={styles.part}
        >
          {list === 'people' && <UserSelectionList chosen={values.Users} onChange={form.choosePeople} />}
          {list === 'tools' && (
            <ToolSelectionList chosen={values.Tools[0]} onChange={tool => form.chooseTool(tool?.Tool)} />
          )}
          {!list && (
            <>
              {hasTools && !time && !capture && (
                <SegmentedControl
                  items={[
                    { key: 'user', title: t('user') },
                    { key: 'tool', title: t('tool') },
                  ]}
                  index={Number(isTool)}
                  onChange={tab => form.chooseTab(tab === 1)}
                />
              )}
              <TimeCaptureFields
                form={form}
                start={start}
                isLocked={isLocked}
                isOwnerFixed={isLocked || isOwn || Boolean(time) || (isUserAlone && !isTool)}
                isReady={isReady}
                onOpenList={setList}
              >
                {children}
              </TimeCaptureFields>
              {!!id && !isLocked && (
                <Button
                  {...setTestID(testIds.timeForm.delete)}
                  type="text"
                  icon="trash-can"
                  color="red500"
                  label={t('delete')}
                  loading={isRemoving}
                  onPress={() => removeTime(id)}
                />
              )}
            </>
          )}
        </View>
      </KeyboardAwareScrollView>
      <ActionFooter
        // A double press on the "Save" of a list doesn't reach that of the form.
        key={list}
        isModal={Boolean(capture)}
        submitLabel={t('save')}
        onSubmit={list ? closeList : isLocked || !isComplete ? undefined : submit}
        loading={form.isSaving}
        onCancel={list ? undefined : goBack}
        acceptTestId={testIds.myTimes.saveButton}
        cancelTestId={testIds.myTimes.cancelButton}
      />
    </>
  );
}

/**
 * Translation keys for the label of the visible part. 'form' is used while `list` is undefined.
 */
const partNames = { people: 'employee', tools: 'tool', form: 'captureTime' } as const;

const styles = StyleSheet.create({
  scroll: { flexShrink: 1 },
  screen: { padding: 10 },
  dialog: { paddingVertical: 0 },
  part: { gap: 8, outlineWidth: 0 },
});
