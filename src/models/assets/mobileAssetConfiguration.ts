import { createCachedSelector } from '~/core/cachedSelector';
import type { RootState } from '~/core/store';
import { AssetDetailsFields, type RecordOf } from '~/schema';
import { createPoolModel } from '../poolModel';
import {
  EXTENSION_FIELD_PREFIX,
  getExtensionFieldIdsByPoolType,
  getExtensionFieldPrefix,
} from './extensionFieldValues';

type Asset = RecordOf<'Asset'>;
type Configuration = RecordOf<'MobileAssetConfiguration'>;
type Fields = NonNullable<Configuration['Fields']>;

/** Which fields of an asset the app shows, and which of them can be edited, by category and type. */
export const mobileAssetConfiguration = createPoolModel(
  'MobileAssetConfiguration',
  'MobileAssetConfiguration',
);

/** The id and the title are always shown. */
const defaultVisibleFields: Fields = [AssetDetailsFields.Asset_AssetId, AssetDetailsFields.Asset_Title].map(
  Key => ({ Key, IsActive: true, IsEditable: true, IsVisible: true, IsMandatory: false }),
);

/** The configuration for the asset's category and type, or else the global one. */
function findConfiguration(
  configurations: Record<string, Configuration>,
  type: string | undefined,
  category: string | undefined,
): Configuration | undefined {
  const all = Object.values(configurations);
  const isMeant = ({ AssetTypeId, AssetCategoryIds = [] }: Configuration) =>
    AssetTypeId === type && (category ? AssetCategoryIds.includes(category) : !AssetCategoryIds.length);
  const global = all.find(({ IsGlobalConfiguration }) => IsGlobalConfiguration);
  return (type && all.find(isMeant)) || global;
}

export const selectMobileAssetConfiguration = createCachedSelector(
  ({ mobileAssetConfiguration }, { Type, AssetCategoryId }: Asset) => [
    mobileAssetConfiguration,
    Type,
    AssetCategoryId,
  ],
  (configurations, type, category) => {
    const { Fields = [], AssetCardLayout = [] } = findConfiguration(configurations, type, category) ?? {};
    const isDefault = ({ Key }: Fields[number]) => defaultVisibleFields.some(field => field.Key === Key);
    return {
      Fields: [...defaultVisibleFields, ...Fields.filter(field => !isDefault(field))],
      AssetCardLayout,
    };
  },
);

/** Whether the office has configured assets, but forgot those of this category. */
export const isConfigurationMissing = (
  { mobileAssetConfiguration: configurations }: RootState,
  { Type, AssetCategoryId }: Asset,
): boolean =>
  !!Type &&
  !!AssetCategoryId &&
  Object.keys(configurations).length > 0 &&
  !findConfiguration(configurations, Type, AssetCategoryId);

const findField = (state: RootState, asset: Asset, key: string) =>
  selectMobileAssetConfiguration(state, asset).Fields.find(({ Key }) => Key === key);

/** Whether the app shows a field or a card of the asset: `getIsVisible(state, asset, 'Asset.Description')`. */
export const getIsVisible = (state: RootState, asset: Asset, key: string): boolean =>
  !!findField(state, asset, key)?.IsVisible;

export const getIsEditable = (state: RootState, asset: Asset, key: string): boolean =>
  !!findField(state, asset, key)?.IsEditable;

export const canEditExtensionFields = (state: RootState, asset: Asset): boolean =>
  getExtensionFieldIdsByPoolType('Asset').some(id => getIsEditable(state, asset, id));

/** The extension fields that the app shows for the asset, in their order. */
export const selectShownExtensionFields = createCachedSelector(
  (state, asset: Asset) => [
    selectMobileAssetConfiguration(state, asset),
    getIsVisible(state, asset, AssetDetailsFields.Asset_ExtensionFields),
  ],
  ({ Fields, AssetCardLayout }, isShown) =>
    AssetCardLayout.filter(
      ({ Key = '', IsActive }) =>
        isShown &&
        IsActive &&
        Key.includes(EXTENSION_FIELD_PREFIX) &&
        Fields.some(field => field.Key === Key && field.IsVisible),
    )
      .toSorted((one, other) => (one.SortingOrder ?? 0) - (other.SortingOrder ?? 0))
      .map(({ Key = '' }) => getExtensionFieldPrefix(Key)),
);
