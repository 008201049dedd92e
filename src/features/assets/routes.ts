import { selectOrder } from '~/models/orders/orders';
import { isOn } from '~/models/settings/workOrderSettings';
import { detailsCards } from '../orders/rules/places';
import { AssetListCard } from './Card/AssetListCard';
import { AssetListScreen } from './List/AssetListScreen';
import { AssetPickerScreen } from './Picker/AssetPickerScreen';
import { AssetHierarchyScreen } from './Tree/AssetHierarchyScreen';

declare module '~/routing/RouteParams' {
  interface RouteParams {
    /** `assetListItemId` is the asset's entry in the order's list. It is empty outside of that list. */
    ASSETS: { assetListItemId?: string };
  }
}

/** The screens of this feature, by route. */
export const assetScreens = {
  ASSET_BROWSER: AssetListScreen,
  ASSET_HIERARCHY: AssetHierarchyScreen,
  ASSET_LIST: AssetListScreen,
  ASSET_PICKER_VIEW: AssetPickerScreen,
};

detailsCards.register({
  AssetListCard: {
    isShown: state =>
      isOn(state, 'Asset.IsVisible') &&
      isOn(state, 'Asset.IsAssetList') &&
      Boolean(selectOrder(state).AssetList?.length),
    Card: AssetListCard,
  },
});
