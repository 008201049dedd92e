/*
 * Draws one entry of the calendar's agenda, choosing by the entry's type between a line of text,
 * an order card and an event card. The times come ready from the agenda, and here they are only
 * put into the user's formats. An order is passed on by its assignment's id alone, while events
 * and shifts carry their whole record.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { OrderCard } from '~/components/OrderCard/OrderCard';
import { dateTime } from '~/core/dateTime';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { CalendarEvent } from '~/kit';
import { openOrderBeside } from '~/models/orders/openOrderBeside';
import { selectUserEventType } from '~/models/types/userEventType';
import { useNavigation } from '~/routing/useNavigation';
import type { CalendarItem } from './rules/agenda';

/**
 * Rounds to whole hours, so 90 minutes show as 2h and 20 minutes as 0h. A missing duration also
 * shows as 0h.
 */
const toHours = (minutes = 0) => `${Math.round(minutes / 60)}h`;

/** An entry in the calendar. Only orders can be opened. */
export function CalendarDayItem({ item }: { item: CalendarItem }) {
  const { t } = useTranslation('screens:Calendar');
  switch (item.type) {
    case 'EMPTY':
      return (
        <Text type="body2" color="grey700" style={styles.empty}>
          {t('empty')}
        </Text>
      );
    case 'Assignment':
      return <AssignmentItem assignmentId={item.assignmentId} />;
    case 'Event':
      return <EventItem {...item} />;
    // Only 'on-call' is left here, which is why `item.shift` and `item.start` can be read without
    // a check.
    default:
      return (
        <View style={styles.item}>
          <CalendarEvent
            label={t('on-call')}
            tags={[t('on-call')]}
            duration={toHours(item.shift.Duration)}
            sublabel={dateTime(item.start).format('DD MMMM, YYYY')}
          />
        </View>
      );
  }
}

function AssignmentItem({ assignmentId }: { assignmentId: string }) {
  const navigation = useNavigation();
  return (
    <View style={styles.item}>
      <OrderCard
        assignmentId={assignmentId}
        disableActions
        disableAdditionalInformation
        onPress={() => openOrderBeside(navigation, assignmentId)}
      />
    </View>
  );
}

function EventItem({ event, start, end }: Extract<CalendarItem, { type: 'Event' }>) {
  // The office can change the format of the times.
  useSelector(({ app }: RootState) => app.user.Settings);
  const type = useSelector((state: RootState) => selectUserEventType(state, event.UserEventTypeId));
  const title = getTranslationByDescription(type.Title);
  // Both are shown as times of day only. An event that goes on past midnight therefore shows the
  // date of its start alone, as in 22:00 to 06:00.
  const [from, to] = [start, end].map(time => dateTime(time).toTimeFormat());
  return (
    <View style={styles.item}>
      <CalendarEvent
        label={event.Comment}
        tags={title ? [title] : []}
        duration={toHours(event.Duration)}
        sublabel={`${dateTime(start).format('DD MMMM, YYYY')}, ${from} - ${to}`}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  item: { paddingHorizontal: 10, paddingVertical: 5 },
  empty: { paddingHorizontal: 14, paddingVertical: 12 },
});
