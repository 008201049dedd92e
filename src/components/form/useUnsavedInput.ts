import { useEffect, useEffectEvent, useRef } from 'react';
import { askToLoseInput, choose } from '~/core/questions';
import { askBeforeExit } from '~/device/pageExit';
import { getGlobalT, type TextKey } from '~/i18n';
import { isStepBack, useNavigation } from '~/routing/useNavigation';

/**
 * Asks before a form with unsaved input is left, whichever way, also by a reload of the page. Answers how to close it once
 * the input is stored:
 *
 *     const close = useUnsavedInput(formState.isDirty);
 *
 * `close` goes one step back, or calls the function that it is given.
 *
 * While something is open within the form, such as a list to choose from, a step back only closes that: `closeInner`.
 */
export function useUnsavedInput(
  isEdited: boolean,
  closeInner?: () => void,
  question?: Question,
): (leave?: () => void) => void {
  const navigation = useNavigation();
  const getInner = useEffectEvent(() => closeInner);
  const getQuestion = useEffectEvent(() => question);
  const letGo = useRef(() => {});
  /** Set while the user is asked. It closes the question. */
  const asking = useRef<AbortController>(undefined);

  useEffect(() => {
    if (!isEdited) return;
    let isUnsaved = true;
    letGo.current = navigation.onGoBack(({ isStepBack }) => {
      const inner = isStepBack && getInner();
      if (inner) return inner();
      const leave = () => {
        letGo.current();
        getQuestion()?.onLeave?.();
        navigation.recall();
      };
      const own = new AbortController();
      asking.current = own;
      // If the input was stored while the question was open, there is nothing left to decide.
      askToLeave(getQuestion(), leave, () => isUnsaved, own.signal).finally(() => {
        if (asking.current === own) asking.current = undefined;
      });
    }, true);
    return () => {
      isUnsaved = false;
      letGo.current();
    };
  }, [navigation, isEdited]);

  useEffect(() => (isEdited ? askBeforeExit() : undefined), [isEdited]);

  useEffect(() => {
    if (isEdited) return;
    return navigation.addListener('beforeRemove', event => {
      const inner = isStepBack(event.data.action) && getInner();
      if (!inner) return;
      event.preventDefault();
      inner();
    });
  }, [navigation, isEdited]);

  return (leave = navigation.goBack) => {
    letGo.current();
    // The user may have gone on to something else while the input was being stored.
    if (asking.current) {
      // There is nothing left to ask about.
      asking.current.abort();
      asking.current = undefined;
      navigation.recall();
      // The form may also have been closed meanwhile.
    } else if (navigation.isFocused()) leave();
  };
}

interface Question {
  title: TextKey;
  text: TextKey;
  /** The label of the button that leaves. */
  leave: TextKey;
  /** A button that first stores the input. It stays if that fails. */
  save?: { label: TextKey; run: () => Promise<unknown> };
  /** Drops the input, if it is kept outside of the form. */
  onLeave?: () => void;
}

async function askToLeave(
  question: Question | undefined,
  onLeave: () => void,
  isOpen: () => boolean,
  end: AbortSignal,
) {
  if (!question?.save) return (await askToLoseInput(question, end)) && isOpen() && onLeave();
  const { title, text, leave, save } = question;
  const t = getGlobalT();
  const buttons = {
    discard: { text: t(leave), type: 'outlined' },
    save: { text: t(save.label), type: 'contained' },
  } as const;
  const choice = await choose(t(title), t(text), buttons, true, end);
  if (!choice || !isOpen()) return;
  if (choice === 'discard') onLeave();
  else await save.run().then(onLeave, () => undefined);
}
