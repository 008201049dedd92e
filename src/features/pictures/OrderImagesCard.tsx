/*
 * Connects the general picture card to the order selected in the store, passing the lock through
 * and fixing the type to WorkOrder.
 */
import { useSelector } from 'react-redux';
import { ImagesCard } from '~/components/cards/ImagesCard';
import type { RootState } from '~/core/store';

/** The pictures of the open order. */
export function OrderImagesCard({ isLocked }: { isLocked: boolean }) {
  const objectId = useSelector(({ orders }: RootState) => orders.selectedId);
  return <ImagesCard objectId={objectId} objectType="WorkOrder" isLocked={isLocked} />;
}
