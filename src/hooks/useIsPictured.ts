import { useEffect, useState } from 'react';

/**
 * False in the first picture of the calling component, and true right after it. A screen shows sooner if it only then draws
 * what nobody can see yet. A transition would begin again with each answer of the device, and take seconds during a sync.
 */
export function useIsPictured(): boolean {
  const [isPictured, setPictured] = useState(false);
  useEffect(() => {
    const frame = requestAnimationFrame(() => setTimeout(() => setPictured(true)));
    return () => cancelAnimationFrame(frame);
  }, []);
  return isPictured;
}
