import { Api, whereIn } from '~/core/api';
import { emptyRecord } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel, type RootState } from '~/core/store';
import type { AddressType, RecordOf } from '~/schema';

type Addresses = Record<string, RecordOf<'Address'>>;

const initialState: Addresses = {};

export const address = createModel({
  state: initialState,

  reducers: {
    setAddress: (state, addresses: Addresses) => ({ ...state, ...addresses }),
  },

  effects: dispatch => ({
    /**
     * Loads the addresses that aren't in the store yet. Without ids it reloads all addresses in the store and those of
     * all orders.
     */
    async getAddress(ids: (string | undefined)[] | undefined, { address, orders }): Promise<void> {
      const ofOrders = Object.values(orders.byId).map(({ AddressId }) => AddressId);
      const wanted = ids ? ids.filter(id => id && !address[id]) : [...ofOrders, ...Object.keys(address)];
      if (!wanted.length) return;

      const found = await Api.get('Address', whereIn('AddressId', distinct(wanted)));
      if (found) dispatch.address.setAddress(Object.fromEntries(found));
    },
  }),
});

export const selectAddress = ({ address }: RootState, id = ''): RecordOf<'Address'> =>
  address[id] ?? emptyRecord;

/** The id of a partner's address of this type. */
export const getAddressId = (partner?: RecordOf<'BusinessPartner'>, type: AddressType = 'DEFAULT') =>
  partner?.Addresses?.find(({ AddressType }) => AddressType === type)?.AddressId ?? '';

export const selectContactAddress = ({ contacts }: RootState, contactId = '', type?: AddressType) =>
  getAddressId(contacts[contactId], type);
