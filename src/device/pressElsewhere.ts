import { type RefObject, useEffect, useRef } from 'react';
import { isInReach } from './focus/dialogFocus';

/**
 * Calls `onPress` after the user has pressed anything outside of an element that has opened over a part of the screen, such as
 * in the other half of a tablet. The press still does what it is meant for. Leave out `onPress` while the element is closed.
 */
export function usePressElsewhere(ref: RefObject<unknown>, onPress?: () => void) {
  const latest = useRef(onPress);
  latest.current = onPress;
  const isOpen = Boolean(onPress);
  useEffect(() => {
    if (!isOpen) return;
    let timer = 0;
    const hear = ({ target }: MouseEvent) => {
      // A message lies over everything, and what it covers comes back afterwards.
      if (!isInReach(ref) || (ref.current as Element).contains(target as Element)) return;
      // The button that has opened the element closes it by itself, and must still find it open.
      timer = window.setTimeout(() => latest.current?.());
    };
    document.addEventListener('click', hear, true);
    return () => {
      clearTimeout(timer);
      document.removeEventListener('click', hear, true);
    };
  }, [ref, isOpen]);
}
