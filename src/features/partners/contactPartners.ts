import { createCachedSelector } from '~/core/cachedSelector';
import type { selectContact } from '~/models/people/contacts';
import { getBusinessesPartnerName } from '~/models/people/partners';

/** A person's own name, or that of a company. */
export const getContactName = (contact: ReturnType<typeof selectContact>) => {
  const { FirstName, LastName } = contact ?? {};
  return (
    [FirstName, LastName].filter(Boolean).join(' ') || (contact ? getBusinessesPartnerName(contact) : '')
  );
};

/** The ids of a contact person's partners, without those that aren't on the device. */
export const selectContactPartners = createCachedSelector(
  ({ contacts }, contactId: string) => [contacts, contactId],
  (contacts, contactId) =>
    (contacts[contactId]?.BusinessPartners ?? [])
      .map(({ BusinessPartnerId = '' }) => BusinessPartnerId)
      .filter(id => getContactName(contacts[id])),
);
