/*
 * Turns a backlog item into the props of the general order card and adds a progress footer and a
 * menu. The two task counts drive both: the footer shows them as a bar and a fraction, and the
 * menu derives from them whether an assignment can be created or viewed.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { ProgressBar, Row, Text } from '~/components';
import { OrderCardView } from '~/components/OrderCard/OrderCardView';
import { toTaskLabel } from '~/components/OrderCard/selectors';
import { canPerformAction } from '~/core/permissions';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectPriority } from '~/models/types/priority';
import { useNavigation } from '~/routing/useNavigation';
import { EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, ERoute } from '~/schema';
import type { BacklogItem } from '../answers';

type Props = BacklogItem &
  Pick<ComponentProps<typeof OrderCardView>, 'index' | 'focused' | 'onPress' | 'style'>;

/** An order of the backlog, with how many of its tasks are assigned. */
export function TeamBacklogCard(props: Props) {
  // Takes out the fields that the card view knows under other names. What remains, such as index,
  // focused and onPress, is passed on unchanged.
  const { WorkOrder, Address, Partner, Asset, AssetLocation, Tasks = [], ...card } = props;
  // Missing counts become 0, which shows as 0/0 and offers no action.
  const { AssignedTasksCount = 0, TasksCount = 0, ...rest } = card;
  const { OrderId: orderId = '' } = WorkOrder;
  const priority = useSelector((state: RootState) => selectPriority(state, WorkOrder.PriorityId));
  const actionOptions = useActions(orderId, AssignedTasksCount, TasksCount);
  // Has to stay below the hooks, which must run in the same order at each render.
  if (!orderId) return null;
  // The task list is sorted as a copy, because toSorted leaves the item's own array untouched.
  return (
    <OrderCardView
      {...rest}
      order={WorkOrder}
      priority={priority}
      tasks={toTaskLabel(Tasks.toSorted())}
      addressText={Address}
      partnerText={Partner}
      assetText={Asset}
      assetLocationText={AssetLocation}
      actionOptions={actionOptions}
      FooterComponent={
        <AssignedTasksProgress AssignedTasksCount={AssignedTasksCount} TasksCount={TasksCount} />
      }
    />
  );
}

function useActions(orderId: string, assigned: number, total: number) {
  const { t } = useTranslation('screens:TeamBacklog');
  const { navigate } = useNavigation();
  // Only an explicit false counts as offline; a state that isn't known yet counts as online.
  const isOnline = useSelector(({ app }: RootState) => app.hasInternet !== false);
  if (!isOnline) return [];
  const mayCreate = canPerformAction(EPERMISSIONS_MOBILE.TEAM_BACKLOG_CREATE, EPERMISSION_LEVEL.WRITE);
  // With the permission, 0/3 offers only creating, 2/3 both actions and 3/3 only viewing. Viewing
  // needs no permission here.
  return [
    ...(mayCreate && assigned < total
      ? [
          {
            label: t('createAssignment'),
            onPress: () => navigate(ERoute.TEAM_BACKLOG_ASSIGNMENT, { orderId }),
          },
        ]
      : []),
    ...(assigned > 0
      ? [
          {
            label: t('viewAssignments'),
            onPress: () => navigate(ERoute.TEAM_BACKLOG_ASSIGNMENTS, { orderId }),
          },
        ]
      : []),
  ];
}

/**
 * The image role with one label lets a screen reader speak title and counts once, instead of bar
 * and text separately.
 */
const AssignedTasksProgress = ({
  AssignedTasksCount,
  TasksCount,
}: Required<Pick<BacklogItem, 'AssignedTasksCount' | 'TasksCount'>>) => {
  const { t } = useTranslation();
  const counts = `${AssignedTasksCount}/${TasksCount}`;
  return (
    <Row role="img" aria-label={`${t('cards:assignments.title')} ${counts}`} style={styles.progress}>
      <View style={styles.bar}>
        <ProgressBar current={AssignedTasksCount} total={TasksCount} />
      </View>
      <Text type="body2">{counts}</Text>
    </Row>
  );
};

const styles = StyleSheet.create({ progress: { gap: 10, maxWidth: '93%' }, bar: { flex: 1 } });
