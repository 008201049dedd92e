import type { RootState } from '~/core/store';
import { selectAsset } from '~/models/assets/assets';
import { canBeFilled, hasField, selectExtensionFieldList } from '~/models/assets/extensionField';
import {
  selectMobileAssetConfiguration,
  selectShownExtensionFields,
} from '~/models/assets/mobileAssetConfiguration';
import { selectChangedAsset } from '~/models/assets/pendingChanges';

/**
 * The customer's own fields that the form offers: those in which the asset has a value, or had one. An emptied field keeps an
 * empty list, so that it can be filled in again. A field that never had a value has none.
 */
export function selectEditableExtensionFields(state: RootState, assetId: string) {
  const asset = selectChangedAsset(state, assetId);
  const { Fields } = selectMobileAssetConfiguration(state, asset);
  const definitions = selectExtensionFieldList(state, 'Asset');
  const held = selectAsset(state, assetId) ?? {};
  return selectShownExtensionFields(state, asset).flatMap(name => {
    const definition = definitions.filter(hasField).find(({ Property }) => Property === name);
    if (!definition || !held[definition.Property]) return [];
    const { IsEditable = false, IsMandatory = false } =
      Fields.find(({ Key }) => Key === definition.ExtensionFieldId) ?? {};
    return {
      ExtensionFieldId: definition.Property,
      value: asset[definition.Property] ?? [],
      definition,
      isEditable: IsEditable,
      isMandatory: IsMandatory && canBeFilled(definition),
    };
  });
}
