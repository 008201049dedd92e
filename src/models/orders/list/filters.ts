import { Api, whereIn } from '~/core/api';
import { latestOnly } from '~/core/async';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel, type RootState, store } from '~/core/store';
import type { FilterSection } from '~/kit';
import { FILTER_TYPES, InventorySections, type RecordOf } from '~/schema';
import { toShownStatus } from '../shownStatus';
import {
  getAssetSections,
  getBacklogSections,
  getInventorySections,
  getOrderSections,
  getPoolSections,
  getSmartFormSections,
  getTicketSections,
  getToolSections,
  sortByLabel,
} from './filterSections';
import { getValidSortOption } from './orderListSort';

/** The search, the sorting and the filters of a list. */
export interface ActiveFilter {
  search: string;
  /** The value of the chosen sort option. */
  sort: string;
  orderBy: 'asc' | 'desc';
  /** Whether the filter bar shows its search field or its sorting. */
  stage: 'search' | 'sort';
  /** Chosen values by section: a list, or a single value for a radio group. `getChosen` reads both. */
  filters: { [section: string]: unknown };
}

type ActiveFilters = Record<FILTER_TYPES, ActiveFilter>;
type Sections = { [List in FILTER_TYPES]?: FilterSection[] };

/** A change to one field of a list's record. */
type Change = {
  [Name in keyof ActiveFilter]: { key: FILTER_TYPES; name: Name; value: ActiveFilter[Name] };
}[keyof ActiveFilter];

interface State {
  activeFilters: ActiveFilters;
  /** The sections of the filter sheets. Each list gets its sections when its sheet is opened. */
  filters: Sections;
}

export const defaultFilters: ActiveFilter = {
  search: '',
  sort: '',
  orderBy: 'asc',
  stage: 'search',
  filters: {},
};

const initialState: State = {
  activeFilters: {
    ...(Object.fromEntries(Object.values(FILTER_TYPES).map(list => [list, defaultFilters])) as ActiveFilters),
    tickets_list: { ...defaultFilters, sort: 'TicketId', orderBy: 'desc', stage: 'sort' },
  },
  filters: {},
};

const startLoadingLocations = latestOnly();

/** The filters of all lists. They are kept when screens are closed and after syncs. */
export const filters = createModel({
  state: initialState,

  reducers: {
    setDefaultFilters: (state, records: Partial<ActiveFilters>) => ({
      ...state,
      activeFilters: { ...state.activeFilters, ...records },
    }),
    setActiveFilters: (state, { key, name, value }: Change) => ({
      ...state,
      activeFilters: {
        ...state.activeFilters,
        [key]: { ...state.activeFilters[key], [name]: value },
      },
    }),
    setFilters: (state, sections: Sections) => ({ ...state, filters: { ...state.filters, ...sections } }),
  },

  effects: dispatch => ({
    /**
     * Sets the filters and the sorting of the order lists as the mobile settings say, until the user opens a filter
     * sheet.
     */
    async getDefaultOrderFilters(_: undefined, { filters, mobileSettings }): Promise<void> {
      if (Object.keys(filters.filters).length) return;

      const { orders, pool } = filters.activeFilters;
      dispatch.filters.setDefaultFilters({
        orders: preset(orders, mobileSettings, false),
        pool: preset(pool, mobileSettings, true),
      });
    },

    async getOrderFilters(_: undefined, state): Promise<void> {
      const orders = await getOrderSections(state);
      dispatch.filters.setFilters({ orders, pool: [...getPoolSections(state), ...orders] });
    },

    async getTicketFilters(_: undefined, state): Promise<void> {
      const tickets = await getTicketSections(state);
      dispatch.filters.setFilters({ tickets, tickets_list: tickets });
    },

    async getBacklogFilters(_: undefined, state): Promise<void> {
      dispatch.filters.setFilters({ backlog: getBacklogSections(state) });
    },

    async getOrderSmartFormFilters(): Promise<void> {
      dispatch.filters.setFilters({ order_smartforms: getSmartFormSections() });
    },

    async getToolsFilters(_: undefined, state): Promise<void> {
      dispatch.filters.setFilters({ tools: getToolSections(state) });
    },

    async getAssetListFilters(): Promise<void> {
      dispatch.filters.setFilters({ assets: getAssetSections() });
    },

    async getInventoryFilters(_: undefined, state): Promise<void> {
      dispatch.filters.setFilters({ inventory: await getInventorySections(state) });
      await dispatch.filters.updateInventoryFilters(selectInventoryOrganizations(store.getState()) ?? []);
    },

    /** Offers the storage locations of these organisations. */
    async updateInventoryFilters(organizationIds: string[]): Promise<void> {
      if (!organizationIds.length) return;
      const isLatest = startLoadingLocations();
      const found = await Api.get('StorageLocation', whereIn('OrganizationId', organizationIds));
      const { inventory } = store.getState().filters.filters;
      if (!found || !inventory || !isLatest()) return;

      const data = Array.from(found.values(), ({ Title, StorageLocationId = '' }) => ({
        label: Title || StorageLocationId,
        value: StorageLocationId,
      }));
      dispatch.filters.setFilters({
        inventory: inventory.map(section =>
          section.sectionKey === InventorySections.storageLocations
            ? { ...section, data: sortByLabel(data) }
            : section,
        ),
      });
    },
  }),
});

/** Adds the filters and the sorting of the settings to a list's record. A sorting that the user has chosen stays. */
function preset(
  record: ActiveFilter,
  { Filtering, Sorting }: RecordOf<'MobileSettings'>,
  isPool: boolean,
): ActiveFilter {
  const statuses = (Filtering?.IsFilteringEnabled && Filtering.Filters) || [];
  const Status = distinct([...getChosen(record.filters, 'Status'), ...statuses.map(toShownStatus)]);
  return {
    ...record,
    ...(statuses.length && { filters: { ...record.filters, Status } }),
    ...(Sorting?.IsSortingEnabled &&
      !record.sort && {
        sort: getValidSortOption(Sorting.SortingBy, isPool),
        orderBy: Sorting.SortingOrder === 'desc' ? 'desc' : 'asc',
      }),
  };
}

/** The chosen values of a section, as a list. */
export const getChosen = (filters: ActiveFilter['filters'], section: string) =>
  [filters[section] ?? []].flat() as string[];

/** A list's record, with the number of all chosen values. */
export const selectFilters = createCachedSelector(
  (state, list: FILTER_TYPES) => [state.filters.activeFilters[list]],
  record => ({ ...record, count: Object.values(record.filters).flat().length }),
);

const selectInventoryChoice = ({ filters }: RootState, section: InventorySections) =>
  filters.activeFilters.inventory.filters[section] as unknown[] | undefined;

/** Whether the inventory hides products that are out of stock. */
export const selectIsDisabledStock = (state: RootState) =>
  selectInventoryChoice(state, 'IsDisabledStock')?.[0] === true;

export const selectInventoryOrganizations = (state: RootState) =>
  selectInventoryChoice(state, 'organizations') as string[] | undefined;

export const selectInventoryStorageLocations = (state: RootState) =>
  selectInventoryChoice(state, 'storageLocations') as string[] | undefined;
