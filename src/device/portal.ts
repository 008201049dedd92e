import { type RefObject, useLayoutEffect } from 'react';

/** Renders elements at another place of the page. They keep the React contexts of the place where they are used. */
export { createPortal } from 'react-dom';

/**
 * Hides an element of a portal unless `isShown`, and together with the screen that it belongs to. When React hides a
 * screen, it leaves that screen's portals in sight, but ends their layout effects.
 */
export function useHiddenWithScreen(ref: RefObject<unknown>, isShown: boolean) {
  useLayoutEffect(() => {
    const { style } = ref.current as HTMLElement;
    style.display = isShown ? '' : 'none';
    return () => {
      style.display = 'none';
    };
  }, [ref, isShown]);
}
