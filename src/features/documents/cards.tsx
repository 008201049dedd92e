/*
 * Fills the documents card for two places: the selected order, whose id is in the store, and an
 * asset, whose id comes with the props.
 */
import { useSelector } from 'react-redux';
import { DocumentsCard } from '~/components/cards/DocumentsCard';
import type { RootState } from '~/core/store';
import type { AssetView } from '../assets/rules/places';

export function OrderDocumentsCard() {
  const objectId = useSelector(({ orders }: RootState) => orders.selectedId);
  return <DocumentsCard container="WorkOrderAttachment" objectId={objectId} />;
}

export const AssetDocumentsCard = ({ assetId }: AssetView) => (
  <DocumentsCard container="AssetAttachment" objectId={assetId} />
);
