import { useUnsavedInput } from '~/components/form';
import { report } from '~/core/report';
import type { TextKey } from '~/i18n';

/**
 * Answers how to store the input of a form. The form closes once it is stored; if that fails, `write` has told the user,
 * and the input stays.
 */
export function useSaving(isEdited: boolean) {
  const close = useUnsavedInput(isEdited);
  return async (write: Promise<void>, success?: TextKey) => {
    const isStored = await write.then(
      () => true,
      () => false,
    );
    if (!isStored) return;
    if (success) report('info', success);
    close();
  };
}
