/*
 * Shows one order as a column of cards: the order itself, its description, its tasks and a link to
 * its assignments. Two sources feed it. The list item gives the first two cards, and the details
 * from `useBacklogDetails` give the tasks and assignments. Until there are details, a spinner or a
 * failure takes the place of the whole column.
 */
import { useEffect } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { DescriptionCard } from '~/components/cards/DescriptionCard';
import { LoadFailure } from '~/components/LoadFailure';
import { Spinner } from '~/components/Spinner';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, MobileStatuses } from '~/schema';
import { TeamBacklogCard } from '../List/TeamBacklogCard';
import { selectCurrentBacklog } from '../models/teamBacklog';
import { byNumber } from '../tasks';
import { BacklogTaskRow } from './BacklogTaskRow';
import { useBacklogDetails } from './useBacklogDetails';

/** An order of the backlog. While it is open, it is marked in the list. */
export function TeamBacklogDetailsScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { orderId } = useRouteParams(ERoute.TEAM_BACKLOG_DETAILS);
  // The item may be missing although the details are there. The screen then leaves out the card
  // and the description, and still shows tasks and assignments.
  const item = useSelector((state: RootState) => selectCurrentBacklog(state, orderId));
  const { details, isReading, read } = useBacklogDetails(orderId);
  const { setSelectedId } = store.dispatch.teamBacklog;
  // The cleanup runs when the screen closes and also before another `orderId` takes effect. Going
  // from A to B therefore clears the mark of A first and then sets B.
  useEffect(() => {
    setSelectedId(orderId);
    return () => void setSelectedId('');
  }, [orderId, setSelectedId]);
  // This return has to stay below the hooks, since React needs the same hooks in the same order on
  // each render.
  if (!details) return isReading ? <Spinner style={styles.spinner} /> : <LoadFailure onPress={read} />;

  // `Status` is keyed by the id of the task. A task without an entry there is shown as open.
  const { Tasks = [], Status = {}, Assignments = [] } = details;
  const description = item?.WorkOrder.Description ?? '';
  const total = Assignments.length;
  // The card gets the description with each run of whitespace as one space, so that line breaks
  // don't use up its two lines. The description screen gets the unchanged text. With no
  // assignments, the last card uses the plural text and can't be pressed.
  return (
    <ScrollView contentContainerStyle={styles.cards}>
      {item && <TeamBacklogCard {...item} />}
      {!!description && (
        <DescriptionCard
          type="navigation"
          title={t('commons:description')}
          icon="text"
          description={description.replace(/\s+/g, ' ')}
          numberOfLines={2}
          onPress={() =>
            navigation.navigate(ERoute.ORDER_DESCRIPTION, { move: ERoute.TEAM_BACKLOG_DETAILS, description })
          }
        />
      )}
      <Card title={t('cards:tasks.title')} icon="clipboard-text" dir="column">
        {byNumber(Tasks).map(task => (
          <BacklogTaskRow
            key={task.TaskId}
            task={task}
            status={Status[task.TaskId ?? '']?.MobileStatus ?? MobileStatuses.OPEN}
          />
        ))}
      </Card>
      <Card
        type="navigation"
        title={t('cards:assignments.title')}
        subtitle={t(`cards:assignments.assignments_${total === 1 ? 'singular' : 'plural'}`, { total })}
        icon="account-group"
        disabled={!total}
        onPress={() => navigation.navigate(ERoute.TEAM_BACKLOG_ASSIGNMENTS, { orderId })}
      />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  cards: { gap: 8, padding: 8, paddingBottom: 40 },
  spinner: { padding: 40 },
});
