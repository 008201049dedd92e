import { useEffect, useState, useSyncExternalStore } from 'react';

function watch(listener: () => void) {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
}

/** Whether the window is wider than high. The on-screen keyboard doesn't change this. */
export const useIsWide = () => useSyncExternalStore(watch, () => innerWidth > innerHeight);

/** Whether the window is as low as a phone that is held sideways. */
export const useIsLow = () => useSyncExternalStore(watch, () => innerHeight < 500);

/**
 * Counts how often the size of an element has changed. When a phone is turned, the window tells its new size before
 * everything in it has moved. So whoever measures something should wait for the element around it.
 */
export function useSizeChanges(element: unknown): number {
  const [changes, setChanges] = useState(0);
  useEffect(() => {
    if (!element) return;
    // The first call tells the present size.
    let isNew = true;
    const observer = new ResizeObserver(() => {
      if (!isNew) setChanges(count => count + 1);
      isNew = false;
    });
    observer.observe(element as Element);
    return () => observer.disconnect();
  }, [element]);
  return changes;
}
