/*
 * Shows up to three tickets of the selected order as a card on the order's screen, with a way to
 * the full list. The card takes the tickets from the store, and an effect asks the store to load
 * them again when the order, its relations or the sync date change. Each row then queries the
 * status of its own ticket. So a row can appear before its status is known, and is drawn again
 * when the query answers.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Button, Card } from '~/components';
import { CardSkeleton } from '~/components/Skeleton';
import { Api } from '~/core/api';
import { generateKey, getTranslationByDescription } from '~/core/labels';
import { type RootState, store } from '~/core/store';
import { createQueryHook } from '~/hooks/createQueryHook';
import { useTranslation } from '~/i18n';
import { TicketItem } from '~/kit';
import { selectOrder } from '~/models/orders/orders';
import { openTicket } from '~/models/tickets/openTicket';
import { selectTicketByOrderId } from '~/models/tickets/ticket';
import { selectTicketExtensions } from '~/models/tickets/ticketLabels';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, FILTER_TYPES, type RecordOf } from '~/schema';

/**
 * One row of the joined query, with a part for each table in `relevantPoolJoins`.
 */
interface StatusRow {
  Status: RecordOf<'Status'>;
  StatusCategoryType: RecordOf<'StatusCategoryType'>;
}

/**
 * Gives the name of a Status column as the database knows it, for use in the SQL text below. The
 * ticket's id isn't put into that text but bound to the `?`.
 */
const status = (name: string) => Api.getTableName('Status', name);

/** The status of a ticket with its name and colour. It is read again after each write and sync. */
export const useGetTicketStatus = createQueryHook({
  query: async (ticketId: string) => ({
    businessObject: 'Status',
    selection: `${status('ObjectId')} = ?`,
    selectionArgs: [ticketId],
    joins: [
      `JOIN ${Api.getTableName('StatusCategoryType')} ON ` +
        `${status('StatusCategoryTypeId')} = ${Api.getTableName('StatusCategoryType', 'StatusCategoryTypeId')}`,
    ],
    relevantPoolJoins: ['Status', 'StatusCategoryType'],
  }),
  // Other objects may have the same id.
  transformResponse: (rows: Map<string, StatusRow>) =>
    [...rows.values()].filter(({ Status }) => Status.StatusId?.startsWith('Ticket~')),
});

/**
 * With three tickets there is no button. With four, the card shows the first three and a button
 * with the total of 4.
 */
const SHOWN = 3;

/** The requests from which the order was created. */
export function TicketsCard({ isLocked }: { isLocked: boolean }) {
  const { t } = useTranslation('cards:ticket');
  const navigation = useNavigation();
  const orderId = useSelector(({ orders }: RootState) => orders.selectedId);
  const tickets = useSelector((state: RootState) => selectTicketByOrderId(state, orderId));
  // The relations and the order's `TicketId` below aren't drawn. They are read so that the effect
  // runs again when one of them changes.
  const relations = useSelector(({ objectRelation }: RootState) => objectRelation[orderId]);
  const ticketId = useSelector((state: RootState) => selectOrder(state, orderId).TicketId);
  const syncDate = useSelector(({ app }: RootState) => app.syncDate);
  // Keeps the sync date of the first render, as nothing sets this state later. Once a sync changes
  // the date, `isLoading` stays false unless the date returns to this value.
  const [firstDate] = useState(syncDate);
  const isListOpen = useCurrentRoute(ERoute.TICKET_LIST_DETAILS);
  const isTicketOpen = useCurrentRoute(ERoute.TICKET);
  // An open ticket counts for the focus of the card only while this id is set. The open list
  // counts without it.
  const selectedId = useSelector(({ ticket }: RootState) => ticket.selectedId);
  // Each sync can change the tickets, or bring one that the device didn't have yet. No placeholder shows meanwhile.
  const isLoading = useSelector(
    ({ app, loading }: RootState) => app.syncDate === firstDate && loading.effects.ticket.getOriginTickets,
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: the order and its relations tell which tickets there are
  useEffect(() => {
    // The result isn't awaited here. New tickets reach the card through the selector above.
    store.dispatch.ticket.getOriginTickets();
  }, [orderId, ticketId, relations, syncDate]);
  // This return has to stay below the hooks, because React needs the same hooks in the same order
  // at each render. Tickets that are already there are shown even while others load.
  if (!tickets.length) return isLoading ? <CardSkeleton /> : null;
  return (
    <Card
      dir="column"
      title={t('title')}
      focused={isListOpen || (isTicketOpen && !!selectedId)}
      Right={
        tickets.length > SHOWN && (
          <Button
            type="text"
            label={t('showMore', { total: tickets.length })}
            onPress={() =>
              navigation.jumpOnStack(ERoute.TICKET_LIST_DETAILS, {
                type: FILTER_TYPES.tickets,
                objectId: orderId,
                isLocked,
              })
            }
          />
        )
      }
    >
      <View style={styles.list}>
        {tickets.slice(0, SHOWN).map(ticket => (
          <OrderTicketItem
            key={ticket.TicketId}
            ticket={ticket}
            onPress={() => openTicket(navigation, ticket.TicketId ?? '', { isJump: true, isLocked })}
          />
        ))}
      </View>
    </Card>
  );
}

/**
 * A component of its own, because each row calls hooks. Called inside the `map` of the card, their
 * number would change with the number of tickets.
 */
function OrderTicketItem({ ticket, onPress }: { ticket: RecordOf<'Ticket'>; onPress: () => void }) {
  const { data } = useGetTicketStatus(ticket.TicketId ?? '', { isImmediate: true });
  // Undefined until the query has answered, and also when the ticket has no status, hence the
  // optional access below.
  const type = data[0]?.StatusCategoryType;
  // An empty `ExternalId` gives way to the `TicketId` too, since `||` is used and not `??`.
  return (
    <TicketItem
      title={ticket.Title}
      ticketId={generateKey(ticket.ExternalId || ticket.TicketId)}
      status={getTranslationByDescription(type?.Descriptions)}
      statusColor={type?.Color}
      extensionFields={useSelector((state: RootState) => selectTicketExtensions(state, ticket))}
      onPress={onPress}
    />
  );
}

const styles = StyleSheet.create({ list: { gap: 6 } });
