import { bridge } from '~/platform';

/** What the device is, and the host app installed on it. */
export const getDeviceInfo = () => bridge().launch.device;
