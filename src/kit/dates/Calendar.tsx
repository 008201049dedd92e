import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, Text, View, type ViewProps } from 'react-native';
import { CALENDAR_FORMAT, type DateInput, dateTime } from '~/core/dateTime';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { Pressable } from '../primitives/Pressable';
import { Day, type DayProps } from './Day';
import { type CalendarLook, kitLook } from './look';

/** The days of the week that contains `day`. It begins on Monday, whatever the language. */
function weekOf(day: DateInput) {
  const date = dateTime(day);
  const monday = date.subtract((date.day() + 6) % 7, 'day');
  return Array.from({ length: 7 }, (_, index) => monday.add(index, 'day'));
}

interface DaysProps extends Omit<DayProps, 'shown' | 'look'> {
  /** Shows only the week of `day`, not its month. */
  isWeek?: boolean;
  look?: CalendarLook;
}

/** The days of the month of `day`, always in six weeks, or of its week. */
export function CalendarDays({ isWeek = false, day, look = kitLook, ...rest }: DaysProps) {
  const first = isWeek ? dateTime(day) : dateTime(day).date(1);
  const weeks = Array.from({ length: isWeek ? 1 : 6 }, (_, index) =>
    weekOf(first.add(index, 'week')).map(date => date.format(CALENDAR_FORMAT)),
  );
  return (
    <View dataSet={{ columns: 7 }}>
      {weeks.map(days => (
        <View key={days[0]} style={styles.week}>
          {days.map(date => (
            <Day {...rest} key={date} day={date} look={look} shown={day} />
          ))}
        </View>
      ))}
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
        {weekOf(day).map(date => (
          <Text key={date.day()} style={[look.weekday, styles.weekday]}>
            {date.format('dd')}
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
  week: { flexDirection: 'row' },
  weekdays: { flexDirection: 'row', paddingBottom: 4 },
  weekday: { flex: 1, textAlign: 'center' },
});
