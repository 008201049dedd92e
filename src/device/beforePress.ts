import { useEffect } from 'react';

/** Calls `run` when the user presses anything, before the pressed button acts. Leave it out while there is nothing to do. */
export function useBeforePress(run?: () => void) {
  useEffect(() => {
    if (!run) return;
    addEventListener('click', run, true);
    return () => removeEventListener('click', run, true);
  }, [run]);
}
