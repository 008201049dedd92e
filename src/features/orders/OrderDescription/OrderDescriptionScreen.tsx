import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { selectOrder } from '~/models/orders/orders';
import { DescriptionCard } from '../OrderBody/DescriptionCard';
import { ReadingScreen } from '../ReadingScreen';

/** The whole description of the selected order. */
export function OrderDescriptionScreen() {
  const description = useSelector((state: RootState) => selectOrder(state).Description);
  return (
    <ReadingScreen>
      <DescriptionCard description={description} disabled />
    </ReadingScreen>
  );
}
