/*
 * Checks which cards the Orders and Pool lists show, in what order, and when a cached list has to
 * be worked out anew. All tests share one started app, in which six orders with known values are
 * added to the many others. Before each test the clock and the filters of both lists are set back,
 * but edits and changed statuses stay. The table of filters therefore has to run before the tests
 * that edit `gate` and change the status of `pipe`.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import type { MobileStatuses, RecordOf } from '~/schema';
import { manyOrders } from '~tests/manyOrders';
import { startWithOrder } from '~tests/order';
import { type ActiveFilter, defaultFilters } from './filters';
import { selectOrders, selectWosaAssignments, selectWosaOrders } from './orderList';

/**
 * A local time counted from 10 March 2026: `at(0, 12)` is noon on that day, and `at(30, 8)` rolls
 * over to 8:00 on 9 April.
 */
const at = (days: number, hours: number, minutes = 0) =>
  new Date(2026, 2, 10 + days, hours, minutes).getTime();

/**
 * Without `status` no status record is made, and the order counts as open. Without `user` the
 * assignment goes to the default user, but an empty `user` stays empty.
 */
interface Given {
  order: RecordOf<'WorkOrder'>;
  /** The planned times of the assignment. */
  start?: number;
  end?: number;
  status?: MobileStatuses;
  user?: string;
}

/** The orders that the tests look for, among two thousand others. */
const given: Record<string, Given> = {
  pipe: {
    order: {
      ExternalId: '30',
      Title: 'Burst pipe (C++)',
      PriorityId: 'urgent',
      ExtensionFieldOne: ['A', 'B'],
    },
    start: at(0, 0, 1),
    end: at(2, 8),
    status: 'PAUSED',
  },
  roof: {
    order: { ExternalId: '200', Title: 'Water Pump', PriorityId: 'High', ExtensionFieldTwo: ['C'] },
    start: at(7, 23, 59),
    end: at(14, 8),
    status: 'FINISHED',
  },
  lift: {
    order: { Title: 'Lift', AddressId: 'harbour', StartDate: at(-3, 8), EndDate: at(30, 8) },
    start: at(-1, 23),
    status: 'PLANNED',
  },
  gate: {
    order: {
      ExternalId: '4',
      Title: 'Gate',
      AssetLocationId: 'YARD',
      PriorityId: 'low',
      StartDate: at(0, 8),
    },
    end: at(0, 9),
  },
  tank: { order: { Title: 'Tank', IsPoolOrder: true, TeamRoles: [{ UserId: 'ada@example.com' }] }, user: '' },
  well: { order: { Title: 'Well', IsPoolOrder: true, PriorityId: 'low' }, status: 'IN_PROGRESS' },
};

let app: Awaited<ReturnType<typeof startWithOrder>>;
beforeAll(async () => {
  // Only `Date` is faked, so real timers still run while the app starts.
  vi.useFakeTimers({ toFake: ['Date'], now: at(0, 12) });
  const many = manyOrders();
  const all = Object.entries(given).map(([OrderId, one]) => ({ OrderId, OrganizationId: 'north', ...one }));
  // The type EMERGENCY has to be in `RelevantOrderTypes`, or the lists would drop all six orders.
  // The two visible fields let the search read the address of `lift` and the location of `gate`.
  app = await startWithOrder({
    ...many,
    WorkOrderSettings: [
      {
        WorkOrderSettingsId: 'emergencies',
        Organizations: ['north'],
        RelevantOrderTypes: ['EMERGENCY'],
        WorkOrderDetails: {
          Fields: [
            { Key: 'ADDRESS', IsVisible: true },
            { Key: 'ASSET_LOCATION', IsVisible: true },
          ],
        },
      },
    ],
    Asset: [...(many.Asset ?? []), { AssetId: 'YARD', Title: 'Loading yard' }],
    Address: [
      ...(many.Address ?? []),
      { AddressId: 'harbour', Street: 'Quay', HouseNumber: '5', City: 'Springfield' },
    ],
    WorkOrder: [
      ...(many.WorkOrder ?? []),
      ...all.map(({ OrderId, OrganizationId, order }) => ({
        OrderId,
        OrganizationId,
        OrderTypeId: 'EMERGENCY',
        ...order,
      })),
    ],
    WorkOrderSchedulingAssignment: [
      ...(many.WorkOrderSchedulingAssignment ?? []),
      ...all.map(({ OrderId, OrganizationId, start, end, user = 'ada@example.com' }) => ({
        OrderId,
        OrganizationId,
        WorkOrderSchedulingAssignmentId: `to ${OrderId}`,
        StartDate: start,
        EndDate: end,
        UserId: user,
      })),
    ],
    Status: [
      ...(many.Status ?? []),
      ...all.flatMap(({ OrderId, status }) =>
        status
          ? {
              StatusId: `to ${OrderId}`,
              WorkOrderSchedulingAssignmentId: `to ${OrderId}`,
              MobileStatus: status,
              OrderId,
            }
          : [],
      ),
    ],
  });
});
afterAll(async () => {
  await app.stop();
  vi.useRealTimers();
});
beforeEach(() => {
  vi.setSystemTime(at(0, 12));
  app.store.dispatch.filters.setDefaultFilters({ orders: defaultFilters, pool: defaultFilters });
});

const list = (isPool = false) => selectWosaOrders(app.store.getState(), isPool).map(({ OrderId }) => OrderId);

const emergencies = { OrderTypeId: ['EMERGENCY'] };
/**
 * In the sequence of `given`, which an unsorted list keeps. `tank` and `well` are missing because
 * they are pool orders.
 */
const own = ['pipe', 'roof', 'lift', 'gate'];

// Each row gives a filter and the ids that it must find, in order. WEEK runs from the start of 10
// March to the end of 17 March: `pipe` at 00:01 on the first day and `roof` at 23:59 on the last
// are in, `lift` at 23:00 on 9 March is out. Numbers are compared as texts, so '200' comes before
// '30' and '4', and `lift`, which has none, is placed by its id. `gate` has no planned start and
// is sorted as if it were now, noon, between `pipe` and `roof`.
it.each<[string, Partial<ActiveFilter>, string[]]>([
  ['a type', { filters: emergencies }, own],
  ['priorities', { filters: { PriorityId: ['urgent', 'low'] } }, ['pipe', 'gate']],
  ['a status', { filters: { Status: ['PAUSED', 'PLANNED'] } }, ['pipe', 'lift']],
  ['open, which includes orders without a status', { filters: { Status: ['OPEN'] } }, ['pump', 'gate']],
  ['a planned start this week', { filters: { PlannedStartDate: 'WEEK' } }, ['pipe', 'roof']],
  ['a planned end in two weeks', { filters: { PlannedEndDate: '2_WEEKS' } }, ['pipe', 'roof', 'gate']],
  ['a preferred end this month', { filters: { PreferredEndDate: 'MONTH' } }, ['lift']],
  ['a preferred start in an unknown window: today', { filters: { PreferredStartDate: '?' } }, ['gate']],
  [
    'one of two extension fields',
    { filters: { ExtensionFieldOne: ['B'], ExtensionFieldTwo: ['C'] } },
    ['pipe', 'roof'],
  ],
  ['several sections', { filters: { ...emergencies, PriorityId: ['low'], Status: ['OPEN'] } }, ['gate']],
  ['a text, in capitals or not', { search: 'PUMP' }, ['pump', 'roof']],
  ['a text with special characters', { search: '(c++)' }, ['pipe']],
  ['a text that would be a slow regular expression', { search: '(a+)+$' }, []],
  ['words of its title and of an address that the card shows', { search: 'quay 5 LIFT ' }, ['lift']],
  ['a location that only has a title of its own', { search: 'yard' }, ['gate']],
  ['an address that it hides', { search: 'long road' }, []],
  ['a number', { search: '200', filters: emergencies }, ['roof']],
  ['the status', { filters: emergencies, sort: 'Status' }, ['lift', 'gate', 'pipe', 'roof']],
  ['the status', { filters: emergencies, sort: 'Status', orderBy: 'desc' }, ['roof', 'pipe', 'gate', 'lift']],
  ['the priority', { filters: emergencies, sort: 'PriorityId' }, ['lift', 'roof', 'gate', 'pipe']],
  ['the number', { filters: emergencies, sort: 'OrderId' }, ['roof', 'pipe', 'gate', 'lift']],
  ['the planned start', { filters: emergencies, sort: 'PlannedStartDate' }, ['lift', 'pipe', 'gate', 'roof']],
  ['nothing, in reverse order', { filters: emergencies, orderBy: 'desc' }, own.toReversed()],
])('finds among 2,000 orders by %s: %j', (_, filter, found) => {
  app.store.dispatch.filters.setDefaultFilters({ orders: { ...defaultFilters, ...filter } });
  expect(list()).toEqual(found);
});

it('keeps pool orders in a separate list, and filters them by the members of the team', () => {
  expect(list(true)).toEqual(['tank', 'well']);
  // `Assigned` reads the team of the order, not the user of the assignment: `well` has the same
  // user but no team, so it drops out.
  app.store.dispatch.filters.setActiveFilters({
    key: 'pool',
    name: 'filters',
    value: { Assigned: ['ada@example.com'] },
  });
  expect(list(true)).toEqual(['tank']);
  // The pool filter leaves this list alone: 2,001 shared orders and the four in `own`.
  expect(list()).toHaveLength(2005);
});

it('searches and filters the edited version of an order, which its card shows', async () => {
  const { dispatch } = app.store;
  const search = (value: string) => {
    dispatch.filters.setActiveFilters({ key: 'orders', name: 'search', value });
    return list();
  };
  app.device.goOffline();
  // The edits below take no order id, so the order has to be selected first.
  dispatch.orders.setSelectedId('gate');
  await dispatch.orders.editOrderExtensionFields({ ExtensionFieldOne: 'Ring twice' });
  await dispatch.orders.editOrder({ Asset: {}, Priority: 'urgent' });
  expect(search('gate')).toEqual(['gate']);
  // Both sections have to match, so the order is only found if both edits have reached the list.
  dispatch.filters.setDefaultFilters({
    orders: { ...defaultFilters, filters: { ExtensionFieldOne: ['Ring twice'], PriorityId: ['urgent'] } },
  });
  expect(list()).toEqual(['gate']);
});

it('answers the same list until something in it has changed', () => {
  const { dispatch, getState } = app.store;
  const select = () => selectWosaOrders(getState());
  const filter = (filters: ActiveFilter['filters']) =>
    dispatch.filters.setActiveFilters({ key: 'orders', name: 'filters', value: filters });

  // No filter or sorting uses the status yet, so a new status must not lead to a new list. Nor may
  // selecting the pool list push this one out of the cache.
  const all = select();
  dispatch.status.addStatus({ 'to pipe': { MobileStatus: 'IN_PROGRESS' } });
  dispatch.orders.setSelectedId('pipe');
  selectWosaOrders(getState(), true);
  expect(select()).toBe(all);

  // Now the statuses are an input of the list, and each change to them counts. `well` is in work
  // too, but belongs to the pool.
  filter({ Status: ['IN_PROGRESS'] });
  expect(list()).toEqual(['pipe']);
  dispatch.status.addStatus({ 'to pipe': { MobileStatus: 'PAUSED' } });
  expect(list()).toEqual([]);
  // As an order that was just created on this device.
  dispatch.status.addStatus({ 'to pipe': { MobileStatus: 'DISPATCHED' } });
  filter({ Status: ['OPEN'] });
  expect(list()).toContain('pipe');

  filter({ PlannedStartDate: 'WEEK' });
  expect(list()).toEqual(['pipe', 'roof']);
  // Nothing in the store changes here. The new day alone moves the window to 11 to 18 March, so
  // `pipe`, planned for 10 March, must leave the list.
  vi.setSystemTime(at(1, 0));
  expect(list()).toEqual(['roof']);
});

it('offers all unfinished orders for time entries and all assignments for the map, whatever the filters are', () => {
  const { dispatch, getState } = app.store;
  dispatch.filters.setActiveFilters({ key: 'orders', name: 'search', value: 'nothing' });
  // `roof` and two thousand others are left out as finished, `tank` and `well` as pool orders.
  // `lift` has no external number, so its title shows the id.
  expect(selectOrders(getState()).map(({ title }) => title)).toEqual([
    'REPAIR-pump - Mend the pump',
    'EMERGENCY-30 - Burst pipe (C++)',
    'EMERGENCY-lift - Lift',
    'EMERGENCY-4 - Gate',
  ]);
  const assignments = selectWosaAssignments(getState());
  // The 2,005 assignments of the Orders list and the two of the pool, finished ones included.
  expect(assignments).toHaveLength(2007);
  expect(assignments.at(-1)).toMatchObject({
    WorkOrderSchedulingAssignmentId: 'to well',
    Order: { Title: 'Well' },
    Status: 'IN_PROGRESS',
  });
});
