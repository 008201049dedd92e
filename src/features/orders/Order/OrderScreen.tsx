import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { latestOnly } from '~/core/async';
import { type RootState, store } from '~/core/store';
import { useNavigation } from '~/routing/useNavigation';
import { OrderDetailsBody } from '../OrderBody/OrderDetailsBody';
import { OrderStatusFooter } from './OrderStatusFooter';

/** An order before its work begins or goes on. */
export function OrderScreen() {
  const isLoaded = useOrder();
  return (
    <OrderDetailsBody isLocked>
      <OrderStatusFooter isLoaded={isLoaded} />
    </OrderDetailsBody>
  );
}

/**
 * Loads the selected order, again whenever the screen comes back in front, and goes back when none is selected any more.
 * Answers whether everything is there.
 */
function useOrder(): boolean {
  const { goBack } = useNavigation();
  const isFocused = useIsFocused();
  const selectedId = useSelector((state: RootState) => state.workOrderSchedulingAssignment.selectedId);
  const [loadedId, setLoadedId] = useState('');
  const [startLoading] = useState(latestOnly);

  useEffect(() => {
    // Below an order at work it stays: whoever ends that work closes both.
    if (!isFocused) return;
    if (!selectedId) return goBack();

    // It goes on when something opens beside the order, which can be started all the same.
    const isLatest = startLoading();
    setLoadedId('');
    store.dispatch.orders.loadOpen().then(() => isLatest() && setLoadedId(selectedId));
  }, [isFocused, selectedId, goBack, startLoading]);
  return loadedId === selectedId;
}
