/*
 * Shows the agenda calendar twice with the same entries, once with dots on single days and once
 * with marked periods and a footer, then the kit's events. The days are reckoned from the start of
 * the current month when the module loads, so the examples fit whatever month it is. One date
 * format links the section titles with the keys of the marked days.
 */
import { View } from 'react-native';
import { Card, Text } from '~/components';
import { AgendaCalendar } from '~/components/calendar/AgendaCalendar';
import { theme } from '~/components/theme';
import { CALENDAR_FORMAT, dateTime } from '~/core/dateTime';
import { CalendarEvent } from '~/kit';
import { Example } from '../Example';

/**
 * The offset counts from zero: keyOf(3) is the 4th of the month.
 */
const keyOf = (offset: number) => dateTime().startOf('month').add(offset, 'day').format(CALENDAR_FORMAT);
const jobs = ['Pump leaks', 'Check the lift', 'Replace the filter'];
/**
 * Every month has at least 28 days, so no section falls into the next one. The days hold three,
 * two and one jobs in turn, since offset % 3 is where the slice starts, and no day is empty.
 */
const items = Array.from({ length: 28 }, (_, offset) => ({
  title: keyOf(offset),
  data: jobs.slice(offset % 3),
}));
/**
 * The colour doubles as the key, so dots on one day need different colours.
 */
const dot = (color: 'green500' | 'lightBlue500') => ({ key: color, color: theme.colors[color] });
const markedDates = {
  [keyOf(3)]: { dots: [dot('green500')] },
  [keyOf(10)]: { dots: [dot('green500'), dot('lightBlue500')] },
};

const { main, light } = theme.colors;
const inPeriod = { color: light, frameColor: main };
/**
 * The first period runs from the 9th to the 11th, with a day between that has neither flag. The
 * 16th starts and ends a period of its own, so it carries both.
 */
const period = {
  [keyOf(8)]: {
    ...inPeriod,
    startingDay: true,
    dots: [{ key: 'done', color: main, icon: 'check' as const }],
  },
  [keyOf(9)]: inPeriod,
  [keyOf(10)]: { ...inPeriod, endingDay: true, dots: [dot('green500'), dot('lightBlue500')] },
  [keyOf(15)]: { ...inPeriod, startingDay: true, endingDay: true },
};

const list = {
  items,
  renderSectionHeader: (title: string) => <Text type="h7">{dateTime(title).getCalendarDay(true)}</Text>,
  // The title can be the key because no job occurs twice in a day.
  renderItem: ({ item }: { item: string }) => <Card key={item} title={item} style={{ margin: 4 }} />,
};

export default () => (
  <>
    <Example of="A day and its entries">
      <View style={{ height: 600 }}>
        <AgendaCalendar {...list} markedDates={markedDates} />
      </View>
    </Example>
    <Example of="A period, with a footer below the calendar">
      <View style={{ height: 600 }}>
        <AgendaCalendar
          {...list}
          markedDates={period}
          markingType="period"
          maxDate={Date.now()}
          renderFooter={() => <Text style={{ padding: 12 }}>12 hours</Text>}
        />
      </View>
    </Example>
    <Example of="Kit: events">
      <CalendarEvent label="Safety training" tags={['Course']} sublabel="08:00 – 12:00" duration="4 hours" />
      <CalendarEvent
        label="On-call duty for the northern district"
        tags={['On call', 'Night']}
        sublabel="18:00 – 06:00"
        duration="12 hours"
        onPress={() => undefined}
      />
    </Example>
  </>
);
