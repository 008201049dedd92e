import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { latestOnly } from '~/core/async';
import type { RootState } from '~/core/store';
import { revealInvalid } from '~/device/focus/fields';
import { getGlobalT } from '~/i18n';
import { Alert } from '~/kit';
import { hasUnreadNumbers } from '~/models/smartForms/evaluate';
import type { AnswerChange, OpenedForm } from '~/models/smartForms/writeForm';
import { dropStaged, getStagedOf } from '~/models/tickets/staging';
import { useNavigation } from '~/routing/useNavigation';
import { SmartFormStates } from '~/schema';

/** The content of an open form. It is stored after each change. */
export function useSavedForm({ content: opened, isSubmitted: wasSubmitted, ...form }: OpenedForm) {
  const [content, setContent] = useState(opened);
  const [isSubmitted, setSubmitted] = useState(wasSubmitted);
  const [isSubmitting, setSubmitting] = useState(false);
  const [isUnsaved, setUnsaved] = useState(false);
  const [functions] = useState(() => {
    const begin = latestOnly();
    async function store(write: typeof form.save) {
      const isLatest = begin();
      const { Status } = await write();
      if (isLatest()) setUnsaved(false);
      return Status;
    }
    const save = () => store(form.save);
    return {
      save,
      change(question: string, change: AnswerChange) {
        setContent(form.change(question, change));
        setUnsaved(true);
        // The user has been told about a failure. The next change or leaving the form tries again.
        save().catch(() => undefined);
      },
      /** Answers false if the stored form lacks something, as when a colleague has changed it. */
      async submit() {
        setSubmitting(true);
        try {
          const isComplete = (await store(form.submit)) === SmartFormStates.COMPLETED;
          setSubmitted(isComplete);
          return isComplete;
        } finally {
          setSubmitting(false);
        }
      },
    };
  });
  // A request raised from an answer is an edit, too.
  const raised = useSelector((state: RootState) => getStagedOf(state, form.id).length);
  useEffect(() => {
    if (!raised) return;
    setUnsaved(true);
    functions.save().catch(() => undefined);
  }, [raised, functions]);
  useEffect(() => () => dropStaged(form.id), [form.id]);
  const { answers } = content;
  /** A text stands in place of a number. It isn't stored. */
  const isUnread = useMemo(() => hasUnreadNumbers(form.form, answers), [form.form, answers]);
  const close = useLeaving(isUnsaved, isUnread, functions.save);
  return { ...functions, content, isUnread, isSubmitted, isSubmitting, close };
}

/**
 * Whoever leaves the form waits until everything is stored. If that fails, or takes too long for the user, this asks.
 * It also asks while a text stands in place of a number, since that is never stored. Answers how to close the form once it
 * is stored.
 */
function useLeaving(isUnsaved: boolean, isUnread: boolean, save: () => Promise<unknown>) {
  const navigation = useNavigation();
  const letGo = useRef(() => {});
  const leave = useCallback(() => {
    letGo.current();
    navigation.recall();
  }, [navigation]);

  useEffect(() => {
    if (!isUnsaved && !isUnread) return;
    let isWaiting = false;
    function ask() {
      const t = getGlobalT('screens');
      Alert.show(t('SmartForm.alerts.warning'), t('SmartForm.alerts.leaveDescription'), [
        { text: t('SmartForm.leave'), type: 'text', color: 'error', onPress: leave },
        isUnread
          ? { text: getGlobalT()('commons:cancel'), type: 'contained', onPress: revealInvalid }
          : { text: t('SmartForm.save'), type: 'contained', onPress: saveAndLeave },
      ]);
    }
    async function saveAndLeave() {
      isWaiting = true;
      try {
        await save();
        leave();
      } catch {
        ask();
      }
      isWaiting = false;
    }
    letGo.current = navigation.onGoBack(() => (isWaiting || isUnread ? ask() : saveAndLeave()), true);
    return () => letGo.current();
  }, [navigation, isUnsaved, isUnread, save, leave]);

  return () => {
    letGo.current();
    if (navigation.isFocused()) navigation.goBack();
  };
}
