import { useSyncExternalStore } from 'react';

function watch(listener: () => void) {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
}

/** Whether the window is wider than high. The on-screen keyboard doesn't change this. */
export const useIsWide = () => useSyncExternalStore(watch, () => innerWidth > innerHeight);
