/*
 * Pairs what an asset has to have done with whether it is done. The first half comes mostly from
 * the list row, the second from selectors on the store, so a row is drawn again when its state
 * there changes. In the asset browser the list entry is left out, and readings are counted by a
 * different function.
 */
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import type { AssetMarks } from '~/kit';
import type { AssetListRow } from '~/models/assets/assetList';
import { getFlattenExtensionFields } from '~/models/assets/extensionFieldValues';
import { areFormsDone, hasForms, selectConfirmedEntries } from '~/models/assets/listEntries';
import { getIsVisible } from '~/models/assets/mobileAssetConfiguration';
import { selectAssetUpdateById, selectIsClassified, withChanges } from '~/models/assets/pendingChanges';
import { countOwnReadings } from '~/models/readings/measuringDefinitions';
import { countReadings } from '~/models/readings/measuringDocuments';
import { isOn } from '~/models/settings/workOrderSettings';
import { AssetDetailsFields } from '~/schema';

/** What is to be done at an asset and what of it is done, and the values of its extension fields. */
export function useAssetDetails(
  { Asset, entry, groups = [], points = [] }: AssetListRow,
  isAssetBrowser: boolean,
): AssetMarks & { extensions: string[] } {
  // Without an entry there is no object check, and the checklists don't count as completed.
  const listed = isAssetBrowser ? undefined : entry;
  const update = useSelector((state: RootState) => selectAssetUpdateById(state, Asset.AssetId));
  const areFieldsShown = useSelector((state: RootState) =>
    getIsVisible(state, Asset, AssetDetailsFields.Asset_ExtensionFields),
  );
  // The values are read from the asset together with its pending update. They become text before
  // the empty ones are filtered out below, so a 0 stays as "0".
  const values = areFieldsShown ? getFlattenExtensionFields(withChanges(Asset, update)) : [];
  // The selectors in this object are hooks: none of them may move behind a condition or an early
  // return.
  return {
    extensions: values.map(String).filter(Boolean),
    hasClassifications: groups.length > 0,
    classificationsCompleted: useSelector((state: RootState) =>
      selectIsClassified(state, Asset.AssetId, isAssetBrowser),
    ),
    hasMeasuringPoints: points.length > 0,
    measuringPointsCompleted: useSelector(
      (state: RootState) =>
        (isAssetBrowser ? countOwnReadings : countReadings)(state, points) === points.length,
    ),
    hasObjectCheck: useSelector(
      (state: RootState) => !!listed && isOn(state, 'Asset.IsAssetListCheckEnabled'),
    ),
    objectChecked: useSelector((state: RootState) =>
      selectConfirmedEntries(state).has(listed?.AssetListId ?? ''),
    ),
    hasChecklists: hasForms(listed),
    checklistsCompleted: useSelector((state: RootState) => !!listed && areFormsDone(state, listed)),
  };
}
