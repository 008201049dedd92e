/*
 * Shows one assignment as a block: people and status, start and end, its tasks, and a last row
 * with the buttons. Editing goes to the assignment route with the ids of the order and the
 * assignment. Deleting asks first, and dispatches to the store only once the question is
 * confirmed. The buttons depend on the connection, the status and the permissions of the user.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Avatar, Button, Column, Row, Text } from '~/components';
import { Alert } from '~/components/overlays/Alert';
import { theme } from '~/components/theme';
import { dateTime } from '~/core/dateTime';
import { canPerformAction } from '~/core/permissions';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, ERoute, MobileStatuses } from '~/schema';
import { BacklogTaskRow, StatusMark } from '../Details/BacklogTaskRow';
import type { selectTeamBacklogAssignments } from '../models/teamBacklog';

/**
 * The shape comes from the selector, so the list can spread its items into this component, and a
 * change of the selector's result shows up here as a type error.
 */
type Props = ReturnType<typeof selectTeamBacklogAssignments>[number] & { orderId: string };

const { PARTLY_FINISHED, PAUSED, IN_PROGRESS } = MobileStatuses;
/**
 * For these statuses the question before deleting uses 'textProgress' instead of 'text'.
 */
const inProgress: MobileStatuses[] = [PARTLY_FINISHED, PAUSED, IN_PROGRESS];

/** An assignment of an order, with buttons to change and to delete it. */
export function TeamBacklogAssignmentItem({ assignment, tasks, people, orderId }: Props) {
  const { t } = useTranslation();
  const { jumpOnStack } = useNavigation();
  const [isDeleting, setDeleting] = useState(false);
  // The connection is unknown as long as `hasInternet` is undefined. That counts as online, so the
  // buttons disappear only when it is known to be missing.
  const isOnline = useSelector(({ app }: RootState) => app.hasInternet !== false);
  // This flag belongs to the effect and not to one assignment, so a running deletion disables the
  // buttons of the other items as well. `isDeleting` is local and puts the loading mark on the
  // pressed button alone.
  const isAnyDeleted = useSelector(
    ({ loading }: RootState) => loading.effects.teamBacklog.deleteBacklogAssignment,
  );
  const { WorkOrderSchedulingAssignmentId: id = '', StartDate, EndDate } = assignment;
  const status = assignment.MobileStatus ?? MobileStatuses.OPEN;
  // A finished assignment gets neither button, whatever the permissions say. An assignment without
  // a status counts as open here.
  const may = (permission: EPERMISSIONS_MOBILE) =>
    status !== MobileStatuses.FINISHED && canPerformAction(permission, EPERMISSION_LEVEL.READ);

  async function remove() {
    setDeleting(true);
    await store.dispatch.teamBacklog.deleteBacklogAssignment({ key: id, orderId });
    setDeleting(false);
  }

  // Title and subtitle are passed as translation keys, while the labels of the actions are
  // translated already. Cancel has no `onPress`, so `remove` runs from the second action only.
  const ask = () =>
    Alert.show({
      title: 'screens:TeamBacklogAssignmentList.delete.title',
      subtitle: `screens:TeamBacklogAssignmentList.delete.${inProgress.includes(status) ? 'textProgress' : 'text'}`,
      showCancel: false,
      actions: [
        { label: t('commons:cancel'), type: 'text', background: 'white', color: 'grey700' },
        { label: t('commons:delete'), background: 'red500', color: 'white', onPress: remove },
      ],
    });
  // Avatars after the first one are moved 6 to the left, so that they overlap: with a size of 35,
  // the next one starts 29 after the one before.
  return (
    <Column style={styles.assignment}>
      <Row align="flex-start" style={styles.row}>
        <Titled title={t('commons:assignedPeople')}>
          <Row>
            {people.map(({ Email }, index) => (
              <Avatar key={Email} email={Email} size={35} style={index > 0 && styles.next} />
            ))}
          </Row>
        </Titled>
        <Titled title={t('commons:status')}>
          <StatusMark status={status} />
        </Titled>
      </Row>
      <Row align="flex-start" style={styles.row}>
        <Titled title={t('commons:startDateTime')}>
          <Text type="title">{dateTime(StartDate || '').toDateTimeFormat()}</Text>
        </Titled>
        <Titled title={t('commons:endDateTime')}>
          <Text type="title">{dateTime(EndDate || '').toDateTimeFormat()}</Text>
        </Titled>
      </Row>
      <View style={styles.tasks}>
        {tasks.map(task => (
          <BacklogTaskRow key={task.TaskId} task={task} />
        ))}
      </View>
      {isOnline && (
        <Row justify="flex-end" style={styles.row}>
          {may(EPERMISSIONS_MOBILE.TEAM_BACKLOG_EDIT) && (
            <Button
              label={t('commons:edit')}
              background="grey300"
              color="black"
              disabled={isAnyDeleted}
              onPress={() => jumpOnStack(ERoute.TEAM_BACKLOG_ASSIGNMENT, { orderId, wosaId: id })}
            />
          )}
          {may(EPERMISSIONS_MOBILE.TEAM_BACKLOG_DELETE) && (
            <Button
              type="outlined"
              background="red500"
              color="red500"
              label={t('commons:delete')}
              disabled={isAnyDeleted}
              loading={isDeleting}
              onPress={ask}
            />
          )}
        </Row>
      )}
    </Column>
  );
}

const Titled = ({ title, children }: { title: string; children: ReactNode }) => (
  <Column align="flex-start" style={styles.titled}>
    <Text type="body2" color="grey700">
      {title}
    </Text>
    {children}
  </Column>
);

/**
 * Two titled blocks fit side by side from a width of 140 + 12 + 140 = 292 within the padding, and
 * grow to share the rest. In a narrower row the second one wraps.
 */
const styles = StyleSheet.create({
  assignment: { gap: 14, paddingVertical: 16, paddingHorizontal: 20 },
  row: { flexWrap: 'wrap', gap: 12 },
  titled: { flexGrow: 1, flexBasis: 140, gap: 6 },
  next: { marginLeft: -6 },
  tasks: { padding: 10, borderRadius: 4, backgroundColor: theme.colors.blueGrey50 },
});
