import { type RouteProp, useRoute } from '@react-navigation/native';
import { memo } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { useNavigation } from '~/components/navigation/useNavigation';
import { OrderCard } from '~/components/OrderCard/OrderCard';
import { setTestID, testIds } from '~/components/testIds';
import type { RootState } from '~/core/store';
import { getPlatform } from '~/device/launch';
import { useTranslation } from '~/i18n';
import { selectWosaOrders } from '~/models/orderList';
import { setSelection } from '~/models/selection';
import { ERoute } from '~/schema';
import { CreateMenu } from './CreateMenu';
import { OrderCardSkeleton } from './OrderCardSkeleton';
import { OrderListHeader } from './OrderListHeader';

/** The Orders tab is for the technician's own orders, the Pool tab for those that wait for somebody. */
export type OrderListRoute = RouteProp<{ list: { isPoolOrder: boolean } }>;

export function OrderListScreen() {
  const { isPoolOrder } = useRoute<OrderListRoute>().params;
  const assignments = useSelector((state: RootState) => selectWosaOrders(state, isPoolOrder));
  const isSyncing = useSelector(
    ({ loading: { effects } }: RootState) => effects.app.syncApp || effects.app.syncAppData,
  );
  return (
    <View {...setTestID(testIds.orders.screen)} style={styles.screen}>
      <OrderListHeader count={assignments.length} />
      <FlatList
        data={assignments}
        keyExtractor={({ WorkOrderSchedulingAssignmentId = '' }) => WorkOrderSchedulingAssignmentId}
        renderItem={({ item: { WorkOrderSchedulingAssignmentId = '' }, index }) => (
          <OrderRow assignmentId={WorkOrderSchedulingAssignmentId} index={index} />
        )}
        ItemSeparatorComponent={Separator}
        ListEmptyComponent={isSyncing ? Placeholders : Empty}
        initialNumToRender={getPlatform() === 'windows' ? 10 : 4}
        keyboardDismissMode="on-drag"
        contentContainerStyle={styles.list}
      />
      {!isSyncing && <CreateMenu />}
    </View>
  );
}

/** Drawn again only when something about this order has changed, however long the list is. */
const OrderRow = memo(({ assignmentId, index }: { assignmentId: string; index: number }) => {
  const { navigate } = useNavigation();
  const isSelected = useSelector(
    ({ workOrderSchedulingAssignment }: RootState) =>
      workOrderSchedulingAssignment.selectedId === assignmentId,
  );
  const open = () => {
    setSelection(assignmentId);
    navigate(ERoute.ORDER);
  };
  return <OrderCard assignmentId={assignmentId} index={index} focused={isSelected} onPress={open} />;
});

const Separator = () => <View style={styles.separator} />;

const Placeholders = () =>
  Array.from({ length: 5 }, (_, index) => (
    <View key={index.toString()}>
      <OrderCardSkeleton />
      <Separator />
    </View>
  ));

function Empty() {
  const { t } = useTranslation('screens');
  return (
    <Text align="center" color="grey500" {...setTestID(testIds.empty.orders)} style={styles.empty}>
      {t('Orders.empty')}
    </Text>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  /** The last card can be scrolled clear of the create button. */
  list: { padding: 10, paddingBottom: 80 },
  separator: { height: 10 },
  empty: { paddingVertical: 40 },
});
