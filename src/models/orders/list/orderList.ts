import { createCachedSelector } from '~/core/cachedSelector';
import { dateTime } from '~/core/dateTime';
import { getAddress } from '~/core/helpers/maps';
import { generateKey } from '~/core/labels';
import { searchFor } from '~/core/search';
import { compareTexts } from '~/core/sorting';
import type { RootState } from '~/core/store';
import { type EWorkOrderDetailsFields, MobileStatuses, type RecordOf } from '~/schema';
import { findAssetText } from '../../assets/assetsText';
import { extensionFieldEnumIds, getFlattenExtensionFields } from '../../assets/extensionFieldValues';
import { getBusinessesPartnerName } from '../../people/partners';
import { findOrderSettings, getRelevantOrderTypes } from '../../settings/workOrderSettings';
import { findOrder, initialState as noOrders } from '../orders';
import { initialState as noAssignments } from '../workOrderSchedulingAssignment';
import { type ActiveFilter, defaultFilters, getChosen } from './filters';
import { getStatusOrder } from './orderListSort';

/** An assignment with its order: one card of the list. */
interface Line {
  assignment: RecordOf<'WorkOrderSchedulingAssignment'>;
  order: RecordOf<'WorkOrder'>;
}
type Statuses = RootState['status'];

const getStatus = ({ assignment }: Line, statuses: Statuses) =>
  statuses[assignment.WorkOrderSchedulingAssignmentId ?? '']?.MobileStatus || MobileStatuses.OPEN;

/** The value of a line for each filter section. */
const choices: Record<string, (line: Line, statuses: Statuses) => unknown> = {
  Assigned: ({ order }) => order.TeamRoles?.map(({ UserId }) => UserId),
  PriorityId: ({ order }) => order.PriorityId,
  OrderTypeId: ({ order }) => order.OrderTypeId,
  Status: getStatus,
};

/** The dates by which the lists can be filtered and sorted. */
const dates: Record<string, (line: Line) => number | undefined> = {
  PlannedStartDate: ({ assignment }) => assignment.StartDate,
  PlannedEndDate: ({ assignment }) => assignment.EndDate,
  PreferredStartDate: ({ order }) => order.StartDate,
  PreferredEndDate: ({ order }) => order.EndDate,
};

const selectLines = createCachedSelector(
  state => [state.workOrderSchedulingAssignment.byId, state.orders.byId],
  (assignments, orders) =>
    Object.values(assignments).flatMap((assignment): Line[] => {
      const { OrderId = '' } = assignment;
      const order = orders[OrderId] && findOrder(orders, OrderId);
      return order ? [{ assignment, order }] : [];
    }),
);

const getFilter = ({ filters }: RootState, isPool: boolean, isDefault: boolean) =>
  isDefault ? defaultFilters : filters.activeFilters[isPool ? 'pool' : 'orders'];

/** The filtered and sorted list, without the search. It is cached, so that each key stroke only needs a new search. */
const selectSortedLines = createCachedSelector(
  (state, isPool: boolean, isDefault: boolean) => {
    const { filters, sort, orderBy } = getFilter(state, isPool, isDefault);
    const statuses = filters.Status || sort === 'Status' ? state.status : noStatuses;
    const today = new Date().setHours(0, 0, 0, 0);
    return [selectLines(state), state.workOrderSettings, filters, statuses, today, isPool, sort, orderBy];
  },
  (lines, settings, filters, statuses, today, isPool, sort, orderBy) => {
    const types = new Set(getRelevantOrderTypes(settings));
    const tests = toTests(filters, statuses, today);
    const listed = lines.filter(
      line =>
        Boolean(line.order.IsPoolOrder) === isPool &&
        // An order in work keeps settings of its own if the office has taken its type out.
        (types.has(line.order.OrderTypeId ?? '') || Boolean(settings[line.order.OrderId ?? ''])) &&
        tests.every(test => test(line)),
    );
    return sortLines(listed, sort, orderBy, statuses);
  },
);

const noStatuses: Statuses = {};

/** The conditions that a line must meet to match the chosen filters. */
function toTests(filters: ActiveFilter['filters'], statuses: Statuses, today: number) {
  const tests: ((line: Line) => boolean)[] = [];

  for (const [section, read] of Object.entries(choices)) {
    const chosen = getChosen(filters, section);
    if (chosen.length) tests.push(line => isAmong(chosen, read(line, statuses)));
  }

  for (const [section, read] of Object.entries(dates)) {
    const [window] = getChosen(filters, section);
    if (!window) continue;
    const [count, unit] = windows[window] ?? [0, 'day'];
    const end = dateTime(today).add(count, unit).endOf('day').valueOf();
    const isWithin = (date = 0) => date >= today && date <= end;
    tests.push(line => isWithin(read(line)));
  }

  // An order matches if one of all chosen extension fields matches.
  const fields = extensionFieldEnumIds
    .map(field => ({ field, chosen: getChosen(filters, field) }))
    .filter(({ chosen }) => chosen.length);
  if (fields.length) {
    tests.push(({ order }) => fields.some(({ field, chosen }) => isAmong(chosen, order[field])));
  }
  return tests;
}

const windows: Record<string, [count: number, unit: 'week' | 'month']> = {
  WEEK: [1, 'week'],
  '2_WEEKS': [2, 'week'],
  MONTH: [1, 'month'],
};

const isAmong = (chosen: unknown[], value: unknown) =>
  Array.isArray(value) ? value.some(one => chosen.includes(one)) : chosen.includes(value);

function sortLines(lines: Line[], sort: string, orderBy: ActiveFilter['orderBy'], statuses: Statuses) {
  if (!sort) return orderBy === 'desc' ? lines.toReversed() : lines;

  const now = Date.now();
  const toKey = (line: Line) => {
    if (sort === 'Status') return getStatusOrder(getStatus(line, statuses));
    if (sort === 'PriorityId') return line.order.PriorityId ?? '';
    if (sort === 'OrderId') return line.order.ExternalId || line.order.OrderId || '';
    return dates[sort]?.(line) || now;
  };
  const compare = (sort === 'PriorityId' ? compareTexts : byValue) as typeof byValue;
  const direction = orderBy === 'desc' ? -1 : 1;
  return lines
    .map(line => ({ line, key: toKey(line) }))
    .sort((one, other) => direction * compare(one.key, other.key))
    .map(({ line }) => line);
}

const byValue = (one: string | number, other: string | number) => (one < other ? -1 : Number(one > other));

/** The text in which the search looks for an order: what its card shows, as far as the settings let it. */
const selectSearchTexts = createCachedSelector(
  state => [
    selectLines(state),
    state.workOrderSettings,
    state.address,
    state.assets.byId,
    state.assetsText,
    state.partners,
    state.tasks.byId,
  ],
  (lines, settings, addresses, assets, texts, partners, tasks) => {
    const toText = ({ order, assignment }: Line) => {
      const fields = findOrderSettings(settings, order)?.WorkOrderDetails?.Fields;
      const shown = (field: EWorkOrderDetailsFields, id = '') =>
        fields?.some(({ Key, IsVisible }) => Key === field && IsVisible) ? id : '';
      const ofAsset = (id: string) => [
        id,
        assets[id]?.ExternalId,
        findAssetText(texts, id).Title || assets[id]?.Title,
      ];
      return [
        ...[order.OrderId, order.ExternalId, order.OrderTypeId, order.Title],
        ...ofAsset(shown('ASSET_TEXT', order.AssetId)),
        ...ofAsset(shown('ASSET_LOCATION', order.AssetLocationId)),
        getBusinessesPartnerName(partners[shown('PARTNER', order.BusinessPartnerId)] ?? {}),
        getAddress(addresses[shown('ADDRESS', order.AddressId)]),
        ...getFlattenExtensionFields(order),
        ...(assignment.Tags ?? []),
        ...(assignment.TaskIds ?? []).map(id => tasks[id]?.Title),
      ].join('\n');
    };
    return new Map(lines.map(line => [line.assignment, toText(line)]));
  },
);

/**
 * Whether the orders have been loaded since the start, with all that their cards show: otherwise each card would grow several
 * times. Until then nobody knows whether there are any.
 */
export const selectAreOrdersLoaded = ({ orders, workOrderSchedulingAssignment }: RootState) =>
  !orders.isIncomplete &&
  orders.byId !== noOrders.byId &&
  workOrderSchedulingAssignment.byId !== noAssignments.byId;

/**
 * The assignments of the Orders list or the Pool list. With `isDefault` the user's search, filters and sorting are
 * ignored.
 */
export const selectWosaOrders = createCachedSelector(
  (state, isPool: boolean = false, isDefault: boolean = false) => {
    const { search } = getFilter(state, isPool, isDefault);
    return [selectSortedLines(state, isPool, isDefault), search ? selectSearchTexts(state) : null, search];
  },
  (lines, texts, search) => {
    const isFound = searchFor(search);
    return lines
      .map(({ assignment }) => assignment)
      .filter(assignment => !texts || isFound(texts.get(assignment)));
  },
);

/** All assignments with their orders and statuses. */
export const selectWosaAssignments = createCachedSelector(
  state => [selectLines(state), state.status],
  (lines, statuses) =>
    lines.map(line => ({ ...line.assignment, Order: line.order, Status: getStatus(line, statuses) })),
);

/** The orders on which time can be booked: one entry for each assignment that isn't finished. */
export const selectOrders = createCachedSelector(
  state => [selectSortedLines(state, false, true), state.status],
  (lines, statuses) =>
    lines
      .filter(line => getStatus(line, statuses) !== MobileStatuses.FINISHED)
      .map(({ order }) => toOrderItem(order)),
);

/** An order as a picker wants it. */
export const toOrderItem = ({ OrderId = '', ExternalId, OrderTypeId, Title }: RecordOf<'WorkOrder'>) => ({
  key: OrderId,
  value: OrderId,
  title: [[OrderTypeId, generateKey(ExternalId || OrderId)].filter(Boolean).join('-'), Title]
    .filter(Boolean)
    .join(' - '),
});
