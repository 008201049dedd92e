import type { RootState } from '~/core/store';
import { selectAsset } from '~/models/assets/assets';
import { canBeFilled, selectExtensionFieldList } from '~/models/assets/extensionField';
import { getAssetExtensionFields } from '~/models/assets/extensionFieldValues';
import {
  selectMobileAssetConfiguration,
  selectShownExtensionFields,
} from '~/models/assets/mobileAssetConfiguration';
import { selectChangedAsset } from '~/models/assets/pendingChanges';

/**
 * The customer's own fields that the form offers: those for which the office has entered a value. A field that the
 * technician has emptied is offered, too, so that it can be filled in again.
 */
export function selectEditableExtensionFields(state: RootState, assetId: string) {
  const asset = selectChangedAsset(state, assetId);
  const { Fields } = selectMobileAssetConfiguration(state, asset);
  const definitions = selectExtensionFieldList(state, 'Asset');
  const own = getAssetExtensionFields(selectAsset(state, assetId));
  return selectShownExtensionFields(state, asset).flatMap(name => {
    const definition = definitions.find(({ Property }) => Property === name);
    const field = own.find(({ ExtensionFieldId }) => ExtensionFieldId === name);
    if (!definition || !field) return [];
    const { IsEditable = false, IsMandatory = false } =
      Fields.find(({ Key }) => Key === definition.ExtensionFieldId) ?? {};
    const value = asset[field.ExtensionFieldId] ?? [];
    return {
      ...field,
      value,
      definition,
      isEditable: IsEditable,
      isMandatory: IsMandatory && canBeFilled(definition),
    };
  });
}
