/*
 * Prepares the form for a new or an existing assignment: it reads the order, sets the title and
 * passes both on. The route decides the mode, as a `wosaId` means editing.
 */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { LoadFailure } from '~/components/LoadFailure';
import { Spinner } from '~/components/Spinner';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { useBacklogDetails } from '../Details/useBacklogDetails';
import { TeamBacklogAssignmentForm } from './TeamBacklogAssignmentForm';

/** Gives tasks of a backlog order to a team. The form opens once it is known who has which task already. */
export function TeamBacklogAssignmentEditor() {
  const { t } = useTranslation('screens:TeamBacklogAssignments');
  const navigation = useNavigation();
  const { orderId, wosaId, isModal = false } = useRouteParams(ERoute.TEAM_BACKLOG_ASSIGNMENT);
  const modalTitle = t(wosaId ? 'editAssignment' : 'createAssignment');
  useEffect(() => navigation.setOptions({ modalTitle }), [navigation, modalTitle]);

  const { details, isFresh, isReading, read } = useBacklogDetails(orderId);
  // Stored details are not enough here, because tasks may have been assigned since. `isFresh`
  // stays true after the first success, so a later read, even a failed one, doesn't replace the
  // form and lose what was entered.
  if (!details || !isFresh)
    return isReading ? <Spinner style={styles.spinner} /> : <LoadFailure onPress={read} />;
  // In a modal the title is already set through the navigation options, so the form gets an empty
  // one.
  return (
    <TeamBacklogAssignmentForm
      title={isModal ? '' : modalTitle}
      isModal={isModal}
      details={details}
      orderId={orderId}
      wosaId={wosaId}
    />
  );
}

const styles = StyleSheet.create({ spinner: { padding: 40 } });
