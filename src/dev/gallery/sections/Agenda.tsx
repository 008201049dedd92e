import { View } from 'react-native';
import { Card, Text } from '~/components';
import { AgendaCalendar } from '~/components/calendar/AgendaCalendar';
import { theme } from '~/components/theme';
import { CALENDAR_FORMAT, dateTime } from '~/core/dateTime';

const keyOf = (offset: number) => dateTime().startOf('month').add(offset, 'day').format(CALENDAR_FORMAT);
const jobs = ['Pump leaks', 'Check the lift', 'Replace the filter'];
const items = Array.from({ length: 28 }, (_, offset) => ({
  title: keyOf(offset),
  data: jobs.slice(offset % 3),
}));
const dot = (color: 'green500' | 'lightBlue500') => ({ key: color, color: theme.colors[color] });
const markedDates = {
  [keyOf(3)]: { dots: [dot('green500')] },
  [keyOf(10)]: { dots: [dot('green500'), dot('lightBlue500')] },
};

export default () => (
  <View style={{ height: 600 }}>
    <AgendaCalendar
      items={items}
      markedDates={markedDates}
      renderSectionHeader={title => <Text type="h7">{dateTime(title).getCalendarDay(true)}</Text>}
      renderItem={({ item }) => <Card key={item} title={item} style={{ margin: 4 }} />}
    />
  </View>
);
