import { useEffect, useEffectEvent } from 'react';
import { openDraft } from '~/core/drafts';

/**
 * Keeps the unsaved input of a form in case the phone ends the app while the user is in another one. When the form opens again
 * after that, it gets its input back. The name tells what the form is for, and for which order. Without one nothing is kept or
 * brought back, as in a form that can only be read.
 *
 * `read` answers only what the user has changed, since the form may propose other values by then. Another screen can hide the
 * form at that time. It isn't drawn then, so read what can change meanwhile from where it is kept. `restore` lays the input over
 * the form. It can come late, so what the user has typed meanwhile must stay.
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
