import { useWindowDimensions } from 'react-native';

/** The window's size, followed live. A window wider than 700 points counts as a tablet's. */
export function useDimensions() {
  const window = useWindowDimensions();
  const { width, height } = window;
  return { ...window, isLandscape: width > height, isPortrait: height > width, isTablet: width > 700 };
}
