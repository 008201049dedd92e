import { useWindowDimensions } from 'react-native';

/**
 * The window's size. `isTablet` only tells that it is wider than 700 points; whether two panes fit, `useIsTablet`
 * knows.
 */
export function useDimensions() {
  const window = useWindowDimensions();
  const { width, height } = window;
  return { ...window, isLandscape: width > height, isPortrait: height > width, isTablet: width > 700 };
}
