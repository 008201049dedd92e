import { bridge } from '~/platform';

/** Information about the device and the installed host app. */
export const getDeviceInfo = () => bridge().launch.device;
