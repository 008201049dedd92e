/*
 * Lists the times of people or of tools, grouped by day, with a sum for each day and one for the
 * whole period. The chosen tab decides which sections are selected, and it is handed to the form
 * together with the id of the pressed booking. As a step before finishing an order, the screen
 * also gets a footer that goes on through the callback of its route.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FLOAT_ROOM, FloatButton, Row, Text } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { dateTime } from '~/core/dateTime';
import type { RootState } from '~/core/store';
import { useToday } from '~/hooks/useToday';
import { useTranslation } from '~/i18n';
import { SegmentedControl } from '~/kit';
import { isOn } from '~/models/settings/workOrderSettings';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { selectTimeConfirmationsSections } from '../models/timeConfirmations';
import { TimeCard } from './TimeCard';

/** An order's times by day. It is also shown before an order is finished, so that the user can check them. */
export function TimeConfirmationListScreen() {
  const { t } = useTranslation('commons');
  // The two flags are independent: isFinal adds the footer, while isLocked only takes away the
  // button for a new time. The cards can still be pressed in a locked list.
  const { isFinal = false, isLocked = false, callback } = useRouteParams(ERoute.TIME_CONFIRMATION_LIST);
  const { openBeside } = useNavigation();
  // 0 stands for people and 1 for tools. This has to match the order of the items in the control
  // below, as the selector compares with 1 and the form receives the same index.
  const [tabIndex, setTabIndex] = useState(0);
  const hasTools = useSelector((state: RootState) => isOn(state, 'CaptureTools.IsVisible'));
  // This governs adding only. Opening an existing booking doesn't depend on it here.
  const isEditable = useSelector((state: RootState) => isOn(state, 'TimeConfirmation.IsEditable'));
  const selectedId = useSelector(({ timeConfirmations }: RootState) => timeConfirmations.selectedId);
  const days = useSelector((state: RootState) => selectTimeConfirmationsSections(state, tabIndex === 1));
  // The sections start with the latest day, so the first element is the end of the period. Without
  // any times both are undefined, and the line with the period and its sum is left out.
  const [last, first] = [days[0], days.at(-1)];
  // Covers the sections of the current tab only, so people's and tools' minutes are never added
  // together here.
  const total = days.reduce((sum, day) => sum + day.total, 0);
  // The title of a day can be "Today".
  useToday();

  // Without an id the form opens for a new time, as the plus button does. The tab goes along so
  // that the form can start with the same kind of booking.
  const open = (timeId?: string) => openBeside(ERoute.TIME_CONFIRMATION_FORM, { timeId, tabIndex, hasTools });

  return (
    <View style={styles.screen}>
      <View style={styles.screen}>
        <ScrollView contentContainerStyle={styles.list}>
          {hasTools && (
            <SegmentedControl
              items={[
                { key: 'user', title: t('user') },
                { key: 'tool', title: t('tool') },
              ]}
              index={tabIndex}
              onChange={setTabIndex}
            />
          )}
          {first && last && <Total title={`${first.title} - ${last.title}`} minutes={total} />}
          {days.map(({ key, total, data }) => (
            <View key={key} style={styles.day}>
              <Total title={dateTime(key).getCalendarDay()} minutes={total} />
              {data.map(time => (
                <TimeCard
                  key={time.TimeConfirmationId}
                  time={time}
                  focused={time.TimeConfirmationId === selectedId}
                  onPress={() => open(time.TimeConfirmationId)}
                />
              ))}
            </View>
          ))}
        </ScrollView>
        {!isLocked && isEditable && <FloatButton icon="plus" onPress={() => open()} />}
      </View>
      {isFinal && <ActionFooter submitLabel={t('continue')} onSubmit={() => callback?.()} />}
    </View>
  );
}

/**
 * Serves both the whole period and the single days, which keeps their sums aligned at the right
 * edge.
 */
const Total = ({ title, minutes }: { title: string; minutes: number }) => (
  <Row justify="space-between" style={styles.total}>
    <Text type="body2">{title}</Text>
    <Text type="body2" style={styles.minutes}>
      {dateTime(minutes).getTotalDuration()}
    </Text>
  </Row>
);

/**
 * The bottom padding of the list leaves space for the floating button, which would otherwise cover
 * the last card.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { gap: 16, padding: 10, paddingBottom: FLOAT_ROOM },
  day: { gap: 8 },
  total: { gap: 10, paddingHorizontal: 10 },
  /** Stays on one line when texts are large. The days beside it have more room. */
  minutes: { flexShrink: 0 },
});
