import type { Ref } from 'react';
import type { GestureResponderEvent, View } from 'react-native';
import { focusNeighbour } from '~/device/focus';
import { Pressable, type PressableProps } from '../primitives/Pressable';

interface Props extends PressableProps {
  /** Takes the focus when it shows, as the chosen option of a list does. */
  autoFocus?: boolean;
  ref?: Ref<View>;
}

type KeyEvent = GestureResponderEvent & { key: string; preventDefault: () => void };

const steps: Record<string, 1 | -1> = { ArrowDown: 1, ArrowUp: -1 };
const focus = (element: View | null) => element?.focus();

/**
 * A pressable that is chosen or opened. The platform gives it the Enter key; people press the space bar too, and the
 * arrows in a list.
 */
export function Choice({ autoFocus, ref, onPress, ...rest }: Props) {
  const onKeyDown = (event: KeyEvent) => {
    const step = rest.role === 'option' && steps[event.key];
    if (!step && event.key !== ' ') return;
    event.preventDefault();
    if (step) focusNeighbour(event.currentTarget, step);
    else if (!rest.disabled) onPress?.(event);
  };
  return <Pressable {...rest} {...{ onKeyDown }} ref={autoFocus ? focus : ref} onPress={onPress} />;
}
