import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { latestOnly } from '~/core/async';
import { type RootState, store } from '~/core/store';
import { setSelection } from '~/models/orders/selection';
import { useNavigation } from '~/routing/useNavigation';
import { OrderDetailsBody } from '../OrderBody/OrderDetailsBody';
import { OrderStatusFooter } from './OrderStatusFooter';

/** The preview of an order, from which its work is started or continued. */
export function OrderScreen() {
  const isLoaded = useOrder();
  return (
    <>
      <OrderDetailsBody isLocked />
      <OrderStatusFooter isLoaded={isLoaded} />
    </>
  );
}

/**
 * Loads the selected order whenever the screen gets the focus, and goes back if no order is selected any more. Answers
 * whether everything has been loaded once.
 */
function useOrder(): boolean {
  const { goBack, onGoBack } = useNavigation();
  const isFocused = useIsFocused();
  const selectedId = useSelector((state: RootState) => state.workOrderSchedulingAssignment.selectedId);
  const [loadedId, setLoadedId] = useState('');
  const [startLoading] = useState(latestOnly);

  // Otherwise the order would stay marked in the list.
  useEffect(() => onGoBack(({ isStepBack }) => isStepBack && setSelection()), [onGoBack]);

  useEffect(() => {
    // While the order's work is open on top, this screen stays. Ending the work closes both.
    if (!isFocused) return;
    if (!selectedId) return goBack();

    // This load isn't cancelled when another screen opens beside the order, since the work can be started all the same.
    const isLatest = startLoading();
    store.dispatch.orders.loadOpen().then(() => isLatest() && setLoadedId(selectedId));
  }, [isFocused, selectedId, goBack, startLoading]);
  return loadedId === selectedId;
}
