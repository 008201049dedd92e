/*
 * Shows one row of the ticket list as a card. The row brings the ticket with its joined status,
 * asset and address, while the type, the priority, the extension fields and the title of the
 * location are looked up in the store by the ticket's keys. Parts that are not found stay
 * undefined, and a line without any text is left out.
 */
import { memo } from 'react';
import { useSelector } from 'react-redux';
import { generateKey, getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { TicketCard } from '~/kit';
import { getAssetTitle } from '~/models/assets/assetList';
import { selectAssetTitle } from '~/models/assets/assets';
import { selectTicketExtensions } from '~/models/tickets/ticketLabels';
import type { TicketRow } from './useTickets';

interface TicketListCardProps {
  row: TicketRow;
  isFocused: boolean;
  /**
   * Receives the id, so that one function can serve all cards. A new function on each render would
   * make memo useless.
   */
  onPress: (id: string) => void;
}

/** A request with where it is about. */
export const TicketListCard = memo(({ row, isFocused, onPress }: TicketListCardProps) => {
  const { Ticket, StatusCategoryType, Address } = row;
  // A ticket without a type looks under the empty key. The result may be undefined, hence the
  // optional access below.
  const type = useSelector(({ ticketTypes }: RootState) => ticketTypes[Ticket.TicketType ?? '']);
  const priority = useSelector((state: RootState) => state.priority[Ticket.Priority ?? '']);
  const extensionFields = useSelector((state: RootState) => selectTicketExtensions(state, Ticket));
  const locationTitle = useSelector((state: RootState) => selectAssetTitle(state, Ticket.AssetLocationId));
  // Leaves out missing parts without a stray space: "Dock Road" without a house number stays "Dock
  // Road", and two missing parts give an empty text, by which the address line can be dropped
  // below.
  const join = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(' ');
  const meta = [
    {
      icon: 'settings',
      title: generateKey(Ticket.AssetLocationId),
      description: locationTitle,
    },
    {
      icon: 'miscellaneous-services',
      title: generateKey(Ticket.AssetId),
      description: getAssetTitle(row),
    },
    {
      icon: 'pin-drop',
      title: join(Address.Street, Address.HouseNumber),
      description: join(Address.PostalCode, Address.City),
    },
  ] as const;
  return (
    <TicketCard
      title={Ticket.Title}
      ticketType={getTranslationByDescription(type?.Descriptions)}
      ticketId={generateKey(Ticket.ExternalId || Ticket.TicketId)}
      priority={{ label: getTranslationByDescription(priority?.Descriptions), color: priority?.Color }}
      status={{
        label: getTranslationByDescription(StatusCategoryType.Descriptions),
        color: StatusCategoryType.Color,
      }}
      meta={meta.filter(({ title, description }) => title || description)}
      extensionFields={extensionFields}
      focused={isFocused}
      onPress={() => onPress(Ticket.TicketId ?? '')}
    />
  );
});
