import { memo, useDeferredValue, useEffect, useRef } from 'react';
import { type FlatList, Keyboard, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FLOAT_ROOM, Text } from '~/components';
import { OrderCard } from '~/components/OrderCard/OrderCard';
import { setTestID, testIds } from '~/components/testIds';
import type { RootState } from '~/core/store';
import { getPlatform } from '~/device/launch';
import { List } from '~/headless/List';
import { useToday } from '~/hooks/useToday';
import { useTranslation } from '~/i18n';
import { selectAreOrdersLoaded, selectWosaOrders } from '~/models/orders/list/orderList';
import { openOrderBeside } from '~/models/orders/openOrderBeside';
import { useNavigation } from '~/routing/useNavigation';
import type { RecordOf } from '~/schema';
import { CreateMenu } from './CreateMenu';
import { OrderCardSkeleton } from './OrderCardSkeleton';
import { OrderListHeader } from './OrderListHeader';
import { useListFilter } from './useListFilter';

type Assignment = RecordOf<'WorkOrderSchedulingAssignment'>;

/** The Orders tab lists the technician's own orders, the Pool tab those that nobody has taken yet. */
export function OrderListScreen() {
  const { isPoolOrder, search, filters, sort, orderBy } = useListFilter();
  const list = useRef<FlatList>(null);
  // A filter by date begins with the present day.
  useToday();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice of orders shows from its beginning
  useEffect(
    () => list.current?.scrollToOffset({ offset: 0, animated: false }),
    [search, filters, sort, orderBy],
  );
  const latest = useSelector((state: RootState) =>
    selectAreOrdersLoaded(state) ? selectWosaOrders(state, isPoolOrder) : undefined,
  );
  // Letters appear at once when the user types. The list follows a little later. Only the first cards don't wait: the
  // store changes all the time during a start, and each change would put them off again.
  const assignments = useDeferredValue(latest) ?? latest;
  return (
    <View {...setTestID(testIds.orders.screen)} style={styles.screen}>
      <OrderListHeader count={assignments?.length} />
      <List
        ref={list}
        data={assignments}
        keyExtractor={getId}
        renderItem={renderRow}
        windowSize={5}
        maxToRenderPerBatch={4}
        ItemSeparatorComponent={Separator}
        ListEmptyComponent={assignments ? Empty : Placeholders}
        initialNumToRender={getPlatform() === 'windows' ? 10 : 4}
        // Closes the on-screen keyboard only when the user scrolls. The platform's own option would also close it when
        // a search makes the list shorter.
        onTouchMove={Keyboard.dismiss}
        contentContainerStyle={styles.list}
      />
      <CreateMenu />
    </View>
  );
}

const getId = ({ WorkOrderSchedulingAssignmentId = '' }: Assignment) => WorkOrderSchedulingAssignmentId;

const renderRow = ({ item, index }: { item: Assignment; index: number }) => (
  <OrderRow assignmentId={getId(item)} index={index} />
);

/** Rendered again only if something about this order has changed, since the list can be long. */
const OrderRow = memo(({ assignmentId, index }: { assignmentId: string; index: number }) => {
  const navigation = useNavigation();
  return (
    <OrderCard
      assignmentId={assignmentId}
      index={index}
      onPress={() => openOrderBeside(navigation, assignmentId)}
    />
  );
});

const Separator = () => <View style={styles.separator} />;

function Placeholders() {
  const { t } = useTranslation('screens:Orders');
  // Placeholders alone look as if the orders came at any moment.
  const isWaiting = useSelector(({ app }: RootState) => !app.isSynced && app.hasInternet === false);
  return (
    <>
      {isWaiting && (
        <Text align="center" color="grey700" style={styles.empty}>
          {t('onTheWay')}
        </Text>
      )}
      {Array.from({ length: 5 }, (_, index) => (
        <View key={index.toString()}>
          <OrderCardSkeleton />
          <Separator />
        </View>
      ))}
    </>
  );
}

function Empty() {
  const { t } = useTranslation();
  const { search, count } = useListFilter();
  return (
    <Text align="center" color="grey700" {...setTestID(testIds.empty.orders)} style={styles.empty}>
      {t(search || count ? 'commons:empty' : 'screens:Orders.empty')}
    </Text>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { padding: 10, paddingBottom: FLOAT_ROOM },
  separator: { height: 10 },
  empty: { paddingVertical: 40 },
});
