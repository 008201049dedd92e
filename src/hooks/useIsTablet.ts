import { getDeviceInfo } from '~/device/deviceInfo';
import { useIsWide } from '~/device/window';

/** Whether there is room for two panes: on a tablet whose window is wider than high. */
export function useIsTablet() {
  const isWide = useIsWide();
  return isWide && getDeviceInfo().type !== 'Handset';
}
