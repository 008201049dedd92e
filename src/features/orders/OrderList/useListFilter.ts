import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { selectFilters } from '~/models/orders/list/filters';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, FILTER_TYPES } from '~/schema';

/** Which of the two order lists the screen shows, with its search, sorting and filters. */
export function useListFilter() {
  const { isPoolOrder = false } = useRouteParams(ERoute.ORDERS);
  const key = isPoolOrder ? FILTER_TYPES.pool : FILTER_TYPES.orders;
  return { isPoolOrder, key, ...useSelector((state: RootState) => selectFilters(state, key)) };
}
