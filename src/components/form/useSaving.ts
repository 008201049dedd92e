import { logFailure } from '~/core/log';
import { report } from '~/core/report';
import type { TextKey } from '~/i18n';
import { useUnsavedInput } from './useUnsavedInput';

/**
 * Answers how to store the input of a form. The form closes once it is stored. If that fails, `write` has told the user,
 * and the form stays open with its input. The arguments are those of `useUnsavedInput`, which asks before unsaved input is
 * left.
 *
 *     const save = useSaving(formState.isDirty);
 *     const submit = handleSubmit(task => save(store.dispatch.tasks.createTaskForOrder(task)));
 *
 * `save` can also report the success, and leave in another way than one step back. It answers whether everything is stored.
 */
export function useSaving(...input: Parameters<typeof useUnsavedInput>) {
  const close = useUnsavedInput(...input);
  return async (write: Promise<unknown>, success?: TextKey, leave?: () => void): Promise<boolean> => {
    try {
      await write;
    } catch (failure) {
      logFailure('Cannot store the input of a form: ', failure);
      return false;
    }
    if (success) report('info', success);
    close(leave);
    return true;
  };
}
