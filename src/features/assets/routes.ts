/*
 * Connects the asset feature with the rest of the app. Loading it registers the overview cards
 * through the first import and the asset list card among the order's details cards, and the
 * exported map names the screen for each route. The asset browser and the order's asset list share
 * one screen component.
 */
import './Overview/cards';
import { selectOrder } from '~/models/orders/orders';
import { isOn } from '~/models/settings/workOrderSettings';
import { detailsCards } from '../orders/rules/places';
import { AssetListCard } from './Card/AssetListCard';
import { ClassificationFormScreen } from './Classification/ClassificationFormScreen';
import { AssetDescriptionScreen } from './Edit/AssetDescriptionScreen';
import { AssetDetailsEditScreen } from './Edit/AssetDetailsEditScreen';
import { AssetManufacturerEditScreen } from './Edit/AssetManufacturerEditScreen';
import { AssetListScreen } from './List/AssetListScreen';
import { AssetScreen } from './Overview/AssetScreen';
import { AssetPickerScreen } from './Picker/AssetPickerScreen';
import { AssetHierarchyScreen } from './Tree/AssetHierarchyScreen';

/**
 * Merged by TypeScript into the RouteParams interface of that module. It exists for type checking
 * only and does nothing at run time.
 */
declare module '~/routing/RouteParams' {
  interface RouteParams {
    ASSET_DESCRIPTION: { assetId: string };
    ASSET_DETAILS: { assetId: string };
    CLASSIFICATION_FORM: { assetId: string };
    EDIT_ASSET_MANUFACTURER: { assetId: string };
  }
}

/** The screens of this feature, by route. */
export const assetScreens = {
  ASSETS: AssetScreen,
  ASSET_BROWSER: AssetListScreen,
  ASSET_DESCRIPTION: AssetDescriptionScreen,
  ASSET_DETAILS: AssetDetailsEditScreen,
  ASSET_HIERARCHY: AssetHierarchyScreen,
  ASSET_LIST: AssetListScreen,
  ASSET_PICKER_VIEW: AssetPickerScreen,
  CLASSIFICATION_FORM: ClassificationFormScreen,
  EDIT_ASSET_MANUFACTURER: AssetManufacturerEditScreen,
};

detailsCards.register({
  AssetListCard: {
    // Both settings must be on and the order must list at least one asset. A missing list gives
    // undefined and an empty one 0, and Boolean turns either into false.
    isShown: state =>
      isOn(state, 'Asset.IsVisible') &&
      isOn(state, 'Asset.IsAssetList') &&
      Boolean(selectOrder(state).AssetList?.length),
    Card: AssetListCard,
  },
});
