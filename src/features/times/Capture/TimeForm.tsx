import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Button, KeyboardAwareScrollView } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { useUnsavedInput } from '~/components/form';
import { setTestID, testIds } from '~/components/testIds';
import { logFailure } from '~/core/log';
import { type RootState, store } from '~/core/store';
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
  /** What it is filled with, when it opens and never again: give it another `key` for another booking. */
  start: Start;
  /** Nothing can be changed. */
  isLocked?: boolean;
  /** Time can also be booked for a tool. */
  hasTools?: boolean;
  /** The time is the user's own, and not to be given to somebody else. */
  isOwn?: boolean;
  /** Rejects when nothing was stored, after the user was told. The form stays open then, with its input. */
  write: (booking: Booking) => Promise<unknown>;
  remove: (id: string) => Promise<unknown>;
  /** Stands after the person. */
  children?: ReactNode;
  /** Whether it is known what the time is for. The rest of the form waits for that. */
  isReady?: boolean;
}

/** The one form with which times are entered, changed and deleted. */
export function TimeForm({ start, isLocked: isShownOnly = false, isOwn = false, ...props }: TimeFormProps) {
  const { hasTools = false, write, remove, children, isReady = true } = props;
  const { time, capture } = start;
  const { t } = useTranslation('commons');
  const { goBack } = useNavigation();
  const [list, setList] = useState<'people' | 'tools'>();
  const [isRemoving, setRemoving] = useState(false);
  const form = useTimeForm(start);
  const { values, isTool } = form;
  const isUserAlone = useSelector(
    (state: RootState) =>
      selectSettings(state, 'TimeConfirmation.UserSelectionType', start.orderId) === 'USER',
  );
  const isOfOther = useSelector(({ app }: RootState) => Boolean(time) && time?.UserId !== app.user.Email);
  const isLocked = isShownOnly || Boolean(time && isTimeLocked(time)) || (isUserAlone && isOfOther);

  useEffect(() => {
    const { extensionField, tools } = store.dispatch;
    tools.getAllTools();
    extensionField.getExtensionField('TimeConfirmation');
  }, []);

  const closeList = () => setList(undefined);
  const close = useUnsavedInput(form.isEdited, list && !capture ? closeList : undefined);

  async function removeTime(id: string) {
    setRemoving(true);
    try {
      await remove(id);
      close();
    } catch (failure) {
      logFailure('Cannot delete a time: ', failure);
      setRemoving(false);
    }
  }

  const isComplete = values.ActivityType && (isTool ? values.Tools : values.Users).length > 0;
  const { TimeConfirmationId: id } = time ?? {};
  return (
    <>
      <KeyboardAwareScrollView
        {...setTestID(testIds.timeForm.screen)}
        style={styles.scroll}
        contentContainerStyle={capture ? styles.inModal : styles.screen}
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
            {id && !isLocked && (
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
      </KeyboardAwareScrollView>
      <ActionFooter
        isModal={Boolean(capture)}
        submitLabel={t('save')}
        onSubmit={list ? closeList : isLocked || !isComplete ? undefined : () => form.save(write, close)}
        loading={form.isSaving}
        onCancel={list ? undefined : goBack}
        acceptTestId={testIds.myTimes.saveButton}
        cancelTestId={testIds.myTimes.cancelButton}
      />
    </>
  );
}

const styles = StyleSheet.create({
  scroll: { flexShrink: 1 },
  /** The last input can be scrolled clear of the footer. */
  screen: { gap: 8, padding: 10, paddingBottom: 80 },
  inModal: { gap: 8 },
});
