import { Api, type Change, changeOf, isOwn, removalOf, save, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { mapValues } from '~/core/helpers/lists';
import { newestFirst } from '~/core/helpers/records';
import { orReport, report } from '~/core/report';
import { createModel, type RootState } from '~/core/store';
import { UtilsManager } from '~/platform';
import type { RecordOf } from '~/schema';
import { selectCurrentWosa, selectWosaGroupIds } from '../orders/workOrderSchedulingAssignment';
import { readWosaRecords, type WosaRecords } from '../orders/wosaRecords';
import { takeStaged } from '../tickets/staging';

const initialState: WosaRecords<'MeasuringDocument'> = {};

interface NewReadings {
  assetId: string;
  /** In the asset browser, readings belong to the asset, whatever order is selected. */
  isAssetBrowser?: boolean;
  /** What the user has changed, by measuring point. An empty text removes the reading. */
  form: Record<string, string>;
  /** The owner of the staged requests that were raised from readings. See `tickets/staging.ts`. */
  ticketOwner?: string;
}

/** The readings at measuring points, by the opened assignments. The parts of a split order share them. */
export const measuringDocuments = createModel({
  state: initialState,

  reducers: {
    setMeasuring: (state, readings: WosaRecords<'MeasuringDocument'>) => ({ ...state, ...readings }),
  },

  effects: dispatch => ({
    async getMeasuringDocuments(_: undefined, state): Promise<void> {
      const found = await readWosaRecords('MeasuringDocument', selectWosaGroupIds(state));
      if (found) dispatch.measuringDocuments.setMeasuring(found);
    },

    /** Stores the changed readings together with the requests that were raised from them. */
    async addMeasuringDocuments(given: NewReadings, state): Promise<void> {
      // The tickets belong to no order.
      const raised = await orReport(takeStaged(given.ticketOwner ?? '', () => ({ detached: true })));
      const stored = given.isAssetBrowser ? {} : selectReadings(state);
      // A reading that names its request is stored, too, if there is one.
      const named = mapValues(raised.ids, (_, pointId) => stored[pointId]?.CapturedValue ?? '');
      const readings = Object.entries({ ...named, ...given.form }).map(([pointId, value]) =>
        toChange(given, { pointId, value, TicketId: raised.ids[pointId] }, state),
      );
      const changes = (await orReport(Promise.all(readings))).flat();
      await orReport(save([...changes, ...raised.changes]));
      raised.finish();
      await dispatch.measuringDocuments.getMeasuringDocuments();
      await dispatch.measuringDefinitions.getMeasuringDefinitions([given.assetId]);
      report('info', 'notifications:measuringDocuments.changed');
    },
  }),
});

interface Reading {
  pointId: string;
  value: string;
  /** The request that was raised from it. */
  TicketId?: string;
}

async function toChange(
  { assetId, isAssetBrowser }: NewReadings,
  { pointId, value, TicketId }: Reading,
  state: RootState,
): Promise<Change[]> {
  const { WorkOrderSchedulingAssignmentId = '', OrderId } = isAssetBrowser ? {} : selectCurrentWosa(state);
  const held = isAssetBrowser
    ? []
    : selectAllReadings(state).filter(reading => reading.MeasuringDefinitionId === pointId);
  // Two people may have read the same point without hearing of each other. Otherwise the older reading would come back.
  if (!value)
    return held.map(({ MeasuringDocumentId = '' }) => removalOf('MeasuringDocument', MeasuringDocumentId));
  const MeasuringDocumentId = held[0]?.MeasuringDocumentId ?? (await UtilsManager.generateUUID());
  return [
    changeOf(
      'MeasuringDocument',
      MeasuringDocumentId,
      { CapturedValue: value, WorkOrderSchedulingAssignmentId, ...(TicketId && { TicketId }) },
      {
        MeasuringDocumentId,
        MeasuringDefinitionId: pointId,
        ObjectId: OrderId || assetId,
        ObjectType: OrderId ? 'WorkOrder' : 'Asset',
        OrganizationId: state.app.user.MainOrganizationId,
        TicketId: '',
      },
    ),
  ];
}

/** Which of these points got the given value after this time, in a reading that belongs to no order. */
export async function findStoredWithoutOrder(form: Record<string, string>, time: number): Promise<string[]> {
  const found = await Api.get('MeasuringDocument', whereIn('MeasuringDefinitionId', Object.keys(form)));
  return Array.from(found?.values() ?? []).flatMap(reading => {
    const { MeasuringDefinitionId: id = '', CapturedValue, ChangeControl } = reading;
    const isWithoutOrder = !reading.WorkOrderSchedulingAssignmentId;
    const isStored = isWithoutOrder && CapturedValue === form[id] && Number(ChangeControl?.TimeStamp) >= time;
    return isStored && isOwn(reading) ? [id] : [];
  });
}

/** All readings of the open order, the newest first. */
const selectAllReadings = createCachedSelector(
  state => selectWosaGroupIds(state).map(id => state.measuringDocuments[id]),
  (...parts) => newestFirst(parts.flatMap(part => Object.values(part ?? {}))),
);

/** The newest reading of the open order at each measuring point. */
export const selectReadings = createCachedSelector(
  state => [selectAllReadings(state)],
  (readings): Record<string, RecordOf<'MeasuringDocument'>> =>
    Object.fromEntries(readings.toReversed().map(reading => [reading.MeasuringDefinitionId ?? '', reading])),
);

/** How many of these measuring points have been read for the open order. */
export const countReadings = (state: RootState, pointIds: string[]) =>
  pointIds.filter(id => selectReadings(state)[id]?.CapturedValue).length;
