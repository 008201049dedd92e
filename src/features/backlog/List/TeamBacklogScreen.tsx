/*
 * Shows the backlog as a list of cards under a bar for search, sorting and filters. The items and
 * the paging state live in the teamBacklog model; the screen decides when to call getBacklog:
 * after a changed choice, after a regained connection, on pull, at the end of the list and on
 * retry. Two refs outlive the renders, one for the waiting time and one for the choice last asked
 * for.
 */
import { useEffect, useRef } from 'react';
import { type FlatList, Keyboard, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Text } from '~/components';
import { LoadFailure } from '~/components/LoadFailure';
import { OrderListBar } from '~/components/OrderCard/OrderListBar';
import { Spinner } from '~/components/Spinner';
import { theme } from '~/components/theme';
import { type RootState, store } from '~/core/store';
import { getPlatform } from '~/device/launch';
import { RefreshControl } from '~/device/RefreshControl';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { selectFilters } from '~/models/orders/list/filters';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, FILTER_TYPES } from '~/schema';
import type { BacklogItem } from '../answers';
import { selectBacklogs, TeamBacklogSort } from '../models/teamBacklog';
import { ListEmptyState } from './ListEmptyState';
import { TeamBacklogCard } from './TeamBacklogCard';

/** Milliseconds between the last change of the search or the sorting and the next request. */
const PAUSE = 500;

/**
 * Serves as list key, as the value compared with the selection and as the target of a press.
 */
const getId = ({ WorkOrder }: BacklogItem) => WorkOrder.OrderId ?? '';

/** The orders that wait for technicians. The cloud finds and sorts them. */
export function TeamBacklogScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const list = useRef<FlatList<BacklogItem>>(null);
  // Starts at 0, so that the first request goes out without a delay.
  const pause = useRef(0);
  /** The search, the sorting and the filters of the list that was read last. */
  const read = useRef('');
  const items = useSelector(selectBacklogs);
  const { selectedId, backlogItemCount, page, failed } = useSelector(
    ({ teamBacklog }: RootState) => teamBacklog,
  );
  /** An empty list that can't be read again may be that of another search. */
  const isKnown = page > 0 && (items.length > 0 || !failed);
  const isOnline = useSelector(({ app }: RootState) => app.hasInternet !== false);
  const isLoading = useSelector(({ loading }: RootState) => loading.effects.teamBacklog.getBacklog);
  const filter = useSelector((state: RootState) => selectFilters(state, FILTER_TYPES.backlog));
  const { search, sort, orderBy, filters } = filter;
  const { getBacklog } = store.dispatch.teamBacklog;

  // As a string the choice is compared by content: a new filter object with the same content
  // doesn't set off another request.
  const choice = JSON.stringify([search, sort, orderBy, filters]);
  useEffect(() => {
    if (!isOnline) return;
    // Each change of the choice cancels the waiting timer and starts a new one, so fast typing
    // leads to one request for the last text.
    const timer = setTimeout(async () => {
      // After a lost connection the user goes on at the same place of the same list.
      const { page } = store.getState().teamBacklog;
      // Pages count from 0 in requests, so with page at 3 this reads page 2 again, the last one
      // shown, and leaves the scroll position alone.
      if (page && read.current === choice) return getBacklog(page - 1);
      // Noted before the wait, so that a connection lost during the request is judged by the list
      // that was asked for.
      read.current = choice;
      await getBacklog(0);
      // Only after the answer, so that the old list doesn't jump while the user still sees it.
      list.current?.scrollToOffset({ offset: 0, animated: false });
    }, pause.current);
    // Reached only online: a screen opened offline still sends its first request at once when the
    // connection comes.
    pause.current = PAUSE;
    // Stops a timer that is still waiting; a request already sent goes on.
    return () => clearTimeout(timer);
  }, [isOnline, choice, getBacklog]);

  // Offline, cards read earlier remain visible; only without them does the screen ask to hide the
  // one on the right.
  const isUseless = !isOnline && !items.length;
  useEffect(() => navigation.setParams({ hideRightScreen: isUseless }), [navigation, isUseless]);

  const open = (orderId: string) => navigation.jumpOnStack(ERoute.TEAM_BACKLOG_DETAILS, { orderId });
  // The kind of failure decides where the retry stands: for 'list' above the cards, starting over
  // at page 0, for 'page' below them. While either stands, reaching the end loads nothing, or
  // scrolling would repeat the failed request. The refresh sign needs a page that was read, so the
  // first load shows just the spinner. When an unknown list has failed, the empty part stays
  // blank, since the retry speaks for itself.
  return (
    <View style={styles.screen}>
      <OrderListBar
        list={FILTER_TYPES.backlog}
        count={isKnown ? backlogItemCount : undefined}
        sorts={[
          { label: t('screens:Orders.sort.orderId'), value: TeamBacklogSort.ORDER_ID },
          { label: t('screens:Orders.sort.priority'), value: TeamBacklogSort.PRIORITY_ID },
          { label: t('screens:Orders.sort.plannedDate'), value: TeamBacklogSort.START_DATE },
        ]}
        loadFilters={() => store.dispatch.filters.getBacklogFilters()}
        disabled={!isOnline}
      />
      {!isOnline && (
        <View role="status" style={styles.banner}>
          <Text type="body2" color="red900" align="center">
            {t('screens:TeamBacklog.noInternetConnection')}
          </Text>
        </View>
      )}
      <List
        ref={list}
        // Without a connection no card can be pressed, and the keyboard scrolls the list itself.
        tabIndex={isOnline ? undefined : 0}
        data={items}
        keyExtractor={getId}
        renderItem={({ item, index }) => (
          <TeamBacklogCard
            {...item}
            index={index}
            focused={getId(item) === selectedId}
            onPress={isOnline ? () => open(getId(item)) : undefined}
          />
        )}
        refreshControl={
          <RefreshControl
            refreshing={isLoading && page > 0}
            onRefresh={() => getBacklog(0)}
            color={theme.colors.main}
          />
        }
        ListHeaderComponent={failed === 'list' ? <LoadFailure onPress={() => getBacklog(0)} /> : null}
        ListEmptyComponent={
          isOnline && !isKnown ? (
            failed ? null : (
              <Spinner style={styles.spinner} />
            )
          ) : (
            <ListEmptyState isOnline={isOnline} isFiltered={!!search || filter.count > 0} />
          )
        }
        ListFooterComponent={failed === 'page' ? <LoadFailure onPress={() => getBacklog('')} /> : null}
        onEndReached={failed ? undefined : () => getBacklog('')}
        onEndReachedThreshold={0.32}
        initialNumToRender={getPlatform() === 'windows' ? 10 : 4}
        onTouchMove={Keyboard.dismiss}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.list}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  banner: { justifyContent: 'center', minHeight: 50, padding: 8, backgroundColor: theme.colors.red50 },
  list: { gap: 10, padding: 10, paddingBottom: 80 },
  spinner: { padding: 40 },
});
