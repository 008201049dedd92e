import { useEffect } from 'react';

/**
 * Calls `run` when the user begins to press anything, before the pressed button acts, so that this can still enable the button.
 * Leave `run` out while there is nothing to do.
 */
export function useBeforePress(run?: () => void) {
  useEffect(() => {
    if (!run) return;
    // A press by keyboard or screen reader is only a click. That of a pointer comes late, and also ends a stroke.
    const runByKey = ({ detail }: MouseEvent) => detail || run();
    addEventListener('pointerdown', run, true);
    addEventListener('click', runByKey, true);
    return () => {
      removeEventListener('pointerdown', run, true);
      removeEventListener('click', runByKey, true);
    };
  }, [run]);
}
