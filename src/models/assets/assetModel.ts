/*
 * Holds the classification records of those assets that were asked for, and collects an asset's
 * attribute groups from them. Each load replaces the records of the requested assets and leaves
 * those of others in place.
 */
import { Api, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel } from '~/core/store';
import type { RecordOf } from '~/schema';

type ModelData = Record<string, RecordOf<'AssetModelData'>>;

const initialState: { modelData: ModelData } = { modelData: {} };

/** The values that classify the assets in the store. */
export const assetModel = createModel({
  state: initialState,

  reducers: {
    /** Replaces what is held for these assets. */
    setAssetModelData: ({ modelData }, { ids, found }: { ids: string[]; found: ModelData }) => {
      // Old records go even if nothing was found for their asset. With ids ['1'] and an empty
      // result, asset 1 ends up without records instead of keeping outdated ones.
      const others = Object.entries(modelData).filter(([, { AssetId = '' }]) => !ids.includes(AssetId));
      return { modelData: { ...Object.fromEntries(others), ...found } };
    },
  },

  effects: dispatch => ({
    async getAssetModelData(assetIds: string[]): Promise<void> {
      const ids = distinct(assetIds);
      if (!ids.length) return;
      const found = await Api.get('AssetModelData', whereIn('AssetId', ids));
      // An empty result is still stored, while a read without a result changes nothing.
      if (found) dispatch.assetModel.setAssetModelData({ ids, found: Object.fromEntries(found) });
    },
  }),
});

/** The groups of attributes that classify an asset, with its values. */
export const selectAttributeGroups = createCachedSelector(
  (state, assetId: string) => [state.assetModel.modelData, assetId],
  (modelData, assetId) =>
    Object.values(modelData)
      .filter(({ AssetId }) => AssetId === assetId)
      .flatMap(({ AssetAttributeGroups }) => AssetAttributeGroups ?? []),
);
