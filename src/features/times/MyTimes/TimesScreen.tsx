/*
 * Shows the booked times under a calendar and leads to the form that edits them.
 * `useDateManagement` holds the chosen days and has the model load their times. The selectors then
 * hand these back as sections, one for each day. Pressing a card or the plus button goes through
 * `open`. If times need approval, a bar at the bottom releases them, but only once nothing stands
 * in the way.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FLOAT_ROOM, FloatButton, Text } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { AgendaCalendar } from '~/components/calendar/AgendaCalendar';
import { testIds } from '~/components/testIds';
import { dateTime } from '~/core/dateTime';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { setSelection } from '~/models/orders/selection';
import { selectTypes } from '~/models/types/activityTypes';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, TimeConfirmationStatus } from '~/schema';
import {
  selectCanRelease,
  selectIsTimeApprovalEnabled,
  selectOverlappingTimes,
  selectTimes,
  selectTimesSections,
} from '../models/times';
import { TimeItem } from './TimeItem';
import { TimesTotalsFooter } from './TimesTotalsFooter';
import { useDateManagement } from './useDateManagement';

/** "My times": what the user has booked, day by day, to be corrected, completed and handed in for approval. */
export function TimesScreen() {
  const { t } = useTranslation('screens:Times');
  const { jumpOnStack } = useNavigation();
  const { today, isTodayChosen, markedDates, setMonth, toggleDay } = useDateManagement();
  const sections = useSelector(selectTimesSections);
  const needsApproval = useSelector(selectIsTimeApprovalEnabled);
  // The selector is a constant declared further down. That works because the component runs only
  // after the whole module has been evaluated.
  const isReleasable = useSelector(selectIsReleasable);
  const isReleasing = useSelector(({ loading }: RootState) => loading.effects.times.releaseTimes);
  // Comparing the length inside the selector yields a boolean, so a new list with the same outcome
  // causes no new render.
  const canAdd = useSelector((state: RootState) => selectTypes(state, undefined, 'CUSTOM').length > 0);
  const isFutureEnabled = useSelector(selectIsFutureEnabled);

  // With an id the form opens that time. Without one it gets a moment early on the current day,
  // whichever days are chosen on the calendar. The selection has to be cleared before the jump, so
  // that the form already starts without it.
  function open(timeId?: string) {
    // If the time of an ended order was booked from here, that order is still selected. The form would offer its tasks.
    setSelection();
    jumpOnStack(
      ERoute.TIME_CONFIRMATION_EDIT_FORM,
      timeId ? { timeId } : { date: dateTime().hour(2).valueOf() },
    );
  }
  // An undefined `maxDate` lifts the limit, so days after today can be chosen as soon as one
  // activity allows it. The key of each section travels as `title` and comes back as `day` in the
  // section header, where it is formatted.
  return (
    <View style={styles.screen}>
      <View style={styles.screen}>
        <AgendaCalendar
          markingType="period"
          markedDates={markedDates}
          followsToday={isTodayChosen}
          maxDate={isFutureEnabled ? undefined : today}
          onDayChange={toggleDay}
          onMonthChange={setMonth}
          renderFooter={() => <TimesTotalsFooter />}
          items={sections.map(({ key, data }) => ({ title: key, data }))}
          renderSectionHeader={day => (
            <Text type="body2" role="heading" color="grey700" style={styles.day}>
              {dateTime(day).format('D/M/YY')}
            </Text>
          )}
          renderItem={({ item, index }) => (
            <TimeItem
              key={item.TimeConfirmationId}
              time={item}
              index={index}
              onPress={() => open(item.TimeConfirmationId)}
            />
          )}
          contentContainerStyle={styles.list}
        />
        {canAdd && <FloatButton icon="plus" testID={testIds.myTimes.plusButton} onPress={() => open()} />}
      </View>
      {needsApproval && (
        <ActionFooter
          submitLabel={t('release')}
          acceptTestId={testIds.myTimes.releaseButton}
          isSubmitDisabled={!isReleasable}
          loading={isReleasing}
          onSubmit={() => store.dispatch.times.releaseTimes()}
        />
      )}
    </View>
  );
}

/** Overlapping and rejected times have to be corrected first. */
const selectIsReleasable = (state: RootState) =>
  selectCanRelease(state) &&
  !Object.keys(selectOverlappingTimes(state)).length &&
  !selectTimes(state).some(({ ChangeControl }) => ChangeControl?.Status === TimeConfirmationStatus.REJECTED);

/** Whether any activity can be booked in advance. */
const selectIsFutureEnabled = ({ activityTypes }: RootState) =>
  Object.values(activityTypes).some(({ IsFutureEnabled }) => IsFutureEnabled);

/**
 * The bottom padding of the list leaves room for the floating button, which would otherwise cover
 * the last card.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  day: { paddingHorizontal: 14, paddingVertical: 8 },
  list: { paddingBottom: FLOAT_ROOM },
});
