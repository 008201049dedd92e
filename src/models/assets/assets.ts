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
  /** The asset that the asset screens show. */
  selectedId: string;
}

const initialState: State = { byId: {}, selectedId: '' };

/** Machines and locations that the orders and the open screens need. */
export const assets = createModel({
  state: initialState,

  reducers: {
    setAssets: (state, assets: Assets) => ({ ...state, byId: { ...state.byId, ...assets } }),
    setSelected: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    /**
     * Loads the assets of the selected order, or of all orders if none is selected. With a selected order it also
     * reloads all assets in the store.
     */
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
        // The order's details show its location even if the lists don't.
        ...(isOpen ? [order.AssetLocationId] : []),
      ]);
      const found = await readAssets(ids);
      await dispatch.assetsText.getAssetsTexts(ids);
      await dispatch.measuringDefinitions.getMeasuringDefinitions(ids);
      if (isOpen && hasList)
        await dispatch.measuringDefinitions.getListedDefinitions(
          distinct((order.AssetList ?? []).map(({ AssetId }) => AssetId)),
        );
      await dispatch.assetModel.getAssetModelData(ids);
      dispatch.assets.setAssets(found);
    },

    /** Loads the assets in the store again, as the asset browser may show one that no order names. */
    async reloadAssets(_: undefined, state): Promise<void> {
      const ids = Object.keys(state.assets.byId);
      const found = await readAssets(ids);
      await dispatch.assetsText.getAssetsTexts(ids);
      await dispatch.assetModel.getAssetModelData(ids);
      dispatch.assets.setAssets(found);
    },

    /** Loads the locations of all orders, if the lists or the details show them. */
    async getWorkOrderLocation(_: undefined, { mobileSettings, workOrderSettings, orders }): Promise<void> {
      const isShown =
        getSettingsByPath(mobileSettings, 'WorkOrders.Fields.ASSET_LOCATION.IsVisible') ||
        getWorkOrderSettingsByPath(workOrderSettings, 'WorkOrderDetails.Fields.ASSET_LOCATION.IsVisible');
      if (isShown) await loadNamed(dispatch, orders.byId, 'AssetLocationId');
    },

    /** Loads the assets of all orders. */
    async getWorkOrderAsset(_: undefined, { workOrderSettings, orders }): Promise<void> {
      const isShown = getWorkOrderSettingsByPath(workOrderSettings, 'Asset.IsVisible');
      if (isShown) await loadNamed(dispatch, orders.byId, 'AssetId');
    },

    /** Loads the assets that aren't in the store yet. */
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

    /** If there is no asset of this type, this answers the one in the store with the same id, whatever its type. */
    async getAssetByIdAndType({ id, type }: { id: string; type: EAssetType }): Promise<AssetRow | undefined> {
      const found = await findAsset(id, type);
      if (found) return found;
      const state = store.getState();
      const Asset = selectAsset(state, id);
      return Asset && { Asset, AssetTexts: selectAssetText(state, id) };
    },

    /** Adds an asset to the store that a screen has read itself. */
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

/** Loads the assets to which a field of the orders refers, with their texts. */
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

/** The id that users see. */
export const getAssetDisplayId = ({ ExternalId, AssetId }: Asset = {}): string => ExternalId || AssetId || '';

/** What an asset is called in the user's language, or its own title if the office has no text in that. */
export const selectAssetTitle = (state: RootState, id?: string): string | undefined =>
  selectAssetText(state, id).Title || selectAsset(state, id)?.Title;

/** An asset with its texts. Has only the id until the asset is loaded. */
export const selectAssetById = createCachedSelector(
  (state, id: string = '') => [id, selectAsset(state, id), selectAssetText(state, id)],
  (id, asset, texts): Asset & { AssetTexts?: RecordOf<'AssetTexts'> } =>
    id ? { AssetId: id, ...asset, AssetTexts: texts } : {},
);
