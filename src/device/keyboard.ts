import { useSyncExternalStore } from 'react';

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

export const useIsKeyboardOpen = () => useSyncExternalStore(watch, () => getHeight() > 0);

/** Scrolls an element into view. */
export const reveal = (element: unknown) => (element as Element | null)?.scrollIntoView({ block: 'nearest' });

/** Scrolls the focused input into view. */
export const revealFocused = () => reveal(document.activeElement);
