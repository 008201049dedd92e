import { useEffect, useSyncExternalStore } from 'react';

function watch(listener: () => void) {
  window.visualViewport?.addEventListener('resize', listener);
  return () => window.visualViewport?.removeEventListener('resize', listener);
}

/**
 * The height of the window's part that can't be seen, unless the user has zoomed in: the on-screen keyboard covers it.
 */
function getHeight() {
  const { height, scale } = window.visualViewport ?? { height: window.innerHeight, scale: 1 };
  return Math.max(0, Math.ceil(window.innerHeight - height * scale));
}

/** The height of the on-screen keyboard, or 0. */
export const useKeyboardHeight = () => useSyncExternalStore(watch, getHeight);

/** The largest size of the window since it was turned. */
const largest = { width: 0, height: 0 };

/** Older browsers make the whole window smaller for the on-screen keyboard, by more than their own bars take. */
function isOpen() {
  const { innerWidth: width, innerHeight: height } = window;
  if (width !== largest.width) Object.assign(largest, { width, height });
  largest.height = Math.max(largest.height, height);
  return getHeight() > 0 || largest.height - height > 150;
}

export const useIsKeyboardOpen = () => useSyncExternalStore(watch, isOpen);

/** Scrolls an element into view. */
export const reveal = (element: unknown) => (element as Element | null)?.scrollIntoView({ block: 'nearest' });

/**
 * The height of the on-screen keyboard, for what keeps this room free. The focused input is then scrolled into view, since it
 * may have been where the keyboard is.
 */
export function useRoomForKeyboard() {
  const height = useKeyboardHeight();
  useEffect(() => {
    if (height) reveal(document.activeElement);
  }, [height]);
  return height;
}
