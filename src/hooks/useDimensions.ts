import { useWindowDimensions } from 'react-native';
import { useVisibleHeight } from '~/device/keyboard';

/**
 * The width of the window, and its height above the on-screen keyboard. `isTablet` only tells that the window is wider than 700 points. Use `useIsTablet` to find out
 * whether two panes fit.
 */
export function useDimensions() {
  const window = { ...useWindowDimensions(), height: useVisibleHeight() };
  const { width, height } = window;
  return { ...window, isLandscape: width > height, isPortrait: height > width, isTablet: width > 700 };
}
