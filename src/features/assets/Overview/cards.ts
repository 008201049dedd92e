/*
 * Pairs each overview card of an asset with the rule that decides whether it is shown, and
 * registers the pairs when the module is loaded. It exports nothing, so it must be imported for
 * its effect, as the feature's routes do. The rules are plain functions of the state and the view,
 * not hooks, and can therefore be called outside of a component.
 */
import type { RootState } from '~/core/store';
import { selectAttributeGroups } from '~/models/assets/assetModel';
import { selectAsset, selectAssetById } from '~/models/assets/assets';
import { selectGisLinkUrl } from '~/models/assets/gisLink';
import { getIsVisible } from '~/models/assets/mobileAssetConfiguration';
import { selectChecklists } from '~/models/checklists/listed';
import { isOn } from '~/models/settings/workOrderSettings';
import { AssetDetailsFields } from '~/schema';
import { isDemanded } from '../rules/isDemanded';
import { type AssetView, assetCards } from '../rules/places';
import { ConfirmationCard } from './ConfirmationCard';
import { AssetAddressCard, DetailsCard, ManufacturerCard, WarrantyCards } from './DataCards';
import {
  AssetChecklistsCard,
  AssetFormsCard,
  ClassificationsCard,
  DescriptionCard,
  GisLinkCard,
  HierarchyCard,
} from './LinkCards';

/** Whether the asset's configuration shows a card. */
const isConfigured =
  (key: AssetDetailsFields) =>
  (state: RootState, { assetId }: AssetView) =>
    getIsVisible(state, selectAssetById(state, assetId), key);

const always = () => true;

// A rule that passes doesn't promise visible content: ManufacturerCard and AssetAddressCard still
// return null when they have nothing to show.
assetCards.register({
  Details: { isShown: always, Card: DetailsCard },
  Manufacturer: {
    isShown: isConfigured(AssetDetailsFields.Asset_ManufacturerDetails),
    Card: ManufacturerCard,
  },
  Description: { isShown: isConfigured(AssetDetailsFields.Asset_Description), Card: DescriptionCard },
  Address: { isShown: isConfigured(AssetDetailsFields.Asset_Address), Card: AssetAddressCard },
  Warranties: { isShown: isConfigured(AssetDetailsFields.Asset_Warranties), Card: WarrantyCards },
  Classifications: {
    // The brackets are needed because && binds tighter than ||; without them a configured card
    // would show for an asset with no attribute groups. With the card not configured but demanded
    // by the order and one group present, (false || true) && 1 > 0 shows it. In the asset browser
    // isDemanded is false, and the card stays hidden.
    isShown: (state, view) =>
      (isConfigured(AssetDetailsFields.Asset_Classifications)(state, view) ||
        isDemanded(state, view, 'Classifications')) &&
      selectAttributeGroups(state, view.assetId).length > 0,
    Card: ClassificationsCard,
  },
  GisLink: {
    // The empty object stands in for an asset that isn't found, so the selector gets an object in
    // either case.
    isShown: (state, { assetId }) => !!selectGisLinkUrl(state, selectAsset(state, assetId) ?? {}),
    Card: GisLinkCard,
  },
  SmartForms: { isShown: (_, { isAssetBrowser }) => !isAssetBrowser, Card: AssetFormsCard },
  Checklists: {
    isShown: (state, { assetId, isAssetBrowser }) =>
      !isAssetBrowser && selectChecklists(state, assetId).length > 0,
    Card: AssetChecklistsCard,
  },
  Hierarchy: { isShown: always, Card: HierarchyCard },
  Confirmation: {
    // An empty assetListItemId means that there is no list entry, and ConfirmationCard needs one
    // to send back with the new mark.
    isShown: (state, { assetListItemId }) =>
      !!assetListItemId && isOn(state, 'Asset.IsAssetList') && isOn(state, 'Asset.IsAssetListCheckEnabled'),
    Card: ConfirmationCard,
  },
});
