import { useState } from 'react';
import { useSelector } from 'react-redux';
import { type RootState, store } from '~/core/store';
import { selectRow } from './models/orderParts';

/**
 * The product that was selected when the calling screen was opened, as it stands on the order now. Another one may be
 * selected before the screen has closed.
 */
export function useSelectedRow() {
  const [key] = useState(() => store.getState().products.selected);
  return useSelector((state: RootState) => selectRow(state, key));
}
