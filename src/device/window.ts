import { useSyncExternalStore } from 'react';

function watch(listener: () => void) {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
}

/** Whether the window is wider than high. The on-screen keyboard, which makes it lower, doesn't count. */
export const useIsWide = () => useSyncExternalStore(watch, () => innerWidth > innerHeight);
