import { createModel, type RootState } from '~/core/store';
import { type Partners, readPartners } from './partners';

const initialState: Partners = {};

/** The contact persons of the orders. For the opened order also the partners of its contact. */
export const contacts = createModel({
  state: initialState,

  reducers: {
    setPartners: (contacts, partners: Partners) => ({ ...contacts, ...partners }),
  },

  effects: dispatch => ({
    async getPartners(_: undefined, { orders }): Promise<void> {
      const ids = Object.values(orders.byId).map(order => order.BusinessPartnerContactId);
      const found = await readPartners(ids);
      if (found) dispatch.contacts.setPartners(found);
    },

    async getOrderPartners(_: undefined, { orders, contacts }): Promise<void> {
      const contact = contacts[orders.byId[orders.selectedId]?.BusinessPartnerContactId ?? ''];
      const found = await readPartners((contact?.BusinessPartners ?? []).map(it => it.BusinessPartnerId));
      if (found) dispatch.contacts.setPartners(found);
    },
  }),
});

export const selectContact = ({ contacts }: RootState, id = '') => contacts[id];
