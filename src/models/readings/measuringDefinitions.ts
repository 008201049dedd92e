import { Api, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { createModel, type Dispatch } from '~/core/store';
import type { RecordOf } from '~/schema';

export type MeasuringDefinition = RecordOf<'MeasuringDefinition'>;
type Definitions = Record<string, MeasuringDefinition>;

interface State {
  byId: Definitions;
  /** The points of the assets in the open order's list, and of everything below these assets. */
  ofList: string[];
}

const initialState: State = { byId: {}, ofList: [] };

/**
 * The measuring points of assets: what the technician reads there, in which unit and within which limits. The catalogues
 * of points at which a code is chosen are loaded with them.
 */
export const measuringDefinitions = createModel({
  state: initialState,

  reducers: {
    setMeasuring: (state, definitions: Definitions) => ({
      ...state,
      byId: { ...state.byId, ...definitions },
    }),
    setOfList: (state, ofList: string[]) => ({ ...state, ofList }),
  },

  effects: dispatch => ({
    /** Loads the points of these assets. */
    async getMeasuringDefinitions(assetIds: string[]): Promise<void> {
      await load(dispatch, assetIds);
    },

    /** Loads the points of the open order's list. */
    async getListedDefinitions(assetIds: string[]): Promise<void> {
      const found = await load(dispatch, await withAllBelow(assetIds));
      dispatch.measuringDefinitions.setOfList(Object.keys(found));
    },
  }),
});

async function load(dispatch: Dispatch, assetIds: string[]): Promise<Definitions> {
  const ids = assetIds.filter(Boolean);
  if (!ids.length) return {};
  const found = Object.fromEntries((await Api.get('MeasuringDefinition', whereIn('ObjectId', ids))) ?? []);
  await dispatch.catalog.getCatalogs(Object.values(found).map(({ CatalogId }) => CatalogId));
  dispatch.measuringDefinitions.setMeasuring(found);
  return found;
}

/** Adds the ids of all assets below these, level by level. */
async function withAllBelow(assetIds: string[]): Promise<string[]> {
  const found = new Set(assetIds);
  let level = assetIds;
  while (level.length) {
    const below = await Api.get('Asset', { ...whereIn('SuperiorAssetId', level), columns: ['AssetId'] });
    // An asset that lies below itself by mistake must not keep this going.
    level = Array.from(below?.keys() ?? []).filter(id => !found.has(id));
    for (const id of level) found.add(id);
  }
  return [...found];
}

/** The points of an asset, always in the same order. */
export const selectMeasuringByAsset = createCachedSelector(
  (state, assetId: string) => [state.measuringDefinitions.byId, assetId],
  (definitions, assetId) =>
    Object.values(definitions)
      .filter(({ ObjectId }) => assetId && ObjectId === assetId)
      .toSorted((one, other) =>
        (one.MeasuringDefinitionId ?? '') < (other.MeasuringDefinitionId ?? '') ? -1 : 1,
      ),
);
