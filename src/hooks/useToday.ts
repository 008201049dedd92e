import { useSyncExternalStore } from 'react';
import { CALENDAR_FORMAT, dateTime } from '~/core/dateTime';
import { watchClock } from './watchClock';

/** A timer that waits for midnight would be late after the device has slept, or its time zone has changed. */
const watch = (look: () => void) => watchClock(look, 30_000);

const getToday = () => dateTime().format(CALENDAR_FORMAT);

/** The key of the present day, such as "2026-03-31". The component is drawn again only when another day has begun. */
export const useToday = () => useSyncExternalStore(watch, getToday);
