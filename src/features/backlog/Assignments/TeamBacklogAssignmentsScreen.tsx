/*
 * Lists the assignments of one order, with a footer to leave the screen. The details decide which
 * of three states is shown: the list once they are there, a spinner while they are first read, or
 * a failure that offers to read again. The rows themselves come from a separate selector on the
 * same store, and each of them handles its own editing and deleting.
 */
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { images } from '~/assets/images';
import { ActionFooter } from '~/components/ActionFooter';
import { LoadFailure } from '~/components/LoadFailure';
import { Spinner } from '~/components/Spinner';
import { theme } from '~/components/theme';
import type { RootState } from '~/core/store';
import { RefreshControl } from '~/device/RefreshControl';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { useBacklogDetails } from '../Details/useBacklogDetails';
import { EmptyPanel } from '../List/ListEmptyState';
import { selectTeamBacklogAssignments } from '../models/teamBacklog';
import { TeamBacklogAssignmentItem } from './TeamBacklogAssignmentItem';

/** Who works on an order of the backlog, on what and when. */
export function TeamBacklogAssignmentsScreen() {
  const { t } = useTranslation('screens:TeamBacklogAssignmentList');
  const { goBack } = useNavigation();
  const { orderId, isModal } = useRouteParams(ERoute.TEAM_BACKLOG_ASSIGNMENTS);
  // `details` is tested before `isReading`, so details from an earlier read stay visible during a
  // new one, and `isReading` then only turns the refresh mark. Pulling the list down and pressing
  // on the failure start the same `read`.
  const { details, isReading, read } = useBacklogDetails(orderId);
  const assignments = useSelector((state: RootState) => selectTeamBacklogAssignments(state, orderId));
  // The footer stands outside of the three states, so the user can also leave while the details
  // are loading or after they failed to load.
  return (
    <View style={styles.screen}>
      {details ? (
        <List
          data={assignments}
          keyExtractor={({ assignment }) => assignment.WorkOrderSchedulingAssignmentId ?? ''}
          renderItem={({ item }) => <TeamBacklogAssignmentItem {...item} orderId={orderId} />}
          ItemSeparatorComponent={Line}
          ListEmptyComponent={
            <EmptyPanel
              title={t('noAssignments')}
              description={t('noAssignmentsDescription')}
              picture={images.noteIllustration}
            />
          }
          refreshControl={
            <RefreshControl refreshing={isReading} onRefresh={read} color={theme.colors.main} />
          }
        />
      ) : isReading ? (
        <Spinner style={styles.spinner} />
      ) : (
        <LoadFailure onPress={read} />
      )}
      <ActionFooter isModal={isModal} onCancel={goBack} />
    </View>
  );
}

/**
 * Defined outside of the screen, so that it stays the same component between renders. A function
 * written inline would be a new type each time, and React would mount the separators again.
 */
const Line = () => <View style={styles.line} />;

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: theme.colors.white },
  line: { height: 1, backgroundColor: theme.colors.grey300 },
  spinner: { flex: 1, padding: 40 },
});
