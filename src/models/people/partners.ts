import { Api, whereIn } from '~/core/api';
import { emptyRecord } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel, type RootState } from '~/core/store';
import type { RecordOf } from '~/schema';

export type Partners = Record<string, RecordOf<'BusinessPartner'>>;

const initialState: Partners = {};

/** The customers of the orders. */
export const partners = createModel({
  state: initialState,

  reducers: {
    setPartners: (_, partners: Partners) => partners,
  },

  effects: dispatch => ({
    async getPartners(_: undefined, { orders }): Promise<void> {
      const ids = Object.values(orders.byId).map(order => order.BusinessPartnerId);
      const found = await readPartners(ids);
      if (found) dispatch.partners.setPartners(found);
    },
  }),
});

/** The partners with these ids. Undefined without ids, or if reading failed. */
export async function readPartners(ids: (string | undefined)[]): Promise<Partners | undefined> {
  const wanted = distinct(ids);
  if (!wanted.length) return undefined;
  const found = await Api.get('BusinessPartner', whereIn('BusinessPartnerId', wanted));
  return found && Object.fromEntries(found);
}

/** The name of a customer or a contact person. */
export const getBusinessesPartnerName = ({
  BusinessPartnerName,
  FirstName,
  LastName,
}: RecordOf<'BusinessPartner'>): string =>
  BusinessPartnerName || [FirstName, LastName].filter(Boolean).join(' ');

export const selectPartner = ({ partners }: RootState, id = ''): RecordOf<'BusinessPartner'> =>
  partners[id] ?? emptyRecord;
