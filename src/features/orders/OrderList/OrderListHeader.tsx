/*
 * Connects the shared list bar to whichever list the route selects: `key` and the sort choices
 * follow `isPoolOrder`, while `count` stays undefined until the orders are loaded.
 */
import { OrderListBar } from '~/components/OrderCard/OrderListBar';
import { store } from '~/core/store';
import { getOrderSort } from '~/models/orders/list/orderListSort';
import { useListFilter } from './useListFilter';

/** The search, the sorting and the filters of the list. */
export function OrderListHeader({ count }: { count: number | undefined }) {
  const { isPoolOrder, key } = useListFilter();
  return (
    <OrderListBar
      list={key}
      count={count}
      sorts={getOrderSort(isPoolOrder)}
      loadFilters={() => store.dispatch.filters.getOrderFilters()}
    />
  );
}
