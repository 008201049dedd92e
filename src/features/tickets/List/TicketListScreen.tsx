/*
 * Shows the ticket list with its filter bar and a button for a new ticket. The filter bar writes
 * search and sorting to the store under the list's type. The screen reads them back from there and
 * passes them with the chosen filters to useTickets, so the two components share no state of their
 * own. Whether an objectId is given decides how tickets open from here.
 */
import { useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FLOAT_ROOM, FloatButton, Text } from '~/components';
import { FilterBar } from '~/components/FilterBar';
import { canPerformAction } from '~/core/permissions';
import { type RootState, store } from '~/core/store';
import { List } from '~/headless/List';
import { useTranslation } from '~/i18n';
import { useFilters } from '~/kit';
import { getChosen, selectFilters } from '~/models/orders/list/filters';
import { openTicket } from '~/models/tickets/openTicket';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { EPERMISSION_LEVEL, EPERMISSIONS_MOBILE, ERoute, FILTER_TYPES } from '~/schema';
import { TicketListCard } from './TicketListCard';
import { useTickets } from './useTickets';

/** All requests on the device, or those from which an order was created. */
export function TicketListScreen() {
  const { t } = useTranslation('commons');
  const navigation = useNavigation();
  // With an objectId the list is limited to the tickets from which that order was created. A
  // locked list has no button for a new ticket.
  const { type = FILTER_TYPES.tickets_list, objectId, isLocked = false } = useRouteParams(ERoute.TICKET_LIST);
  const { search, sort, orderBy, filters } = useSelector((state: RootState) => selectFilters(state, type));
  const { data, isFetching, error, nextPage } = useTickets(
    {
      search,
      sort,
      orderBy,
      objectId,
      sources: getChosen(filters, 'Source'),
      types: getChosen(filters, 'TicketTypeId'),
      statuses: getChosen(filters, 'StatusCategoryTypeId'),
    },
    { usePagination: true, isImmediate: true },
  );
  // Marks the card of the open ticket. It also goes to the list as extraData, because a new
  // selection leaves the rows themselves unchanged.
  const selectedId = useSelector(({ ticket }: RootState) => ticket.selectedId);
  // Besides the permission, at least one record of ticket settings has to be in the store.
  const canCreate = useSelector(
    ({ ticketSettings }: RootState) =>
      canPerformAction(EPERMISSIONS_MOBILE.CREATE_TICKET, EPERMISSION_LEVEL.WRITE) &&
      Object.keys(ticketSettings).length > 0,
  );
  // On a tablet the list stays beside an open request, and the next one takes its place.
  const isJump = !objectId;
  // Set only for the list of an order, and passed on both when a ticket is opened and when one is
  // created.
  const move = objectId ? ERoute.TICKET_LIST_DETAILS : undefined;
  // Keeps its identity while its inputs stay the same, so the memoized cards needn't render again
  // when only the screen does.
  const open = useCallback(
    (id: string) => openTicket(navigation, id, { isLocked, isJump, move }),
    [navigation, isLocked, isJump, move],
  );
  const { jumpOnStack, openBeside } = navigation;
  // The full list uses jumpOnStack and the list of an order openBeside, in line with isJump in
  // open.
  const create = () =>
    (isJump ? jumpOnStack : openBeside)(ERoute.TICKET, { creationType: 'IsCreation', move });
  // The text for an empty list waits until loading has ended without an error. Until then an empty
  // list doesn't mean that there are no tickets.
  return (
    <View style={styles.screen}>
      <TicketFilterBar type={type} />
      <List
        data={data}
        extraData={selectedId}
        keyExtractor={({ Ticket }) => Ticket.TicketId ?? ''}
        renderItem={({ item }) => (
          <TicketListCard row={item} isFocused={item.Ticket.TicketId === selectedId} onPress={open} />
        )}
        ListEmptyComponent={
          isFetching || error ? null : (
            <Text color="grey700" align="center" style={styles.empty}>
              {t('noData')}
            </Text>
          )
        }
        onEndReached={nextPage}
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.list}
      />
      {canCreate && !isLocked && <FloatButton icon="plus" onPress={create} />}
    </View>
  );
}

function TicketFilterBar({ type }: { type: FILTER_TYPES }) {
  const { t } = useTranslation();
  const { navigate } = useNavigation();
  // Takes only the count of the filters. Their chosen values matter to the query of the screen,
  // not to this bar.
  const { search, sort, orderBy, count } = useSelector((state: RootState) => selectFilters(state, type));
  const { getTicketFilters, setActiveFilters } = store.dispatch.filters;
  const { control } = useFilters({
    search,
    sort,
    orderBy,
    filters: count,
    // Each change goes straight to the store under this list's type, which gives TicketListScreen
    // new arguments for its query.
    onSearch: value => setActiveFilters({ key: type, name: 'search', value }),
    onSort: value => setActiveFilters({ key: type, name: 'sort', value }),
    onOrderBy: value => setActiveFilters({ key: type, name: 'orderBy', value }),
  });
  // Waits for the filters before it navigates. If loading them rejects, the filter screen doesn't
  // open.
  async function openFilters() {
    await getTicketFilters();
    navigate(ERoute.FILTERS, { type });
  }
  // The values are the cases of getOrder in useTickets.ts. A value without a case there would sort
  // by the ticket's id.
  return (
    <FilterBar
      control={control}
      data={[
        { label: t('screens:ProductDetails.card.id'), value: 'TicketId' },
        { label: t('commons:title'), value: 'Title' },
        { label: t('commons:status'), value: 'Status' },
        { label: t('commons:type'), value: 'TicketType' },
        { label: t('commons:priority'), value: 'PriorityId' },
        { label: t('commons:date'), value: 'CreatedDate' },
      ]}
      prefix={t('commons:sortBy')}
      placeholder={t('commons:search')}
      onFilterPress={openFilters}
    />
  );
}

/**
 * The room at the end lets the last card scroll clear of the floating button.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { gap: 8, padding: 10, paddingBottom: FLOAT_ROOM },
  empty: { paddingVertical: 40 },
});
