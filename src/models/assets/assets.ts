import { Api, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel, type Dispatch, type RootState, store } from '~/core/store';
import type { EAssetType, RecordOf } from '~/schema';
import { selectOrder } from '../orders/orders';
import { getSettingsByPath, getWorkOrderSettingsByPath } from '../settings/settingsPath';
import { type AssetRow, type AssetSearch, findAsset, findAssets, findLocationOf } from './assetRows';
import { selectAssetText } from './assetsText';

type Asset = RecordOf<'Asset'>;
type Assets = Record<string, Asset>;

interface State {
  byId: Assets;
  /** The one that the asset screens show. */
  selectedId: string;
}

const initialState: State = { byId: {}, selectedId: '' };

/** Equipment and the places where it stands, as far as the orders and the open screens need it. */
export const assets = createModel({
  state: initialState,

  reducers: {
    setAssets: (state, assets: Assets) => ({ ...state, byId: { ...state.byId, ...assets } }),
    setSelected: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    /** Reads anew what is held, and with it the assets of the selected order or, without one, of all orders. */
    async getWorkAssets(_: undefined, state): Promise<void> {
      const isOnAnywhere = (path: string) =>
        Boolean(getWorkOrderSettingsByPath(state.workOrderSettings, path));
      if (!isOnAnywhere('Asset.IsVisible')) return;

      const order = selectOrder(state);
      const isOpen = Boolean(order.OrderId);
      const hasList =
        isOnAnywhere('Asset.IsAssetList') || (isOpen && isOnAnywhere('UtilitiesManagement.IsVisible'));
      const orders = isOpen ? [order] : Object.values(state.orders.byId);
      const ids = distinct([
        ...(isOpen ? Object.keys(state.assets.byId) : []),
        ...orders.flatMap(({ AssetList }) => (hasList && AssetList?.map(({ AssetId }) => AssetId)) || []),
        ...orders.map(({ AssetId }) => AssetId),
        // The details name the place even where the lists don't.
        ...(isOpen ? [order.AssetLocationId] : []),
      ]);
      const found = await readAssets(ids);
      await dispatch.assetsText.getAssetsTexts(ids);
      await dispatch.measuringDefinitions?.getMeasuringDefinitions(ids);
      await dispatch.assetModel?.getAssetModelData(ids);
      dispatch.assets.setAssets(found);
    },

    /** The places of all orders, if the lists or the details are to name them. */
    async getWorkOrderLocation(_: undefined, { mobileSettings, workOrderSettings, orders }): Promise<void> {
      const isShown =
        getSettingsByPath(mobileSettings, 'WorkOrders.Fields.ASSET_LOCATION.IsVisible') ||
        getWorkOrderSettingsByPath(workOrderSettings, 'WorkOrderDetails.Fields.ASSET_LOCATION.IsVisible');
      if (isShown) await loadNamed(dispatch, orders.byId, 'AssetLocationId');
    },

    /** The equipment of all orders. */
    async getWorkOrderAsset(_: undefined, { workOrderSettings, orders }): Promise<void> {
      const isShown = getWorkOrderSettingsByPath(workOrderSettings, 'Asset.IsVisible');
      if (isShown) await loadNamed(dispatch, orders.byId, 'AssetId');
    },

    /** Reads those that aren't held yet. */
    async getAssets(ids: string[], { assets }): Promise<void> {
      dispatch.assets.setAssets(await readAssets(ids.filter(id => !assets.byId[id])));
    },

    async getAssetById(
      id: string,
    ): Promise<{ Asset: Asset; AssetTexts?: AssetRow['AssetTexts'] } | undefined> {
      const Asset = id ? (await readAssets([id]))[id] : undefined;
      if (!Asset) return undefined;
      dispatch.assets.setAssets({ [id]: Asset });
      return { Asset, AssetTexts: await dispatch.assetsText.getAssetsTextForId(id) };
    },

    /** What is held under the id will do, whatever its type. */
    async getAssetByIdAndType({ id, type }: { id: string; type: EAssetType }): Promise<AssetRow | undefined> {
      const found = await findAsset(id, type);
      if (found) return found;
      const state = store.getState();
      const Asset = selectAsset(state, id);
      return Asset && { Asset, AssetTexts: selectAssetText(state, id) };
    },

    /** Takes up what a screen has read for itself. */
    async insertAsset({ Asset, AssetTexts }: Partial<AssetRow>): Promise<void> {
      if (Asset?.AssetId) dispatch.assets.setAssets({ [Asset.AssetId]: Asset });
      if (AssetTexts?.AssetTextId)
        dispatch.assetsText.setAssetsTexts({ [AssetTexts.AssetTextId]: AssetTexts });
    },

    searchAssets: (search: AssetSearch): Promise<AssetRow[]> => findAssets(search),

    findLocation: (id: string): Promise<AssetRow | undefined> => findLocationOf(id),
  }),
});

async function readAssets(ids: string[]): Promise<Assets> {
  if (!ids.length) return {};
  return Object.fromEntries((await Api.get('Asset', whereIn('AssetId', ids))) ?? []);
}

/** Loads the assets that orders name in a field, with their texts. */
async function loadNamed(
  dispatch: Dispatch,
  orders: Record<string, RecordOf<'WorkOrder'>>,
  field: 'AssetId' | 'AssetLocationId',
) {
  const ids = distinct(Object.values(orders).map(order => order[field]));
  if (!ids.length) return;
  const found = await readAssets(ids);
  await dispatch.assetsText.getAssetsTexts(ids);
  dispatch.assets.setAssets(found);
}

export const selectAsset = ({ assets }: RootState, id = ''): Asset | undefined => assets.byId[id];

/** The id by which people know an asset. */
export const getAssetDisplayId = ({ ExternalId, AssetId }: Asset = {}): string => ExternalId || AssetId || '';

/** The asset with its texts; just the id while it isn't held. */
export const selectAssetById = createCachedSelector(
  (state, id: string = '') => [id, selectAsset(state, id), selectAssetText(state, id)],
  (id, asset, texts): Asset & { AssetTexts?: RecordOf<'AssetTexts'> } =>
    id ? { AssetId: id, ...asset, AssetTexts: texts } : {},
);
