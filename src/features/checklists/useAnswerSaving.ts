import { useState } from 'react';
import { useUnsavedInput } from '~/components/form';
import { logFailure } from '~/core/log';
import type { NormalizedChecklist } from '~/models/checklists/document';
import { findUnreadNumbers } from '~/models/checklists/rules';
import { useNavigation } from '~/routing/useNavigation';
import type { Answering } from './useAnswers';

/**
 * Saves the answers of a form, and asks before unsaved ones are left. `submit` runs the function that it gets after the
 * answers are stored. If that fails, the user is told, and the form stays open with its input. `attempts` counts how often
 * an answer has kept the user from going on; `refuse` adds one.
 */
export function useAnswerSaving(checklist: NormalizedChecklist, { answers, isEdited, save }: Answering) {
  const { goBack } = useNavigation();
  const [isSaving, setSaving] = useState(false);
  const [attempts, setAttempts] = useState(0);
  const refuse = () => setAttempts(count => count + 1);
  const isReadable = () => !findUnreadNumbers(checklist, answers).length || refuse();
  const close = useUnsavedInput(isEdited, undefined, {
    title: 'screens:Checklist.alert.title',
    text: 'screens:Checklist.alert.description',
    leave: 'screens:Checklist.alert.cancelButton',
    save: {
      label: 'screens:Checklist.alert.saveButton',
      run: async () => (isReadable() ? save(checklist) : Promise.reject()),
    },
  });
  async function submit(goOn: () => unknown) {
    if (!isReadable()) return;
    setSaving(true);
    try {
      await save(checklist);
      await goOn();
    } catch (failure) {
      logFailure('Cannot store the answers of a checklist: ', failure);
    }
    setSaving(false);
  }
  /** Until everything is stored, there is nothing to cancel. */
  const cancel = () => isSaving || goBack();
  return { isSaving, attempts, refuse, close, submit, cancel };
}
