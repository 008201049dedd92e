import { CalendarScreen } from './CalendarScreen';

/** The screens of this feature, by their routes. */
export const calendarScreens = { CALENDAR: CalendarScreen };
