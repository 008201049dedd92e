import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { selectFilters } from '~/models/orders/filters';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, FILTER_TYPES } from '~/schema';

/** Which of the two order lists the screen shows, and how the user searches, sorts and filters it. */
export function useListFilter() {
  const { isPoolOrder = false } = useRouteParams(ERoute.ORDERS);
  const key = isPoolOrder ? FILTER_TYPES.pool : FILTER_TYPES.orders;
  return { isPoolOrder, key, ...useSelector((state: RootState) => selectFilters(state, key)) };
}
