/*
 * Draws one cell of the calendar from its date and the mark that `markedDates` holds for it. The
 * mark decides between a circle for a single day and a piece of a band for a period, and its
 * colours win over those that follow from the date. Days are compared as texts, so they need the
 * year first and fixed widths: "2024-05-09" comes before "2024-05-10".
 */
import { StyleSheet, Text, View } from 'react-native';
import { dateTime } from '~/core/dateTime';
import { ownColour } from '~/headless/ownColour';
import { Choice } from '../inputs/Choice';
import { Icon } from '../primitives/Icon';
import type { CalendarLook, DayMark, Dot, MarkedDates } from './look';

export interface DayProps {
  day: string;
  look: CalendarLook;
  /** A day of the month that is shown: days of other months are lighter. */
  shown: string;
  /** The first and the last day that can be pressed. */
  minDay?: string;
  maxDay?: string;
  disabled?: boolean;
  /**
   * Looked up by the very text of `day`, so its keys must have the same format.
   */
  markedDates?: MarkedDates;
  onDayPress: (day: string) => void;
}

/** One day of a calendar. */
export function Day(props: DayProps) {
  const { day, look, shown, minDay = '', maxDay = '9999', disabled, markedDates, onDayPress } = props;
  const marking: DayMark = markedDates?.[day] ?? {};
  const time = dateTime(day);
  const isOut = day < minDay || day > maxDay;
  const { selected, startingDay, endingDay, color = 'transparent', frameColor = 'transparent' } = marking;
  // Reads the colours from `marking`, because the variables above fall back to "transparent" and
  // would count as set for every day.
  const isInPeriod = Boolean(marking.color || marking.frameColor) && !selected;
  // A period of one day is its own start and end, and gets the circle too.
  const isSingle = !isInPeriod || (startingDay && endingDay);
  // A selected day without `selectedTextColor` falls back to the plain colour, not to `textColor`.
  const ownColor = selected ? marking.selectedTextColor : marking.textColor;
  // The first match wins: a day out of the limits looks disabled even if it is today. The first
  // seven characters are year and month, so with "2024-05-15" shown, "2024-06-01" gets the colour
  // of another month.
  const plainColor = isOut
    ? look.disabledColor
    : time.isToday()
      ? look.todayColor
      : day.slice(0, 7) !== shown.slice(0, 7)
        ? look.otherMonthColor
        : look.day.color;
  return (
    <Choice
      role="button"
      aria-label={time.format('dddd, D MMMM YYYY')}
      aria-pressed={selected || isInPeriod}
      aria-current={time.isToday() ? 'date' : undefined}
      disabled={isOut || disabled}
      onPress={() => {
        // Were it disabled, the day would lose the keyboard focus with the press that selects it.
        if (!marking.disableTouchEvent) onDayPress(day);
      }}
      style={styles.day}
    >
      <View
        style={[
          styles.ground,
          { backgroundColor: selected ? marking.selectedColor : color, borderColor: frameColor },
          isSingle ? styles.single : [styles.period, startingDay && styles.start, endingDay && styles.end],
        ]}
      >
        <Text style={[look.day, { color: ownColor ?? plainColor }]}>{time.date()}</Text>
        <View style={styles.dots}>
          {marking.dots?.map(({ key, icon, color, selectedDotColor }) => (
            <Mark key={key} icon={icon} color={(selected && selectedDotColor) || color} />
          ))}
        </View>
      </View>
    </Choice>
  );
}

/**
 * `key` is left out because React keeps it for itself and doesn't pass it on as a prop.
 */
const Mark = ({ icon, color }: Omit<Dot, 'key'>) =>
  icon ? (
    <Icon name={icon} size={10} style={{ color }} />
  ) : (
    <View {...ownColour} style={[styles.dot, { backgroundColor: color }]} />
  );

/**
 * The radius of 19 is half of the height of 38, which makes a circle of `single` and round ends of
 * `start` and `end`. The dots are positioned absolutely so that they don't push the number out of
 * the middle.
 */
const styles = StyleSheet.create({
  day: { flex: 1, height: 48 },
  ground: { alignItems: 'center', justifyContent: 'center', height: 38, borderWidth: 1 },
  single: { alignSelf: 'center', width: 38, borderRadius: 19 },
  period: { borderLeftWidth: 0, borderRightWidth: 0 },
  start: { marginLeft: 4, borderLeftWidth: 1, borderTopLeftRadius: 19, borderBottomLeftRadius: 19 },
  end: { marginRight: 4, borderRightWidth: 1, borderTopRightRadius: 19, borderBottomRightRadius: 19 },
  dots: { position: 'absolute', bottom: 1, flexDirection: 'row', alignItems: 'flex-end', gap: 2 },
  dot: { width: 4, height: 4, borderRadius: 2, marginBottom: 2 },
});
