import { useWindowDimensions } from 'react-native';
import { getDeviceInfo } from '~/device/deviceInfo';

/** Whether there is room for two panes: not on a handset, and only while the window is wider than high. */
export function useIsTablet() {
  const { width, height } = useWindowDimensions();
  return getDeviceInfo().type !== 'Handset' && width > height;
}
