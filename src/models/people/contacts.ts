import { createModel, type RootState } from '~/core/store';
import { getAddressId } from './address';
import { type Partners, readPartners } from './partners';

const initialState: Partners = {};

/** The contact persons of the orders, and the partners of these. */
export const contacts = createModel({
  state: initialState,

  reducers: {
    setPartners: (contacts, partners: Partners) => ({ ...contacts, ...partners }),
  },

  effects: dispatch => ({
    /**
     * Loads all that the card of a contact shows, with e-mail and phone number. What came after its order is open would
     * push the other cards down.
     */
    async getPartners(_: undefined, { orders }): Promise<void> {
      const ids = Object.values(orders.byId).map(order => order.BusinessPartnerContactId);
      const found = (await readPartners(ids)) ?? {};
      const contacts = Object.values(found);
      const related = contacts.flatMap(({ BusinessPartners = [] }) => BusinessPartners);
      const [partners] = await Promise.all([
        readPartners(related.map(({ BusinessPartnerId }) => BusinessPartnerId)),
        dispatch.address.getAddress(contacts.map(contact => getAddressId(contact))),
      ]);
      dispatch.contacts.setPartners({ ...found, ...partners });
    },
  }),
});

export const selectContact = ({ contacts }: RootState, id = '') => contacts[id];
