import { useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, type View } from 'react-native';
import { CALENDAR_FORMAT, type DateInput, dateTime } from '~/core/dateTime';
import { useCovered } from '~/device/focus/dialogFocus';
import { useIsPictured } from '~/hooks/useIsPictured';
import { useToday } from '~/hooks/useToday';
import { CalendarDays, MonthHeader } from '~/kit/dates/Calendar';
import type { MarkedDates } from '~/kit/dates/look';
import { Icon } from '../Icon';
import { setTestID, testIds } from '../testIds';
import { theme } from '../theme';
import { AgendaList, type AgendaListProps } from './AgendaList';
import { CollapsibleSheet, type Opening } from './CollapsibleSheet';
import { appLook } from './look';

interface Props<Item> extends AgendaListProps<Item> {
  markedDates?: MarkedDates;
  /** With "period" only the caller's marks tell which days are chosen. */
  markingType?: 'multi-dot' | 'period';
  /** Whether a calendar that shows the present day goes on to the next one at midnight. It does unless told otherwise. */
  followsToday?: boolean;
  /** The last day that can be pressed. */
  maxDate?: DateInput;
  /** Called with the midnight at which the pressed day begins. */
  onDayChange?: (date: number) => void;
  /** The same for a day that wasn't pressed: an arrow beside the month leads to it, or it has just begun. */
  onMonthChange?: (date: number) => void;
  /** Drawn between the calendar and the list. */
  renderFooter?: () => React.ReactNode;
}

/** A week that opens into a month, above a list of entries by day. The calendar keeps the selected day itself. */
export function AgendaCalendar<Item>({ onDayChange, onMonthChange, renderFooter, ...props }: Props<Item>) {
  const { markedDates = {}, markingType = 'multi-dot', followsToday = true, maxDate, ...list } = props;
  const today = useToday();
  const [day, setDay] = useState(today);
  const select = (report?: (date: number) => void) => (selected: string) => {
    setDay(selected);
    report?.(dateTime(selected).valueOf());
  };
  const lastToday = useRef(today);
  useEffect(() => {
    const before = lastToday.current;
    lastToday.current = today;
    // The user may be looking at another day.
    if (today === before || day !== before || !followsToday) return;
    setDay(today);
    onMonthChange?.(dateTime(today).valueOf());
  }, [today, day, followsToday, onMonthChange]);
  const selected = { ...markedDates, [day]: { ...markedDates[day], ...selectedMark } };
  const days = {
    day,
    look: appLook,
    markedDates: markingType === 'period' ? markedDates : selected,
    maxDay: maxDate === undefined ? undefined : dateTime(maxDate).format(CALENDAR_FORMAT),
    onDayPress: select(onDayChange),
  };
  return (
    <CollapsibleSheet
      height={{ closed: 150, open: 240 }}
      renderFooter={renderFooter}
      renderComponent={opening => (
        <>
          <MonthHeader
            {...setTestID(testIds.calendar.header)}
            day={day}
            look={appLook}
            onMonthChange={select(onMonthChange)}
            renderArrow={direction => <Icon name={`chevron-${direction}`} size={24} />}
            style={styles.header}
          />
          <Week {...opening}>
            <CalendarDays {...days} isWeek />
          </Week>
          <Month {...opening}>
            <CalendarDays {...days} />
          </Month>
        </>
      )}
    >
      <AgendaList {...list} day={day} />
    </CollapsibleSheet>
  );
}

type Part = Opening & { children: React.ReactNode };

/** Disappears as soon as the sheet begins to open. */
function Week({ progress, isOpen, children }: Part) {
  const ref = useRef<View>(null);
  useCovered(ref, isOpen);
  const opacity = progress.interpolate({
    inputRange: [0, 0.2],
    outputRange: [1, 0],
    extrapolate: 'clamp',
  });
  return (
    <Animated.View
      {...setTestID(testIds.calendar.weak)}
      ref={ref}
      style={[styles.week, { opacity, pointerEvents: isOpen ? 'none' : 'auto' }]}
    >
      {children}
    </Animated.View>
  );
}

/** Nobody sees it before the sheet opens, so it is drawn after the first picture of the screen. */
function Month({ progress, isOpen, children }: Part) {
  const ref = useRef<View>(null);
  const isDrawn = useIsPictured();
  useCovered(ref, !isOpen);
  const top = progress.interpolate({ inputRange: [0, 1], outputRange: [-340, 70] });
  return (
    <Animated.View
      {...setTestID(testIds.calendar.days)}
      ref={ref}
      style={[styles.month, { opacity: progress, top }]}
    >
      {isDrawn && children}
    </Animated.View>
  );
}

const { colors } = theme;

const selectedMark = {
  selected: true,
  selectedColor: colors.light,
  selectedTextColor: colors.black,
  frameColor: colors.main,
};

const styles = StyleSheet.create({
  header: { zIndex: 2, paddingHorizontal: 12, backgroundColor: colors.white },
  week: { position: 'absolute', top: 90, left: 0, right: 0, zIndex: 1, paddingHorizontal: 12 },
  month: { position: 'absolute', left: 0, right: 0, paddingHorizontal: 12 },
});
