import { useEffect, useState } from 'react';

/**
 * How far a download seems to be, in per cent. Nobody knows how long it takes, so this only tells that something goes
 * on: it grows ever more slowly, and is full for a moment at the end.
 */
export function useProgress(isLoading: boolean): number {
  const [progress, setProgress] = useState(0);
  useEffect(() => {
    if (!isLoading) {
      setProgress(held => held && 100);
      const timer = setTimeout(() => setProgress(0), 500);
      return () => clearTimeout(timer);
    }
    const timer = setInterval(() => setProgress(held => held + (95 - held) * 0.05), 100);
    return () => clearInterval(timer);
  }, [isLoading]);
  return progress;
}
