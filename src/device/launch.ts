import { bridge } from '~/platform';

export const getPlatform = () => bridge().launch.platform;

/** The app bundle that the host runs; null in the start-up bundle, which it runs first. */
export const getBundleName = () => bridge().launch.bundlename;
