import { type RefObject, useLayoutEffect, useRef } from 'react';
import { reveal } from '../keyboard';

/**
 * Moves the focus to a part of a screen that has taken the place of another, such as the next step of a form. It would
 * otherwise fall back to the page with the button that was pressed.
 */
export function usePartFocus(ref: RefObject<unknown>, part: unknown) {
  const last = useRef(part);
  useLayoutEffect(() => {
    if (last.current === part) return;
    last.current = part;
    const element = ref.current as HTMLElement | null;
    element?.focus();
    // The browser shows the middle of a part that is higher than the screen, but the user begins at its top.
    reveal(element?.firstElementChild);
  }, [ref, part]);
}
