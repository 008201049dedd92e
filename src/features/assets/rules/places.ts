import type { ComponentType } from 'react';
import { createPlaces } from '~/core/createPlaces';
import type { RootState } from '~/core/store';

/** An asset as its overview shows it. */
export interface AssetView {
  assetId: string;
  /** The asset's entry in the order's list; empty outside of that list. */
  assetListItemId: string;
  /** Set in the asset browser, outside of any order. */
  isAssetBrowser: boolean;
  /** The asset can only be looked at. */
  isLocked: boolean;
}

/**
 * A card on the overview of an asset:
 *
 *     assetCards.register({
 *       Hierarchy: { isShown: () => true, Card: HierarchyCard },
 *     });
 */
export interface AssetOverviewCard {
  /** This runs after every change of the store, so keep it fast. */
  isShown: (state: RootState, view: AssetView) => boolean;
  Card: ComponentType<AssetView>;
}

/** The cards of an asset, from top to bottom. */
export const assetCards = createPlaces<AssetOverviewCard>()([
  'Details',
  'Manufacturer',
  'Description',
  'Address',
  'Warranties',
  'Classifications',
  'Measurement',
  'Documents',
  'GisLink',
  'SmartForms',
  'Checklists',
  'OrderHistory',
  'TicketHistory',
  'Hierarchy',
  'Confirmation',
]);
