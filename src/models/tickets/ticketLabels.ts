/*
 * Collects the extension values of a ticket as texts, filtered by the settings for editing its
 * type. The creation type stays empty, so settings for either way of raising a ticket can match.
 */
import { createCachedSelector } from '~/core/cachedSelector';
import type { RecordOf } from '~/schema';
import { deserializeExtensionFields } from '../assets/extensionFieldValues';
import { ETicketMode, selectTicketSettings } from './ticketSettings';

/** The values of the extension fields that the settings show for a ticket. */
export const selectTicketExtensions = createCachedSelector(
  (state, ticket: RecordOf<'Ticket'>) => [
    ticket,
    selectTicketSettings(state, ticket.TicketType, '', ETicketMode.EDIT),
  ],
  (ticket, settings): string[] =>
    Object.entries(deserializeExtensionFields(ticket)).flatMap(([field, value]) => {
      const shown = settings?.ExtensionField as Record<string, { IsVisible?: boolean }> | undefined;
      // Field "X" is looked up as "Ticket~X". A list gives one text per entry, a missing value
      // none.
      return shown?.[`Ticket~${field}`]?.IsVisible ? [value ?? []].flat().map(String) : [];
    }),
);
