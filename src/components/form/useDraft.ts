import { useEffect, useEffectEvent } from 'react';
import { openDraft } from '~/core/drafts';

/**
 * Phones may end the app while a form is open. This hook stores the unsaved input of the form before that happens, and gives it back
 * when the form opens the next time.
 *
 * - `name` says what the form is for, and for which order, so that no other form gets its input. Pass undefined if the user can
 *   only read the form. Then nothing is stored, and a stored input stays where it is.
 * - `read` answers the unsaved input, or undefined if there is none. It leaves out the fields that the user hasn't changed, since the
 *   form may open with newer values the next time. While another screen covers the form, React doesn't draw it. So read from the
 *   store what can change meanwhile, such as pictures.
 * - `restore` puts the stored input into the form. This can happen some time after the form has opened. What the user has typed by
 *   then must stay.
 */
export function useDraft<Input>(
  name: string | undefined,
  read: () => Input | undefined,
  restore: (input: Input) => unknown,
) {
  const readNow = useEffectEvent(read);
  const restoreNow = useEffectEvent(restore);
  useEffect(() => {
    if (!name) return;
    const getInput = () => readNow();
    return openDraft<Input>(name, getInput, input => restoreNow(input));
  }, [name]);
}
