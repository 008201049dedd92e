import { useSyncExternalStore } from 'react';

function watch(listener: () => void) {
  window.visualViewport?.addEventListener('resize', listener);
  return () => window.visualViewport?.removeEventListener('resize', listener);
}

/** What the on-screen keyboard covers: the part of the window that is out of sight, unless by zooming in. */
function getHeight() {
  const { height, scale } = window.visualViewport ?? { height: window.innerHeight, scale: 1 };
  return Math.max(0, Math.ceil(window.innerHeight - height * scale));
}

/** The height of the on-screen keyboard, 0 while there is none. */
export const useKeyboardHeight = () => useSyncExternalStore(watch, getHeight);

/** Scrolls the focused input into the free part of what scrolls around it. */
export const revealFocused = () => document.activeElement?.scrollIntoView({ block: 'nearest' });
