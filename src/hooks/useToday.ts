import { useSyncExternalStore } from 'react';
import { CALENDAR_FORMAT, dateTime } from '~/core/dateTime';
import { watchAppState } from '~/device/appState';

/** A timer that waits for midnight would be late after the device has slept, or its time zone has changed. */
function watchClock(look: () => void) {
  const timer = setInterval(look, 30_000);
  const stop = watchAppState(look);
  return () => {
    clearInterval(timer);
    stop();
  };
}

const getToday = () => dateTime().format(CALENDAR_FORMAT);

/** The key of the present day, such as "2026-03-31". The component is drawn again only when another day has begun. */
export const useToday = () => useSyncExternalStore(watchClock, getToday);
