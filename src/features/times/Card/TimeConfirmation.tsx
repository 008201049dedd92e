/*
 * Sums up the booked minutes of the order in a card. The sections of people and those of tools
 * come from the same selector; the people's are split into today and total, the tools' are shown
 * as one sum. Rows without minutes are left out, so an order without times shows only the card's
 * title. The card also carries the check that can demand a time, and a press leads to the list.
 */
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Item, Text } from '~/components';
import { CheckedCard } from '~/components/checks/CheckedCard';
import { CardSkeleton } from '~/components/Skeleton';
import { dateTime } from '~/core/dateTime';
import type { RootState } from '~/core/store';
import { useToday } from '~/hooks/useToday';
import { useTranslation } from '~/i18n';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { selectTimeConfirmationsSections } from '../models/timeConfirmations';
import { timeEntryCheck } from './timeEntryCheck';

/** How much time has been booked on the order, today and in all. A press lists it. */
export function TimeConfirmation() {
  const { t } = useTranslation();
  const { jumpOnStack } = useNavigation();
  const day = useToday();
  const isOpen = useCurrentRoute(ERoute.TIME_CONFIRMATION_LIST);
  // The skeleton only stands in while nothing is stored for the selected assignment. A later
  // reload keeps the known figures on screen instead of flashing.
  const isLoading = useSelector(
    ({ loading, timeConfirmations, workOrderSchedulingAssignment }: RootState) =>
      loading.effects.timeConfirmations.getTimeConfirmations &&
      !timeConfirmations.data[workOrderSchedulingAssignment.selectedId],
  );
  const days = useSelector((state: RootState) => selectTimeConfirmationsSections(state, false));
  const toolDays = useSelector((state: RootState) => selectTimeConfirmationsSections(state, true));
  // This return has to stay below all hooks, since React needs the same hooks in the same order on
  // every render.
  if (isLoading) return <CardSkeleton />;

  // Sections are keyed by day in the same form that useToday returns. Without a section for today
  // the sum is 0, and the row disappears.
  const today = days.find(({ key }) => key === day)?.total ?? 0;
  const total = sum(days);
  // A total that equals today's sum would repeat it, so it is set to 0 and filtered out below.
  // With 40 minutes today and none before, only "Today" is shown; with 30 more from yesterday,
  // "Total" shows 70.
  const rows = [
    { title: 'Today', minutes: today },
    { title: 'Total', minutes: total === today ? 0 : total },
    { title: t('commons:tools'), minutes: sum(toolDays) },
  ];
  return (
    <CheckedCard
      check={timeEntryCheck}
      error={t('cards:validation.error.timeConfirmation')}
      title={t('cards:times.title')}
      icon="clipboard-clock"
      focused={isOpen}
      dir="column"
      onPress={() => jumpOnStack(ERoute.TIME_CONFIRMATION_LIST)}
    >
      {rows
        .filter(({ minutes }) => minutes)
        .map(({ title, minutes }, place) => (
          <Item
            key={place.toString()}
            right={<Text type="body2">{dateTime(minutes).getTotalDuration()}</Text>}
            style={styles.row}
          >
            {title}
          </Item>
        ))}
    </CheckedCard>
  );
}

const styles = StyleSheet.create({ row: { paddingHorizontal: 0 } });

const sum = (days: { total: number }[]) => days.reduce((minutes, { total }) => minutes + total, 0);
