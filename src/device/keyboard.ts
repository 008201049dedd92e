import { useEffect, useSyncExternalStore } from 'react';
import { isTextField } from './focus/fields';

const listeners = new Set<() => void>();

const tell = () => {
  for (const listener of listeners) listener();
};

function watch(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

const getView = () => window.visualViewport ?? { height: window.innerHeight, scale: 1 };

/** Whether the focused element needs the on-screen keyboard: a text field, or a foreign page in a frame, which may have some. */
const isNeeded = () => isTextField(document.activeElement) || document.activeElement?.localName === 'iframe';

/** Whether the on-screen keyboard can be open. */
let canBeOpen = false;

/**
 * Follows the focus from when it comes to a text field until half a second after it has left the last one. Before that, nothing
 * may move away from the press that takes the focus. Browsers don't tell of every field or frame that is removed with the focus,
 * so this has to look.
 */
function followFocus() {
  if (canBeOpen || !isNeeded()) return;
  canBeOpen = true;
  tell();
  let looks = 0;
  const timer = setInterval(() => {
    looks = isNeeded() ? 0 : looks + 1;
    if (looks < 3) return;
    clearInterval(timer);
    canBeOpen = false;
    // For its keyboard, Safari moves the whole document up, and often leaves it there.
    if (getView().scale <= 1) scrollTo(0, 0);
    tell();
  }, 250);
}

/** Notices when the on-screen keyboard opens and closes. */
export function watchKeyboard() {
  const stop = new AbortController();
  const { signal } = stop;
  followFocus();
  addEventListener('focusin', followFocus, { signal });
  // The page loses the focus to a frame.
  addEventListener('blur', followFocus, { signal });
  window.visualViewport?.addEventListener('resize', tell, { signal });
  return () => stop.abort();
}

/**
 * The height of the window's part that can't be seen, unless the user has zoomed in: the on-screen keyboard covers it. Safari
 * sometimes goes on telling that height when the keyboard has closed.
 */
function getHeight() {
  const { height, scale } = getView();
  return canBeOpen ? Math.max(0, Math.ceil(window.innerHeight - height * scale)) : 0;
}

/** The height of the on-screen keyboard, or 0. */
export const useKeyboardHeight = () => useSyncExternalStore(watch, getHeight);

/** On iPhones and iPads the window's own height shrinks while the user zooms in. */
function getVisibleHeight() {
  const { height, scale } = getView();
  return Math.max(window.innerHeight - getHeight(), Math.round(height * scale));
}

/** The height of the window above the on-screen keyboard. */
export const useVisibleHeight = () => useSyncExternalStore(watch, getVisibleHeight);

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
