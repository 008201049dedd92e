import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import type { AssetMarks } from '~/kit';
import type { AssetListRow } from '~/models/assets/assetList';
import { getFlattenExtensionFields } from '~/models/assets/extensionFieldValues';
import { areFormsDone, hasForms, selectConfirmedEntries } from '~/models/assets/listEntries';
import { isOn } from '~/models/settings/workOrderSettings';

/** What is to be done at an asset and what of it is done, and the values of its extension fields. */
export function useAssetDetails(
  { Asset, entry, groups = [] }: AssetListRow,
  isAssetBrowser: boolean,
): AssetMarks & { extensions: string[] } {
  const listed = isAssetBrowser ? undefined : entry;
  return {
    extensions: getFlattenExtensionFields(Asset).map(String).filter(Boolean),
    hasClassifications: groups.length > 0,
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
