import { useEffect, useRef } from 'react';
import { dialogs } from '~/core/dialogs';
import { getGlobalT } from '~/i18n';
import { isStepBack, useNavigation } from '~/routing/useNavigation';

/**
 * Asks before a form with unsaved input is left, whichever way. Answers how to close it once the input is stored:
 *
 *     const close = useUnsavedInput(formState.isDirty);
 *
 * While something is open within the form, such as a list to choose from, a step back only closes that: `closeInner`.
 */
export function useUnsavedInput(isEdited: boolean, closeInner?: () => void): () => void {
  const navigation = useNavigation();
  const inner = useRef(closeInner);
  inner.current = closeInner;
  const letGo = useRef(() => {});

  useEffect(() => {
    if (!isEdited) return;
    letGo.current = navigation.onGoBack(({ isStepBack }) => {
      if (isStepBack && inner.current) return inner.current();
      askToLeave(() => {
        letGo.current();
        navigation.recall();
      });
    }, true);
    return () => letGo.current();
  }, [navigation, isEdited]);

  useEffect(() => {
    if (isEdited) return;
    return navigation.addListener('beforeRemove', event => {
      if (!inner.current || !isStepBack(event.data.action)) return;
      event.preventDefault();
      inner.current();
    });
  }, [navigation, isEdited]);

  return () => {
    letGo.current();
    // It may have been closed meanwhile.
    if (navigation.isFocused()) navigation.goBack();
  };
}

function askToLeave(leave: () => void) {
  const t = getGlobalT();
  dialogs.showAlert(
    t('screens:MeterReadingProcess.alert.title'),
    t('screens:MeterReadingProcess.alert.subtitle'),
    [
      { text: t('commons:cancel'), type: 'text', color: 'grey700', onPress: () => undefined },
      { text: t('commons:continue'), type: 'contained', onPress: leave },
    ],
  );
}
