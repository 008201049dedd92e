import { useSelector } from 'react-redux';
import { DescriptionCard } from '~/components/cards/DescriptionCard';
import type { RootState } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { ReadingScreen } from '../ReadingScreen';

/** A whole description: the given one, or that of the selected order. */
export function OrderDescriptionScreen() {
  const { description: given } = useRouteParams(ERoute.ORDER_DESCRIPTION);
  const own = useSelector((state: RootState) => selectOrder(state).Description);
  return (
    <ReadingScreen>
      <DescriptionCard description={given ?? own} disabled />
    </ReadingScreen>
  );
}
