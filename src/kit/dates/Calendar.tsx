import { lazy, type ReactNode, Suspense, useEffect, useState } from 'react';
import { StyleSheet, Text, View, type ViewProps } from 'react-native';
import { CALENDAR_FORMAT, type DateInput, dateTime } from '~/core/dateTime';
import { loadLater } from '~/core/loadLater';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { ActivityIndicator } from '../primitives/ActivityIndicator';
import { Pressable } from '../primitives/Pressable';
import { type CalendarLook, kitLook } from './look';
import type { WeeksProps } from './Weeks';

const Weeks = lazy(loadLater(() => import('./Weeks')));

const WEEK_HEIGHT = 48;

/** The first day of the week, in every language. */
function mondayBefore(day: DateInput) {
  const date = dateTime(day);
  return date.subtract((date.day() + 6) % 7, 'day');
}

interface DaysProps extends Omit<WeeksProps, 'weeks' | 'look'> {
  /** Shows only the week of `day`, not its month. */
  isWeek?: boolean;
  look?: CalendarLook;
}

/** The days of a month, always in six weeks, or of one week. The calendar's library loads when it is first drawn. */
export function CalendarDays({ isWeek = false, look = kitLook, ...rest }: DaysProps) {
  const monday = mondayBefore(isWeek ? rest.day : dateTime(rest.day).date(1));
  const weeks = Array.from({ length: isWeek ? 1 : 6 }, (_, index) =>
    monday.add(index, 'week').format(CALENDAR_FORMAT),
  );
  return (
    <View
      {...({ dataSet: { columns: 7 } } as object)}
      style={{ height: weeks.length * WEEK_HEIGHT, justifyContent: 'center' }}
    >
      <Suspense fallback={<ActivityIndicator />}>
        <Weeks {...rest} look={look} weeks={weeks} />
      </Suspense>
    </View>
  );
}

interface MonthHeaderProps extends ViewProps {
  day: string;
  /** Gets the same day of the month before or after, or its last day if it is shorter. */
  onMonthChange: (day: string) => void;
  look?: CalendarLook;
  renderArrow: (direction: 'left' | 'right') => ReactNode;
}

/** The name of the shown month between two arrows, above the names of the weekdays. */
export function MonthHeader({ day, onMonthChange, look = kitLook, renderArrow, ...rest }: MonthHeaderProps) {
  // Draws the names again when the language changes.
  useTranslation();
  const month = dateTime(day);
  const monday = mondayBefore(day);
  const arrow = (direction: 'left' | 'right') => {
    const other = month.add(direction === 'left' ? -1 : 1, 'month');
    return (
      <Pressable
        role="button"
        aria-label={other.format('MMMM YYYY')}
        onPress={() => onMonthChange(other.format(CALENDAR_FORMAT))}
      >
        <TouchTarget />
        {renderArrow(direction)}
      </Pressable>
    );
  };
  return (
    <View {...rest}>
      <View style={styles.title}>
        {arrow('left')}
        <Text aria-live="polite" style={look.title}>
          {month.format('MMMM YYYY')}
        </Text>
        {arrow('right')}
      </View>
      <View aria-hidden style={styles.weekdays}>
        {Array.from({ length: 7 }, (_, index) => (
          <Text key={monday.add(index, 'day').day()} style={[look.weekday, styles.weekday]}>
            {monday.add(index, 'day').format('dd')}
          </Text>
        ))}
      </View>
    </View>
  );
}

interface CalendarProps extends Omit<DaysProps, 'isWeek'>, Pick<MonthHeaderProps, 'renderArrow'> {}

/** A month to leaf through. It shows the month of `day` first, and again whenever `day` changes. */
export function Calendar({ day, renderArrow, onDayPress, ...rest }: CalendarProps) {
  const [shown, setShown] = useState(day);
  useEffect(() => setShown(day), [day]);
  return (
    <View>
      <MonthHeader day={shown} look={rest.look} renderArrow={renderArrow} onMonthChange={setShown} />
      <CalendarDays
        {...rest}
        day={shown}
        onDayPress={pressed => {
          setShown(pressed);
          onDayPress(pressed);
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  title: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    height: 48,
    paddingHorizontal: 10,
  },
  weekdays: { flexDirection: 'row', paddingBottom: 4 },
  weekday: { flex: 1, textAlign: 'center' },
});
