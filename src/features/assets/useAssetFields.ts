/*
 * Turns an asset into labelled rows for display, each with a key, a value and whether it can be
 * edited. Both hooks start from the asset with its pending changes and use it to select the
 * configuration, whose `Fields` decide what is visible. They differ in the order of the rows: the
 * detail fields follow the configuration, the manufacturer fields a fixed list.
 */
import { useSelector } from 'react-redux';
import { generateKey } from '~/core/labels';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectAssetCategory } from '~/models/assets/assetCategory';
import { getAssetTitle } from '~/models/assets/assetList';
import { getAssetDisplayId } from '~/models/assets/assets';
import { selectMobileAssetConfiguration } from '~/models/assets/mobileAssetConfiguration';
import { selectChangedAsset } from '~/models/assets/pendingChanges';
import { selectStatus } from '~/models/types/statusSet';

/** The asset's own fields that the office has chosen to show, in its order, with the technician's changes. */
export function useDetailFields(assetId: string) {
  const { t } = useTranslation('screens');
  const asset = useSelector((state: RootState) => selectChangedAsset(state, assetId));
  const category = useSelector((state: RootState) => selectAssetCategory(state, asset.AssetCategoryId));
  const status = useSelector((state: RootState) =>
    selectStatus(state, asset.StatusSetId, asset.AssetStatusId),
  );
  const { Fields } = useSelector((state: RootState) => selectMobileAssetConfiguration(state, asset));
  // The keys must equal the `Key` of a configured field, and they are also part of the translation
  // keys. A new detail field needs an entry here, or it stays hidden even if it is configured as
  // visible.
  const values = {
    'Asset.AssetId': generateKey(getAssetDisplayId(asset)),
    'Asset.Title': getAssetTitle({ Asset: asset, AssetTexts: asset.AssetTexts }),
    'Asset.SerialNumber': generateKey(asset.SerialNumber),
    'Asset.AssetStatusId': status,
    'Asset.AssetCategoryId': category?.Title ?? '',
    'Asset.AssetTypeId': asset.Type ?? '',
  };
  // `Object.hasOwn` skips configured keys that have no value here, and also names such as
  // 'toString' that the `in` operator would find on the prototype. The cast of `Key` below relies
  // on this check.
  return Fields.flatMap(({ Key = '', IsVisible, IsEditable = false }) => {
    if (!IsVisible || !Object.hasOwn(values, Key)) return [];
    const key = Key as keyof typeof values;
    return { key, label: t(`Assets.${key}`), value: values[key], isEditable: IsEditable };
  });
}

/**
 * The order of the rows on the screen. Each name is looked up in the configuration as
 * 'Asset.ManufacturerDetails.' plus the name.
 */
const manufacturerFields = ['Name', 'Model', 'PartId', 'SerialId', 'Country', 'Year'] as const;

/** What is known about the manufacturer, as far as the office has chosen to show it. */
export function useManufacturerFields(assetId: string) {
  const { t } = useTranslation('screens');
  const asset = useSelector((state: RootState) => selectChangedAsset(state, assetId));
  const { Fields } = useSelector((state: RootState) => selectMobileAssetConfiguration(state, asset));
  const { ConstructionYear, ConstructionMonth, ...details } = asset.ManufacturerDetails ?? {};
  // The formatted ids must come after the spread, or the raw ones would replace them. The year
  // 2019 with the month '05' gives '2019/5'; without a month, `Number` gives NaN, which the filter
  // drops, and '2019' is left.
  const values = {
    ...details,
    SerialId: generateKey(details.SerialId),
    PartId: generateKey(details.PartId),
    // In old records of the office, a month that nobody has chosen is 0.
    Year: [ConstructionYear, Number(ConstructionMonth)].filter(Boolean).join('/'),
  };
  return manufacturerFields.flatMap(key => {
    const field = Fields.find(({ Key }) => Key === `Asset.ManufacturerDetails.${key}`);
    if (!field?.IsVisible) return [];
    const label = t(`Assets.Asset.ManufacturerDetails.${key}`);
    return { key, label, value: values[key] ?? '', isEditable: !!field.IsEditable };
  });
}
