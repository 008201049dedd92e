import { Api, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel } from '~/core/store';
import type { RecordOf } from '~/schema';

type Partners = Record<string, RecordOf<'BusinessPartner'>>;
type Roles = Record<string, RecordOf<'BusinessPartnerRole'>>;

/** As orders and assets name their partners. */
interface Entry {
  BusinessPartnerId?: string;
  BusinessPartnerRole?: string;
}

interface State {
  BusinessPartnersMap: Partners;
  BusinessPartnerRolesMap: Roles;
}

const initialState: State = { BusinessPartnersMap: {}, BusinessPartnerRolesMap: {} };

/** The partners, with their roles, of those orders and assets that were looked at. */
export const businessPartner = createModel({
  state: initialState,

  reducers: {
    setBusinessPartner: (state, partners: Partners | undefined) => ({
      ...state,
      BusinessPartnersMap: { ...state.BusinessPartnersMap, ...partners },
    }),
    setBusinessPartnerRole: (state, roles: Roles | undefined) => ({
      ...state,
      BusinessPartnerRolesMap: { ...state.BusinessPartnerRolesMap, ...roles },
    }),
  },

  effects: dispatch => ({
    /** Reads what is missing. What exceeds the limit comes with the next call. */
    async getBusinessPartnersWithRoles(
      {
        businessPartners,
        offset = 0,
        limit = 200,
      }: { businessPartners: Entry[]; offset?: number; limit?: number },
      { businessPartner },
    ): Promise<void> {
      const { BusinessPartnersMap, BusinessPartnerRolesMap } = businessPartner;
      if (!businessPartners.some(entry => entry.BusinessPartnerId)) return;

      const page = { limit: `${offset},${limit}` };
      const partnerIds = missing(businessPartners, 'BusinessPartnerId', BusinessPartnersMap);
      if (partnerIds.length) {
        const query = { ...whereIn('BusinessPartnerId', partnerIds), ...page };
        const found = await Api.get('BusinessPartner', query);
        dispatch.businessPartner.setBusinessPartner(found && Object.fromEntries(found));
      }
      const roleIds = missing(businessPartners, 'BusinessPartnerRole', BusinessPartnerRolesMap);
      if (roleIds.length) {
        const query = { ...whereIn('BusinessPartnerRoleId', roleIds), ...page };
        const found = await Api.get('BusinessPartnerRole', query);
        dispatch.businessPartner.setBusinessPartnerRole(found && Object.fromEntries(found));
      }
    },
  }),
});

const missing = (entries: Entry[], name: keyof Entry, held: Record<string, unknown>) =>
  distinct(entries.map(entry => entry[name])).filter(id => !held[id]);

export const selectBusinessPartnerWithRole = createCachedSelector(
  (state, entries?: Entry[]) => [state.businessPartner, entries],
  ({ BusinessPartnersMap, BusinessPartnerRolesMap }, entries = []) =>
    entries.map(({ BusinessPartnerId = '', BusinessPartnerRole = '' }) => ({
      BusinessPartner: BusinessPartnersMap[BusinessPartnerId],
      BusinessPartnerRole: BusinessPartnerRolesMap[BusinessPartnerRole],
    })),
);
