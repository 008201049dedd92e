import type { Ref } from 'react';
import type { View } from 'react-native';
import { Pressable, type PressableProps } from '../primitives/Pressable';

interface Props extends PressableProps {
  /** Takes the focus when it appears, as the chosen option of a list does. */
  autoFocus?: boolean;
  ref?: Ref<View>;
}

const focus = (element: View | null) => element?.focus();

/** Controls with these roles react to the space bar by themselves. */
const takesSpace = ['button', 'checkbox', 'radio', 'switch', 'tab'];

/**
 * A pressable for options, entries of a menu and fields that open a list. Both Enter and the space bar press it, while
 * the platform only knows Enter for some of them.
 */
export function Choice({ autoFocus, ref, onPress, ...rest }: Props) {
  const onKeyDown = (event: { key: string; preventDefault: () => void }) => {
    if (event.key !== ' ') return;
    event.preventDefault();
    if (!rest.disabled) onPress?.();
  };
  const keys = takesSpace.includes(rest.role ?? 'button') ? {} : { onKeyDown };
  return <Pressable {...rest} {...keys} ref={autoFocus ? focus : ref} onPress={onPress} />;
}
