import type { Ref } from 'react';
import type { View } from 'react-native';
import { Pressable, type PressableProps } from '../primitives/Pressable';

interface Props extends PressableProps {
  /** Takes the focus when it appears, as the chosen option of a list does. */
  autoFocus?: boolean;
  ref?: Ref<View>;
}

const focus = (element: View | null) => element?.focus();

/**
 * A pressable for options and for fields that open a list. Both Enter and the space bar press it; the platform only
 * knows Enter.
 */
export function Choice({ autoFocus, ref, onPress, ...rest }: Props) {
  const onKeyDown = (event: { key: string; preventDefault: () => void }) => {
    if (event.key !== ' ') return;
    event.preventDefault();
    if (!rest.disabled) onPress?.();
  };
  return <Pressable {...rest} {...{ onKeyDown }} ref={autoFocus ? focus : ref} onPress={onPress} />;
}
