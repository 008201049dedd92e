import type { Validator } from '~/components/checks/checks';
import { MobileStatuses } from '~/schema';
import { selectOrder } from '../orders/orders';
import { selectMeasuringByAsset } from '../readings/measuringDefinitions';
import { countReadings } from '../readings/measuringDocuments';
import { selectAttributeGroups } from './assetModel';
import { selectConfirmedEntries } from './listEntries';
import { selectIsClassified } from './pendingChanges';

/**
 * The work can't be finished before its assets are confirmed, or classified and read, as the order's settings demand. Where a list
 * has to be confirmed, this is all that counts.
 */
export const assetValidator: Validator<'Asset'> = {
  key: 'Asset',
  isMandatory: settings =>
    !!settings?.Classifications?.IsMandatory ||
    !!settings?.MeasuringDocument?.IsMandatory ||
    !!settings?.IsAssetListCheckEnabled,
  validation({ status, settings = {}, rootState }) {
    if (status !== MobileStatuses.FINISHED) return undefined;
    const { AssetId = '', AssetList = [] } = selectOrder(rootState);

    if (settings.IsAssetList && settings.IsAssetListCheckEnabled) {
      const isValid = selectConfirmedEntries(rootState).size === AssetList.length;
      return { isValid, missingFields: isValid ? [] : ['confirmation'] };
    }
    const assetIds = settings.IsAssetList ? AssetList.map(entry => entry.AssetId ?? '') : [AssetId];
    const isClassified =
      !settings.Classifications?.IsMandatory ||
      assetIds.every(
        id => !selectAttributeGroups(rootState, id).length || selectIsClassified(rootState, id, false),
      );
    // Of a list, what lies below its assets is to be read, too.
    const points = settings.IsAssetList
      ? rootState.measuringDefinitions.ofList
      : selectMeasuringByAsset(rootState, AssetId).map(point => point.MeasuringDefinitionId ?? '');
    const isRead =
      !settings.MeasuringDocument?.IsMandatory || countReadings(rootState, points) === points.length;
    const missingFields = [...(isClassified ? [] : ['classifications']), ...(isRead ? [] : ['documents'])];
    return { isValid: !missingFields.length, missingFields };
  },
};
