/*
 * Keeps partners and their roles in two maps by id, filled on demand from the entries that orders
 * and assets carry. Both effects go through `load`, which reads each kind and merges what it
 * finds: one asks only for ids that the maps lack, the other for all that they hold. The selector
 * then joins entries with the maps, so it depends on an earlier load for its records.
 */
import { Api, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel, type Dispatch } from '~/core/store';
import type { RecordOf } from '~/schema';

type Partners = Record<string, RecordOf<'BusinessPartner'>>;
type Roles = Record<string, RecordOf<'BusinessPartnerRole'>>;

/** A reference to a partner, as in orders and assets. */
interface Entry {
  BusinessPartnerId?: string;
  /**
   * The id of a role, looked up as `BusinessPartnerRoleId`.
   */
  BusinessPartnerRole?: string;
}

interface State {
  BusinessPartnersMap: Partners;
  BusinessPartnerRolesMap: Roles;
}

const initialState: State = { BusinessPartnersMap: {}, BusinessPartnerRolesMap: {} };

/** The partners of the orders and assets that were opened, and their roles. */
export const businessPartner = createModel({
  state: initialState,

  reducers: {
    // Merges, so earlier pages stay. Spreading undefined adds nothing, so a failed read leaves the
    // map as it was and its ids are asked for again next time.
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
    /** Loads the missing partners and roles. If there are more than `limit`, the next call loads the rest. */
    async getBusinessPartnersWithRoles(
      {
        businessPartners,
        offset = 0,
        limit = 200,
      }: { businessPartners: Entry[]; offset?: number; limit?: number },
      { businessPartner },
    ): Promise<void> {
      const { BusinessPartnersMap, BusinessPartnerRolesMap } = businessPartner;
      // Roles are loaded only if at least one entry names a partner.
      if (!businessPartners.some(entry => entry.BusinessPartnerId)) return;
      // The page applies to partners and roles separately. With 250 missing partners the first
      // call reads up to 200, and the next one asks only for those still missing. So `offset` can
      // stay 0: it counts within the missing ids, not within all entries.
      await load(
        dispatch,
        missing(businessPartners, 'BusinessPartnerId', BusinessPartnersMap),
        missing(businessPartners, 'BusinessPartnerRole', BusinessPartnerRolesMap),
        { limit: `${offset},${limit}` },
      );
    },

    /** Reloads all partners and roles in the store. */
    async reloadBusinessPartners(_: undefined, state): Promise<void> {
      const { BusinessPartnersMap, BusinessPartnerRolesMap } = state.businessPartner;
      await load(dispatch, Object.keys(BusinessPartnersMap), Object.keys(BusinessPartnerRolesMap));
    },
  }),
});

async function load(
  { businessPartner }: Dispatch,
  partnerIds: string[],
  roleIds: string[],
  page: { limit?: string } = {},
): Promise<void> {
  // Without ids there is nothing to read, so a call whose records are all held makes no request.
  if (partnerIds.length) {
    const found = await Api.get('BusinessPartner', { ...whereIn('BusinessPartnerId', partnerIds), ...page });
    businessPartner.setBusinessPartner(found && Object.fromEntries(found));
  }
  if (roleIds.length) {
    const found = await Api.get('BusinessPartnerRole', {
      ...whereIn('BusinessPartnerRoleId', roleIds),
      ...page,
    });
    businessPartner.setBusinessPartnerRole(found && Object.fromEntries(found));
  }
}

const missing = (entries: Entry[], name: keyof Entry, held: Record<string, unknown>) =>
  distinct(entries.map(entry => entry[name])).filter(id => !held[id]);

/**
 * Gives one result for each entry, in the same order. A partner or role that isn't loaded is
 * undefined there, so callers must allow for either to be absent.
 */
export const selectBusinessPartnerWithRole = createCachedSelector(
  (state, entries?: Entry[]) => [state.businessPartner, entries],
  ({ BusinessPartnersMap, BusinessPartnerRolesMap }, entries = []) =>
    entries.map(({ BusinessPartnerId = '', BusinessPartnerRole = '' }) => ({
      BusinessPartner: BusinessPartnersMap[BusinessPartnerId],
      BusinessPartnerRole: BusinessPartnerRolesMap[BusinessPartnerRole],
    })),
);
