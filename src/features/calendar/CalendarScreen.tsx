import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { AgendaCalendar } from '~/components/calendar/AgendaCalendar';
import { theme } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import { keepEqualParts } from '~/core/helpers/keepEqualParts';
import { type RootState, store } from '~/core/store';
import { createQueryHook } from '~/hooks/createQueryHook';
import { useToday } from '~/hooks/useToday';
import { useTranslation } from '~/i18n';
import { selectWosaOrders } from '~/models/orders/list/orderList';
import type { RecordOf } from '~/schema';
import { CalendarDayItem } from './CalendarDayItem';
import { type CalendarItem, getAgenda } from './rules/agenda';

/** The nights and days on which the user is on call. They are read again after each sync. */
const useOnCallShifts = createQueryHook({
  query: async (_: string) => ({
    businessObject: 'UserShift',
    selection: 'ShiftTypeId = ?',
    selectionArgs: ['on-call'],
  }),
  transformResponse: (found: Map<string, RecordOf<'UserShift'>>) => [...found.values()],
});

const colours: Record<CalendarItem['type'], string> = {
  EMPTY: theme.colors.white,
  Assignment: theme.colors.green500,
  Event: theme.colors.lightBlue500,
  'on-call': theme.colors.amber500,
};

/** A month of work, events and shifts. The orders are those that the Orders tab lists. */
export function CalendarScreen() {
  const [shown, setShown] = useState(Date.now);
  const assignments = useSelector((state: RootState) => selectWosaOrders(state, false));
  const held = useSelector(({ userEvent }: RootState) => userEvent);
  const events = useMemo(() => Object.values(held), [held]);
  const { data: shifts } = useOnCallShifts('', { isImmediate: true });
  const month = dateTime(shown).format('YYYY-MM');
  // biome-ignore lint/correctness/useExhaustiveDependencies: another day of the same month changes nothing
  const { sections, marks } = useMemo(
    () => getAgenda(shown, { shifts, assignments, events }),
    [month, shifts, assignments, events],
  );
  // Days without changes aren't drawn again.
  const lastDays = useRef(sections);
  const days = keepEqualParts(lastDays.current, sections);
  lastDays.current = days;
  useEffect(() => {
    if (!Object.keys(store.getState().userEvent).length) store.dispatch.userEvent.getUserEvents();
  }, []);

  const markedDates = useMemo(
    () =>
      Object.fromEntries(
        Object.entries(marks).map(([day, types]) => [
          day,
          {
            dots: Array.from(types, key => ({ key, color: colours[key], selectedDotColor: colours[key] })),
          },
        ]),
      ),
    [marks],
  );
  const today = useToday();
  // With the same functions the agenda doesn't draw its days again when another one is chosen.
  const renderHeader = useCallback((day: string) => <DayHeader day={day} isToday={day === today} />, [today]);
  return (
    <View style={styles.screen}>
      <AgendaCalendar
        markedDates={markedDates}
        onDayChange={setShown}
        onMonthChange={setShown}
        items={days}
        renderSectionHeader={renderHeader}
        renderItem={renderItem}
        contentContainerStyle={styles.list}
      />
    </View>
  );
}

const renderItem = ({ item }: { item: CalendarItem }) => <CalendarDayItem item={item} />;

function DayHeader({ day, isToday }: { day: string; isToday: boolean }) {
  // Draws the name again when the language changes.
  useTranslation();
  return (
    <View style={[styles.day, isToday && styles.today]}>
      <Text type="body2" role="heading" color={isToday ? 'main' : 'black'}>
        {dateTime(day).getCalendarDay(true)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { paddingBottom: 40 },
  day: { paddingHorizontal: 14, paddingVertical: 8, backgroundColor: theme.colors.white },
  today: { backgroundColor: `${theme.colors.main}50` },
});
