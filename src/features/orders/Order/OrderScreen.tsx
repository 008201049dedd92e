import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { useNavigation } from '~/components/navigation/useNavigation';
import type { RootState } from '~/core/store';
import { OrderDetailsBody } from '../OrderBody/OrderDetailsBody';
import { loadOrder } from './loadOrder';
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

  useEffect(() => {
    // Below an order at work it stays: whoever ends that work closes both.
    if (!isFocused) return;
    if (!selectedId) return goBack();

    let isCurrent = true;
    loadOrder().then(() => isCurrent && setLoadedId(selectedId));
    return () => {
      isCurrent = false;
      setLoadedId('');
    };
  }, [isFocused, selectedId, goBack]);
  return loadedId === selectedId;
}
