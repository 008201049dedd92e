/*
 * Draws a short list of the assignment's team and, below it, a line that opens the full list.
 * Everything hangs on the selected assignment: its id finds the team and the leader, and is passed
 * on to the rows and the dialog.
 */
import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Card, Icon, Row, Text } from '~/components';
import { CoWorkersModal, TeamMember } from '~/components/CoWorkersModal';
import type { RootState } from '~/core/store';
import { TouchTarget } from '~/headless/TouchTarget';
import { useTranslation } from '~/i18n';
import { selectTeam, selectWosa } from '~/models/orders/workOrderSchedulingAssignment';

/** The team of the assignment. The card shows its leader and the user, a dialog shows everybody. */
export function CoWorkersCard() {
  const { t } = useTranslation('commons');
  const wosaId = useSelector((state: RootState) => state.workOrderSchedulingAssignment.selectedId);
  // The rows are filtered from this list, so they keep its order, and a leader who is also the
  // user appears once. A team of three with another leader gives two rows, while the line below
  // counts all 3.
  const team = useSelector((state: RootState) => selectTeam(state, wosaId));
  const leader = useSelector((state: RootState) => selectWosa(state, wosaId).UserId);
  const user = useSelector((state: RootState) => state.app.user.Email);
  return (
    <Card title={t('coWorkers')} icon="account-multiple" dir="column">
      {team
        .filter(email => email === leader || email === user)
        .map(email => (
          <TeamMember key={email} email={email} wosaId={wosaId} />
        ))}
      <CoWorkersModal wosaId={wosaId}>
        <TouchTarget />
        <Row justify="space-between" style={styles.all}>
          <Text type="body2" color="grey700">
            {t('seeAllWithNumber', { value: team.length })}
          </Text>
          <Icon name="chevron-right" />
        </Row>
      </CoWorkersModal>
    </Card>
  );
}

/**
 * Keeps the line high enough to be pressed with ease.
 */
const styles = StyleSheet.create({ all: { minHeight: 40 } });
