/*
 * Joins two selections for the changed asset: the names of the fields to show, which set the
 * order, and the fields that are filled, which bring title and value.
 */
import { useSelector } from 'react-redux';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { selectExtensionFieldAssetList } from '~/models/assets/extensionField';
import { selectShownExtensionFields } from '~/models/assets/mobileAssetConfiguration';
import { selectChangedAsset } from '~/models/assets/pendingChanges';

/** The customer's own fields of an asset that have a value, with the technician's changes. */
export function useExtensionFields(assetId: string) {
  const asset = useSelector((state: RootState) => selectChangedAsset(state, assetId));
  const shown = useSelector((state: RootState) => selectShownExtensionFields(state, asset));
  const filled = useSelector((state: RootState) => selectExtensionFieldAssetList(state, asset, 'Asset'));
  // If A and B are shown and only B is filled, the result is one row for B. A title without a
  // translation falls back to the field's name.
  return shown.flatMap(name => {
    const field = filled.find(({ ExtensionFieldId }) => ExtensionFieldId === name);
    if (!field) return [];
    return { key: name, label: getTranslationByDescription(field.title) || name, value: field.value };
  });
}
