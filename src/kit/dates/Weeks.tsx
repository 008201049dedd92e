/*
 * Draws the given weeks one below the other through the library's Week, with Day as the cell. The
 * library creates the cells, so Weeks can't hand them props itself: everything but the list of
 * weeks reaches Day through the Shared context. Day then looks up its own mark, compares itself
 * with the limits and the shown month, and reports a press with its date string. Dates are
 * compared as text throughout, which is right only for zero-padded strings such as "2026-03-05".
 */
import { createContext, use } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Week from 'react-native-calendars/src/expandableCalendar/week';
import { dateTime } from '~/core/dateTime';
import { Choice } from '../inputs/Choice';
import { Icon } from '../primitives/Icon';
import type { CalendarLook, DayMark, Dot, MarkedDates } from './look';

export interface WeeksProps {
  /** A day of each week to draw. */
  weeks: string[];
  look: CalendarLook;
  /** The day whose month is shown: days of other months are lighter. */
  day: string;
  /** The first and the last day that can be pressed. */
  minDay?: string;
  /**
   * Both limits are themselves pressable, since a day is out only when it sorts before minDay or
   * after maxDay.
   */
  maxDay?: string;
  disabled?: boolean;
  markedDates?: MarkedDates;
  onDayPress: (day: string) => void;
}

/**
 * Undefined outside Weeks, in which case Day draws nothing.
 */
const Shared = createContext<Omit<WeeksProps, 'weeks'> | undefined>(undefined);

/**
 * The weeks of a calendar, one below the other. The library draws single weeks, since its months have seven weeks when
 * they begin on a Sunday.
 */
export default function Weeks({ weeks, ...shared }: WeeksProps) {
  // The week string is the key, so the same string must not occur twice. The rest object is new on
  // each render, so the cells that read the context render again whenever Weeks does. A firstDay
  // of 1 is Monday.
  return (
    <Shared value={shared}>
      {weeks.map(week => (
        <Week key={week} current={week} firstDay={1} dayComponent={Day} style={styles.week} />
      ))}
    </Shared>
  );
}

function Day({ date }: { date?: { dateString: string } }) {
  const shared = use(Shared);
  if (!shared || !date) return null;
  // Without an upper limit, "9999" stands in: "2026-03-10" sorts before it, so the day stays
  // pressable.
  const { look, day: shown, minDay = '', maxDay = '9999', disabled, markedDates, onDayPress } = shared;
  const day = date.dateString;
  const marking: DayMark = markedDates?.[day] ?? {};
  const time = dateTime(day);
  const isOut = day < minDay || day > maxDay;
  const { selected, startingDay, endingDay, color = 'transparent', frameColor = 'transparent' } = marking;
  // Reads the marking itself and not the defaulted colours above, as "transparent" is truthy and
  // would put unmarked days into a period. A selected day keeps the round shape even if it has a
  // colour.
  const isInPeriod = Boolean(marking.color || marking.frameColor) && !selected;
  const ownColor = selected ? marking.selectedTextColor : marking.textColor;
  // The first match wins: out of the limits, then today, then another month. The month is the
  // first seven letters, so "2026-04-01" differs from a shown "2026-03-31". A text colour from the
  // marking goes before all of these.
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
          isInPeriod ? styles.period : styles.single,
          isInPeriod && startingDay && styles.start,
          isInPeriod && endingDay && styles.end,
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

const Mark = ({ icon, color }: Omit<Dot, 'key'>) =>
  icon ? (
    <Icon name={icon} size={10} style={{ color }} />
  ) : (
    <View style={[styles.dot, { backgroundColor: color }]} />
  );

/**
 * A radius of 19 is half the height of 38, which makes a single day a circle and rounds the ends
 * of a period. The period style drops the side borders so that neighbouring days join; start and
 * end put one back, so they must come after it in the style array.
 */
const styles = StyleSheet.create({
  week: { marginTop: 0, marginBottom: 0, paddingLeft: 0, paddingRight: 0 },
  day: { alignSelf: 'stretch', height: 48 },
  ground: { alignItems: 'center', justifyContent: 'center', height: 38, borderWidth: 1 },
  single: { alignSelf: 'center', width: 38, borderRadius: 19 },
  period: { borderLeftWidth: 0, borderRightWidth: 0 },
  start: { marginLeft: 4, borderLeftWidth: 1, borderTopLeftRadius: 19, borderBottomLeftRadius: 19 },
  end: { marginRight: 4, borderRightWidth: 1, borderTopRightRadius: 19, borderBottomRightRadius: 19 },
  dots: { position: 'absolute', bottom: 1, flexDirection: 'row', alignItems: 'flex-end', gap: 2 },
  dot: { width: 4, height: 4, borderRadius: 2, marginBottom: 2 },
});
