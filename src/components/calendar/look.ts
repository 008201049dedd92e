import type { CalendarLook } from '~/kit/dates/look';
import { theme } from '../theme';

const { colors, typography } = theme;

/** The calendar in the colours and texts of the app's own components. */
export const appLook: CalendarLook = {
  day: { ...typography.body2, color: colors.black },
  todayColor: colors.main,
  otherMonthColor: colors.secondary,
  disabledColor: colors.grey300,
  title: { ...typography.h6, color: colors.black60 },
  weekday: { ...typography.label, color: colors.secondary },
};
