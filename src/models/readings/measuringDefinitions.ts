import { Api, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { dateTime } from '~/core/dateTime';
import { groupBy } from '~/core/helpers/lists';
import { shortNumber } from '~/core/helpers/numbers';
import { createModel, type Dispatch, type RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { notDeleted } from '../assets/assetRows';
import { selectWosaGroupIds } from '../orders/workOrderSchedulingAssignment';
import { selectCodes } from '../types/catalog';

export type MeasuringDefinition = RecordOf<'MeasuringDefinition'>;
type Definitions = Record<string, MeasuringDefinition>;

interface State {
  byId: Definitions;
  /** The points of the assets in the open order's list, and of everything below these assets. */
  ofList: string[];
  /** The readings on the device at each point of the opened and listed assets, whichever order they belong to. */
  readings: Record<string, RecordOf<'MeasuringDocument'>[]>;
}

const initialState: State = { byId: {}, ofList: [], readings: {} };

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
    setReadings: (state, readings: State['readings']) => ({
      ...state,
      readings: { ...state.readings, ...readings },
    }),
    setOfList: (state, ofList: string[]) => ({ ...state, ofList }),
  },

  effects: dispatch => ({
    /** Loads the points of these assets, with the readings there. */
    async getMeasuringDefinitions(assetIds: string[]): Promise<void> {
      await dispatch.measuringDefinitions.getReadings(Object.keys(await load(dispatch, assetIds)));
    },

    /** Loads the readings at these points. */
    async getReadings(ids: string[]): Promise<void> {
      const found = ids.length && (await Api.get('MeasuringDocument', whereIn('MeasuringDefinitionId', ids)));
      if (!found) return;
      const byPoint = groupBy([...found.values()], ({ MeasuringDefinitionId = '' }) => MeasuringDefinitionId);
      dispatch.measuringDefinitions.setReadings(
        Object.fromEntries(ids.map(id => [id, byPoint.get(id) ?? []])),
      );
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

/** Adds the ids of all assets below these, level by level. Deleted ones are left out, since no list shows them. */
async function withAllBelow(assetIds: string[]): Promise<string[]> {
  const found = new Set(assetIds);
  let level = assetIds;
  while (level.length) {
    const parts = whereIn('SuperiorAssetId', level);
    const selection = `${parts.selection} AND ${notDeleted()}`;
    const below = await Api.get('Asset', { ...parts, selection, columns: ['AssetId'] });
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

/** The codes to choose from at a point. Without any a number is read there, also if the point names a catalogue. */
export const selectPointCodes = (state: RootState, { CatalogId, CodeGroupId = '' }: MeasuringDefinition) =>
  selectCodes(state, CatalogId, [CodeGroupId]);

export interface MeasuringPoint extends MeasuringDefinition {
  /**
   * All earlier values, also those that the back end doesn't list yet. Limits only go by `PriorMeasurements`: otherwise a mistyped
   * reading would be the limit of its own correction.
   */
  lastValues?: MeasuringDefinition['PriorMeasurements'];
}

/**
 * The points of an asset with their last values: those from the back end, and the readings on the device that it doesn't list
 * yet. A reading for the open order is no earlier value, unless the user looks at the asset alone.
 */
export const selectPoints = createCachedSelector(
  (state, assetId: string, isAssetBrowser: boolean) => [
    selectMeasuringByAsset(state, assetId),
    state.measuringDefinitions.readings,
    ...(isAssetBrowser ? [] : selectWosaGroupIds(state)),
  ],
  (points, readings, ...present): MeasuringPoint[] =>
    points.map(point => {
      const { MeasuringDefinitionId = '', MeasuringUnit: Unit, PriorMeasurements = [] } = point;
      const isListed = ({ CapturedValue, ChangeControl }: RecordOf<'MeasuringDocument'>) =>
        PriorMeasurements.some(
          prior =>
            shortNumber(prior.CapturedValue ?? '') === shortNumber(CapturedValue ?? '') &&
            dateTime(prior.Date).isSame(dateTime(ChangeControl?.TimeStamp), 'day'),
        );
      const own = (readings[MeasuringDefinitionId] ?? []).filter(
        reading => !present.includes(reading.WorkOrderSchedulingAssignmentId ?? '') && !isListed(reading),
      );
      return {
        ...point,
        lastValues: [
          ...own.map(({ CapturedValue, ChangeControl }) => ({
            CapturedValue,
            Unit,
            Date: ChangeControl?.TimeStamp,
          })),
          ...PriorMeasurements,
        ],
      };
    }),
);

/** How many of these points have been read today without an order. */
export const countOwnReadings = ({ measuringDefinitions: { readings } }: RootState, pointIds: string[]) =>
  pointIds.filter(id =>
    readings[id]?.some(
      ({ ChangeControl, WorkOrderSchedulingAssignmentId }) =>
        !WorkOrderSchedulingAssignmentId && dateTime(ChangeControl?.TimeStamp).isToday(),
    ),
  ).length;
