import type { Validator } from '~/components/checks/checks';
import { MobileStatuses } from '~/schema';
import { selectOrder } from '../orders/orders';
import { selectAttributeGroups } from './assetModel';
import { selectConfirmedEntries } from './listEntries';
import { selectIsClassified } from './pendingChanges';

/**
 * The work can't be finished before its assets are confirmed or classified, as the order's settings demand. Where a list
 * has to be confirmed, this is all that counts.
 */
export const assetValidator: Validator<'Asset'> = {
  key: 'Asset',
  isMandatory: settings => !!settings?.Classifications?.IsMandatory || !!settings?.IsAssetListCheckEnabled,
  validation({ status, settings = {}, rootState }) {
    if (status !== MobileStatuses.FINISHED) return undefined;
    const { AssetId = '', AssetList = [] } = selectOrder(rootState);

    if (settings.IsAssetList && settings.IsAssetListCheckEnabled) {
      const isValid = selectConfirmedEntries(rootState).size === AssetList.length;
      return { isValid, missingFields: isValid ? [] : ['confirmation'] };
    }
    const assetIds = settings.IsAssetList ? AssetList.map(entry => entry.AssetId ?? '') : [AssetId];
    const isValid =
      !settings.Classifications?.IsMandatory ||
      assetIds.every(
        id => !selectAttributeGroups(rootState, id).length || selectIsClassified(rootState, id, false),
      );
    return { isValid, missingFields: isValid ? [] : ['classifications'] };
  },
};
