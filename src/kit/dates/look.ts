import type { TextStyle } from 'react-native';
import type { IconName } from '~/headless/Glyph';
import { colors } from '../theme';

export interface Dot {
  key: string;
  color: string;
  /** The colour on a selected day. */
  selectedDotColor?: string;
  /** Drawn in place of the dot. */
  icon?: IconName;
}

/** How one day is marked: as `selected`, as part of a period, with dots. */
export interface DayMark {
  selected?: boolean;
  selectedColor?: string;
  selectedTextColor?: string;
  /** The day can't be pressed. */
  disableTouchEvent?: boolean;
  /** The first and the last day of a period. The days between have neither flag, but a `color`. */
  startingDay?: boolean;
  endingDay?: boolean;
  /** The ground of a day in a period. */
  color?: string;
  textColor?: string;
  /** The colour of a line around the selected day or the whole period. */
  frameColor?: string;
  dots?: Dot[];
}

/** Marks by day, such as "2026-03-31". */
export type MarkedDates = Record<string, DayMark>;

/** The colours and texts of a calendar. Each set of components has its own. */
export interface CalendarLook {
  day: TextStyle;
  todayColor: string;
  /** Days of the months before and after. */
  otherMonthColor: string;
  disabledColor: string;
  title: TextStyle;
  weekday: TextStyle;
}

export const kitLook: CalendarLook = {
  day: { fontSize: 16, fontWeight: '300', color: colors.grey600 },
  todayColor: colors.primary,
  otherMonthColor: colors.grey500,
  disabledColor: colors.grey300,
  title: { fontSize: 16, fontWeight: '700', color: colors.grey600 },
  weekday: { fontSize: 16, fontWeight: '300', color: colors.grey600 },
};
