import { bridge } from '~/platform';

/** Information about the device and the installed host app. */
export const getDeviceInfo = () => bridge().launch.device;

/**
 * Whether this is an iPhone or an iPad, also in a browser, whose platform is another one. Only they know this style. Node,
 * where tests run, knows none.
 */
export const isIosDevice = () => Boolean(globalThis.CSS?.supports('-webkit-touch-callout', 'none'));

/** Whether this is a computer or a tablet with Windows. iPads can call themselves Macs, so ask for those first. */
export const isComputer = () => /Windows|Macintosh|X11/.test(globalThis.navigator?.userAgent ?? '');
