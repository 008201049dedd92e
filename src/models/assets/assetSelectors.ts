import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import type { RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { selectOrder } from '../orders/orders';
import type { AssetListRow } from './assetList';
import { selectAsset } from './assets';
import { selectAssetText } from './assetsText';

type Asset = RecordOf<'Asset'>;

/** The assets in an order's list, each with the id and the checklists of its list entry. */
export const selectAssetsByAssetList = createCachedSelector(
  (state, list?: RecordOf<'WorkOrder'>['AssetList']) => [state.assets.byId, list],
  (assets, list = []) =>
    list.flatMap(({ AssetId = '', AssetListId, CheckListIds = [] }) => {
      const asset = assets[AssetId];
      return asset ? [{ ...asset, AssetListId, ChecklistIds: CheckListIds }] : [];
    }),
);

export const selectAssetListItemByAssetListId = (state: RootState, assetListId: string) =>
  selectOrder(state).AssetList?.find(entry => entry.AssetListId === assetListId);

/** The ids of the assets that orders refer to. */
export const selectOrderAssetIds = createCachedSelector(
  state => [state.orders.byId],
  orders => distinct(Object.values(orders).map(({ AssetId }) => AssetId)),
);

/** Those of the assets whose position is known, with their addresses. */
export const selectAssetsWithLocation = createCachedSelector(
  (state, rows: AssetListRow[]) => [state.address, rows],
  (addresses, rows) =>
    rows.flatMap(row => {
      const Address = addresses[row.Asset.AddressId ?? ''];
      const Location = { latitude: Number(Address?.Latitude), longitude: Number(Address?.Longitude) };
      return Address && Location.latitude && Location.longitude ? [{ ...row, Address, Location }] : [];
    }),
);

/** The asset above this one: the machine of a part, or the location of a machine. */
export const selectParentAssetInfo = createCachedSelector(
  (state, id: string) => {
    const parentId = selectAsset(state, id)?.SuperiorAssetId;
    return [selectAsset(state, parentId), selectAssetText(state, parentId)];
  },
  (parentAsset, parentAssetText) => ({ parentAsset, parentAssetText }),
);

/** The ids of everything below an asset, without duplicates. The parts of a part come before it. */
export function findAssetChildrenRecursive(assets: Asset[], parentId: string, collected: string[] = []) {
  const children: Record<string, string[]> = {};
  for (const { AssetId = '', SuperiorAssetId = '' } of assets) {
    children[SuperiorAssetId] ??= [];
    children[SuperiorAssetId].push(AssetId);
  }
  const found = new Set(collected);
  const entered = new Set<string>();
  function enter(id: string) {
    if (entered.has(id)) return;
    entered.add(id);
    const own = children[id] ?? [];
    own.forEach(enter);
    for (const child of own) found.add(child);
  }
  enter(parentId);
  return [...found];
}
