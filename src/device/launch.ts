import { bridge } from '~/platform';

export const getPlatform = () => bridge().launch.platform;

/** The running app bundle, or null for the start-up bundle, which the host runs first. */
export const getBundleName = () => bridge().launch.bundlename;

export const getMapTiles = () => bridge().launch.mapTiles;
