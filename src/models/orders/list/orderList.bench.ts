/*
 * Compares the list selector with a plain loop over the same assignments, once for a new search
 * text and once for new filters with a sorting. The app is started one time and its store is only
 * read: each selector run gets a copy of the state with other filters.
 */
import { bench, describe } from 'vitest';
import { manyOrders } from '~tests/manyOrders';
import { startWithOrder } from '~tests/order';
import { type ActiveFilter, defaultFilters } from './filters';
import { selectWosaOrders } from './orderList';

const { store } = await startWithOrder(manyOrders());
const state = store.getState();
const { workOrderSchedulingAssignment, orders, status } = state;

/** Selects the list again, as after a change by the user. */
const show = (filter: Partial<ActiveFilter>) => {
  // With only a search given, `filters` stays the same object as in `defaultFilters`, so the
  // sorted lines can come from the cache.
  const activeFilters = { ...state.filters.activeFilters, orders: { ...defaultFilters, ...filter } };
  return selectWosaOrders({ ...state, filters: { ...state.filters, activeFilters } });
};

const orderOf = ({ OrderId = '' }) => orders.byId[OrderId] ?? {};
/**
 * Makes each search text new, as `check 0` and `check 1`, because a repeated one could be answered
 * from the cache.
 */
let strokes = 0;

describe('a key stroke in the search, 2,000 orders', () => {
  bench('plain loop', () => {
    const search = `check ${strokes++}`;
    Object.values(workOrderSchedulingAssignment.byId).filter(assignment => {
      const { OrderId = '', ExternalId = '', Title = '' } = orderOf(assignment);
      return [OrderId, ExternalId, Title].some(text => text.toLowerCase().includes(search));
    });
  });
  bench('selector', () => {
    show({ search: `check ${strokes++}` });
  });
});

describe('another filter, 2,000 orders sorted by date', () => {
  bench('plain loop', () => {
    Object.values(workOrderSchedulingAssignment.byId)
      .filter(assignment => {
        const { IsPoolOrder, OrderTypeId, PriorityId } = orderOf(assignment);
        const { MobileStatus } = status[assignment.WorkOrderSchedulingAssignmentId ?? ''] ?? {};
        return (
          !IsPoolOrder && OrderTypeId === 'REPAIR' && PriorityId === 'NORMAL' && MobileStatus === 'FINISHED'
        );
      })
      .sort((one, other) => (one.StartDate ?? 0) - (other.StartDate ?? 0));
  });
  bench('selector', () => {
    // These literals are new objects in each run, so the lines have to be filtered and sorted
    // again.
    show({ filters: { PriorityId: ['NORMAL'], Status: ['FINISHED'] }, sort: 'PlannedStartDate' });
  });
});
