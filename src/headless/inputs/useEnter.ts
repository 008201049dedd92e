import { useIsKeyboardOpen } from '~/device/keyboard';

/** Lets Enter close the on-screen keyboard. Without one, the field keeps the focus. */
export function useEnter(isMultiline = false) {
  const isKeyboardOpen = useIsKeyboardOpen();
  return isKeyboardOpen || isMultiline ? {} : { submitBehavior: 'submit' as const };
}
