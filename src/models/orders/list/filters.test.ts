/*
 * Checks the filters of the lists through the running app: tests put settings and records in
 * place, dispatch the actions of the filters model, and compare the state or the selectors'
 * answers. Two parts of that state matter. `activeFilters` holds what is chosen for a list, and
 * `filters` holds the sections that its sheet offers, which are missing until the action for that
 * list has run. Each test starts an app of its own, which is stopped afterwards.
 */
import { afterEach, describe, expect, it } from 'vitest';
import type { RecordOf } from '~/schema';
import { startApp } from '~tests/app';
import {
  defaultFilters,
  selectFilters,
  selectInventoryOrganizations,
  selectIsDisabledStock,
} from './filters';
import { getOrderSort, getValidSortOption } from './orderListSort';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

/**
 * The main organisation is listed twice and one entry is empty, so the inventory test can show
 * that neither gives an extra option.
 */
const user = {
  Email: 'ada@example.com',
  Language: 'EN',
  MainOrganizationId: 'north',
  Organizations: ['south', 'north', ''],
};
const label = (Text: string) => [{ Language: 'EN', Text }];

describe('the order lists', () => {
  // Does what happens when the mobile settings arrive, and answers the chosen filters of the
  // lists. A second call shows what a later arrival does to the user's changes.
  const load = async (settings: RecordOf<'MobileSettings'>) => {
    app.store.dispatch.mobileSettings.setMobileSettings(settings);
    await app.store.dispatch.filters.getDefaultOrderFilters();
    return app.store.getState().filters.activeFilters;
  };

  it("start with the filters of the mobile settings, and keep the user's changes", async () => {
    app = await startApp({ user });
    const { dispatch } = app.store;
    const settings = {
      Filtering: { IsFilteringEnabled: true, Filters: ['DISPATCHED', 'OPEN', 'IN_PROGRESS'] },
      Sorting: { IsSortingEnabled: true, SortingBy: 'PlannedStartDate', SortingOrder: 'desc' },
    };
    // DISPATCHED is in the settings but not in the result. The pool gets the same statuses and
    // direction, but sorts by OrderId, because it can't be sorted by the planned start. The
    // backlog keeps its defaults.
    const preset = { ...defaultFilters, orderBy: 'desc', filters: { Status: ['OPEN', 'IN_PROGRESS'] } };
    expect(await load(settings)).toMatchObject({
      orders: { ...preset, sort: 'PlannedStartDate' },
      pool: { ...preset, sort: 'OrderId' },
      backlog: defaultFilters,
    });

    dispatch.filters.setActiveFilters({ key: 'orders', name: 'sort', value: 'Status' });
    // The user drops OPEN and adds PAUSED and a priority. As the sections haven't been loaded yet,
    // the next load joins the statuses of the settings to these: OPEN comes back at the end, and
    // nothing chosen is lost.
    dispatch.filters.setActiveFilters({
      key: 'orders',
      name: 'filters',
      value: { Status: ['IN_PROGRESS', 'PAUSED'], PriorityId: ['low'] },
    });
    expect((await load(settings)).orders).toMatchObject({
      sort: 'Status',
      filters: { Status: ['IN_PROGRESS', 'PAUSED', 'OPEN'], PriorityId: ['low'] },
    });

    // Once the sections are loaded, the settings no longer add anything, so filters that the user
    // has cleared stay cleared.
    await dispatch.filters.getOrderFilters();
    dispatch.filters.setActiveFilters({ key: 'orders', name: 'filters', value: {} });
    expect((await load(settings)).orders.filters).toEqual({});
  });

  // The sheet has no option for PLANNED, yet the settings can still choose it.
  it('also take statuses from the settings that the filter sheet lacks', async () => {
    app = await startApp({ user });
    const Filtering = { IsFilteringEnabled: true, Filters: ['PLANNED'] };
    expect((await load({ Filtering })).orders.filters).toEqual({ Status: ['PLANNED'] });
  });

  // True stands for the pool, which offers three fields. A field that a list doesn't offer is
  // replaced by OrderId.
  it('can be sorted by the fields that they show', async () => {
    app = await startApp();
    expect(getOrderSort(true).map(({ label }) => label)).toEqual(['Work Order ID', 'Priority', 'Status']);
    expect(getOrderSort(false).at(-1)).toEqual({ value: 'PreferredEndDate', label: 'Preferred End' });
    expect(getValidSortOption('PlannedStartDate', false)).toBe('PlannedStartDate');
    expect(getValidSortOption('PlannedStartDate', true)).toBe('OrderId');
  });

  it('can be filtered by the values of their orders', async () => {
    const field = (Property: string, Title: string) => ({
      ExtensionFieldId: `WorkOrder~${Property}`,
      ObjectType: 'WorkOrder',
      Property,
      Title: label(Title),
    });
    // The definitions are stored in another order than the titles expected below. "Empty" has just
    // a blank value and OrderId isn't an extension field, so neither may give a section.
    app = await startApp({
      user,
      records: {
        ExtensionField: [
          field('ExtensionFieldTwo', 'Contract'),
          field('ExtensionFieldOne', 'Access'),
          field('ExtensionFieldThree', 'Empty'),
          field('OrderId', 'No field'),
        ],
        WorkOrder: [
          { OrderId: '1', ExtensionFieldOne: ['A', 'B'], ExtensionFieldThree: [' '] },
          { OrderId: '2', ExtensionFieldOne: ['A'], ExtensionFieldTwo: ['Full'] },
        ],
      },
    });
    const { dispatch, getState } = app.store;
    // The relevant types are PM02 and PM01. PM09 isn't among them, so its priority "low" must be
    // missing, while "high" comes from PM02.
    dispatch.workOrderSettings.setWorkOrderSettings({ one: { RelevantOrderTypes: ['PM02', 'PM01'] } });
    dispatch.orderTypes.setOrderTypes({
      PM02: { OrderType: 'PM02', Descriptions: label('Repair'), Priorities: ['high'] },
      PM01: { OrderType: 'PM01', Descriptions: label('Service') },
      PM09: { OrderType: 'PM09', Priorities: ['low'] },
    });
    dispatch.priority.setPriorities({ low: { PriorityId: 'low' }, high: { PriorityId: 'high' } });
    // Out of order on purpose: the section must rank OPEN before PAUSED and leave out the other
    // two.
    dispatch.statusTypes.setStatusTypes(
      Object.fromEntries(['PAUSED', 'DISPATCHED', 'OPEN', 'PLANNED'].map(id => [id, { StatusTypeId: id }])),
    );

    await dispatch.filters.getOrderFilters();
    const { orders = [], pool = [] } = getState().filters.filters;
    const dates = ['WEEK', '2_WEEKS', 'MONTH'];
    // Each section is cut down to its title followed by its values. "A" occurs in two orders but
    // is offered once.
    expect(orders.map(({ title, data }) => [title, ...data.map(({ value }) => value)])).toEqual([
      ['Status', 'OPEN', 'PAUSED'],
      ['Priority', 'high'],
      ['Preferred Start', ...dates],
      ['Preferred End', ...dates],
      ['Planned Start', ...dates],
      ['Planned End', ...dates],
      ['Work Order Type', 'PM01', 'PM02'],
      ['Access', 'A', 'B'],
      ['Contract', 'Full'],
    ]);
    // The label joins the type's code and its description, and the options are sorted by it.
    expect(orders[6]?.data[0]?.label).toBe('PM01 - Service');
    expect(pool).toEqual([
      { sectionKey: 'Assigned', title: 'Assigned to', data: [{ label: 'Me', value: user.Email }] },
      ...orders,
    ]);
  });
});

// A list counts with each of its entries and a single value as one: two statuses and one date
// window give 3. Choices in one list don't change the count of another.
it('counts the chosen values of a list', async () => {
  app = await startApp();
  const { dispatch, getState } = app.store;
  const value = { Status: ['OPEN', 'PAUSED'], PreferredStartDate: 'WEEK' };
  dispatch.filters.setActiveFilters({ key: 'orders', name: 'filters', value });
  expect(selectFilters(getState(), 'orders')).toEqual({ ...defaultFilters, filters: value, count: 3 });
  expect(selectFilters(getState(), 'pool').count).toBe(0);
  // Nothing was chosen for this list, so these are its own defaults.
  expect(selectFilters(getState(), 'tickets_list')).toMatchObject({ sort: 'TicketId', orderBy: 'desc' });
});

it('offers the user’s organisations in the inventory, and the storage locations of the chosen ones', async () => {
  // "south" has no record and the location "main" has no title, so both must be shown by their
  // ids.
  app = await startApp({
    user,
    records: {
      Organization: [{ OrganizationId: 'north', Name: 'North branch' }],
      StorageLocation: [
        { StorageLocationId: 'van', Title: 'Van 7', OrganizationId: 'north' },
        { StorageLocationId: 'main', OrganizationId: 'north' },
        { StorageLocationId: 'south', OrganizationId: 'south' },
      ],
    },
  });
  const { dispatch, getState } = app.store;
  const options = (index: number) => getState().filters.filters.inventory?.[index]?.data;
  // Before the inventory's sections are loaded there is nothing to update, and the call must not
  // create a part of them.
  await dispatch.filters.updateInventoryFilters(['north']);
  expect(getState().filters.filters).toEqual({});

  await dispatch.filters.getInventoryFilters();
  expect(options(1)).toEqual([
    { label: 'south', value: 'south' },
    { label: 'North branch', value: 'north' },
  ]);
  // No organisation is chosen yet, so no storage locations are offered.
  expect(options(2)).toEqual([]);

  const north = [
    { label: 'Van 7', value: 'van' },
    { label: 'main', value: 'main' },
  ];
  // Both updates start without waiting for each other. The locations must be those of the last
  // call, "north", even if the read for "south" ends later.
  await Promise.all([['south'], ['north']].map(dispatch.filters.updateInventoryFilters));
  expect(options(2)).toEqual(north);

  // Loading the sections anew must fill in the locations of the organisations already chosen,
  // without a separate update.
  const value = { organizations: ['north'], IsDisabledStock: [true] };
  dispatch.filters.setActiveFilters({ key: 'inventory', name: 'filters', value });
  await dispatch.filters.getInventoryFilters();
  expect(options(2)).toEqual(north);
  expect(selectInventoryOrganizations(getState())).toEqual(['north']);
  expect(selectIsDisabledStock(getState())).toBe(true);
});

it('offers the right sections in the other lists', async () => {
  // "b" is stored before "a" but has the higher SortingOrder. "c" is inactive and "d" belongs to
  // work orders, so neither may appear among the ticket statuses.
  app = await startApp({
    records: {
      StatusCategoryType: [
        { StatusCategoryTypeId: 'b', ObjectType: 'Ticket', IsActive: true, SortingOrder: 2 },
        { StatusCategoryTypeId: 'a', ObjectType: 'Ticket', IsActive: true, SortingOrder: 1 },
        { StatusCategoryTypeId: 'c', ObjectType: 'Ticket', IsActive: false },
        { StatusCategoryTypeId: 'd', ObjectType: 'WorkOrder', IsActive: true },
      ],
    },
  });
  const { dispatch, getState } = app.store;
  dispatch.priority.setPriorities({ low: { PriorityId: 'low' } });
  // Each action adds the sections of its own lists and leaves the others, so the state can be
  // compared as a whole at the end.
  await dispatch.filters.getTicketFilters();
  await dispatch.filters.getBacklogFilters();
  await dispatch.filters.getOrderSmartFormFilters();
  await dispatch.filters.getToolsFilters();
  await dispatch.filters.getAssetListFilters();

  const { filters } = getState().filters;
  const offered = Object.entries(filters).map(([list, sections]) => [
    list,
    sections.map(({ sectionKey, data }) => [sectionKey, ...data.map(({ value }) => value)]),
  ]);
  // One action fills both ticket lists. The ticket types are empty because none are in the store,
  // but their section is still there, as are those for order types and tags below.
  const tickets = [['Source', 'CreatedBy', 'Linked'], ['TicketTypeId'], ['StatusCategoryTypeId', 'a', 'b']];
  expect(Object.fromEntries(offered)).toEqual({
    tickets,
    tickets_list: tickets,
    backlog: [['OrderTypeId'], ['PriorityId', 'low']],
    order_smartforms: [['Obligation', 'MANDATORY']],
    tools: [['Tags']],
    assets: [['Assets', 'CLASSIFICATIONS', 'MEASUREMENT_POINTS', 'CHECKLISTS']],
  });
});
