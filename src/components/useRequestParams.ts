import { shallowEqual, useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { selectAsset } from '~/models/assets/assets';
import { selectOrder } from '~/models/orders/orders';
import { EAssetType } from '~/schema';

/** Where a request begins: at this asset, or without one at that of the open order. */
export const useRequestParams = (id?: string) =>
  useSelector((state: RootState): { assetId?: string; locationId?: string } => {
    if (!id) {
      const { AssetId, AssetLocationId } = selectOrder(state);
      return { assetId: AssetId, locationId: AssetLocationId };
    }
    return selectAsset(state, id)?.Type === EAssetType.LOCATION ? { locationId: id } : { assetId: id };
  }, shallowEqual);
