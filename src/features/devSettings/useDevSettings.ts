import { useRef } from 'react';
import { navigationRef } from '~/routing/navigationRef';
import { ERoute } from '~/schema';

const PRESSES = 10;
/** So many wrong codes are accepted. The next one closes the screen. */
const MAX_ATTEMTS = 3;

/** Opens and closes the developer settings. Each component has its own count of presses. */
export function useDevSettings() {
  const presses = useRef(0);
  /** The access code, which is set when the app is built. Without one there are no developer settings. */
  const PASSWORD: string = import.meta.env.VITE_ACCESS_CODE ?? '';
  return {
    PASSWORD,
    MAX_ATTEMTS,

    /** Counts a press on the invisible spot of the header. The tenth opens the settings. */
    enableDevSettings() {
      presses.current = (presses.current + 1) % PRESSES;
      if (PASSWORD && !presses.current) navigationRef.navigate(ERoute.DEV_SETTINGS);
    },

    closeDevSettings() {
      presses.current = 0;
      navigationRef.goBack();
    },
  };
}
