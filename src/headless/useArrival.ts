import { useEffect, useLayoutEffect, useRef } from 'react';
import type { Animated } from 'react-native';

/**
 * Puts an animated value at its goal when its screen comes back. Hiding a screen stops the animations on it, and nothing
 * continues them.
 */
export function useArrival(value: Animated.Value, goal: number) {
  const begun = useRef<number>(undefined);
  // A layout effect, since React ends these when it hides a screen, and starts them again when it shows the screen.
  useLayoutEffect(() => {
    if (begun.current !== undefined) value.setValue(begun.current);
  }, [value]);
  useEffect(() => {
    begun.current = goal;
  }, [goal]);
}
