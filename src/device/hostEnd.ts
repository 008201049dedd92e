import { bridge } from '~/platform';

/** Calls the listener when the host has stopped. From then on nothing can be read or stored until a restart. */
export const watchHostEnd = (listener: () => void) => bridge().listen('onHostEnd', listener);
