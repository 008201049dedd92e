import type { Ref } from 'react';
import type { GestureResponderEvent, View } from 'react-native';
import { Pressable, type PressableProps } from '../primitives/Pressable';

interface Props extends PressableProps {
  /** Takes the focus when it shows, as the chosen option of a list does. */
  autoFocus?: boolean;
  ref?: Ref<View>;
}

type KeyEvent = GestureResponderEvent & { key: string; preventDefault: () => void };

const focus = (element: View | null) => element?.focus();

/** A pressable that is chosen or opened. The platform gives it the Enter key; people press the space bar, too. */
export function Choice({ autoFocus, ref, onPress, ...rest }: Props) {
  const onKeyDown = (event: KeyEvent) => {
    if (event.key !== ' ') return;
    event.preventDefault();
    if (!rest.disabled) onPress?.(event);
  };
  return <Pressable {...rest} {...{ onKeyDown }} ref={autoFocus ? focus : ref} onPress={onPress} />;
}
