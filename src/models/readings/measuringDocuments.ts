import { Api, orThrow } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { editRecord, newestFirst, underOneId } from '~/core/helpers/records';
import { orReport, report } from '~/core/report';
import { createModel, type RootState } from '~/core/store';
import type { RecordOf } from '~/schema';
import { selectCurrentWosa, selectWosaGroupIds } from '../orders/workOrderSchedulingAssignment';
import { readWosaRecords, type WosaRecords } from '../orders/wosaRecords';

type Reading = RecordOf<'MeasuringDocument'>;

const initialState: WosaRecords<'MeasuringDocument'> = {};

interface NewReadings {
  assetId: string;
  /** In the asset browser, readings belong to the asset, whatever order is selected. */
  isAssetBrowser?: boolean;
  /** What the user has changed, by measuring point. An empty text removes the reading. */
  form: Record<string, string>;
  /** The requests raised from readings, by measuring point. */
  ticketIds?: Record<string, string>;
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

    /** Stores the changed readings. If one fails, the others may be stored; the next try overwrites them. */
    async addMeasuringDocuments(changes: NewReadings, state): Promise<void> {
      const written = await Promise.allSettled(
        Object.keys(changes.form).map(pointId => storeReading(changes, pointId, state)),
      );
      await dispatch.measuringDocuments.getMeasuringDocuments();
      const failed = written.find(({ status }) => status === 'rejected');
      if (failed) await orReport(Promise.reject((failed as PromiseRejectedResult).reason));
      report('info', 'notifications:measuringDocuments.changed');
    },
  }),
});

async function storeReading(changes: NewReadings, pointId: string, state: RootState): Promise<unknown> {
  const { assetId, isAssetBrowser, form, ticketIds = {} } = changes;
  const CapturedValue = form[pointId];
  const TicketId = ticketIds[pointId];
  const { WorkOrderSchedulingAssignmentId = '', OrderId } = isAssetBrowser ? {} : selectCurrentWosa(state);
  const heldId = isAssetBrowser ? undefined : selectReadings(state)[pointId]?.MeasuringDocumentId;
  if (!CapturedValue) return heldId && orThrow(Api.delete('MeasuringDocument', heldId));

  const write = (MeasuringDocumentId: string) =>
    editRecord(
      'MeasuringDocument',
      MeasuringDocumentId,
      { CapturedValue, WorkOrderSchedulingAssignmentId, ...(TicketId && { TicketId }) },
      {
        MeasuringDocumentId,
        MeasuringDefinitionId: pointId,
        ObjectId: OrderId || assetId,
        ObjectType: OrderId ? 'WorkOrder' : 'Asset',
        OrganizationId: state.app.user.MainOrganizationId,
        TicketId: '',
      },
    );
  return heldId ? write(heldId) : underOneId(`a reading of ${pointId} for ${OrderId}`, write);
}

/** The newest reading of the open order at each measuring point. */
export const selectReadings = createCachedSelector(
  state => [...selectWosaGroupIds(state).map(id => state.measuringDocuments[id])],
  (...parts): Record<string, Reading> =>
    Object.fromEntries(
      newestFirst(parts.flatMap(part => Object.values(part ?? {})))
        .toReversed()
        .map(reading => [reading.MeasuringDefinitionId ?? '', reading]),
    ),
);

/** How many of these measuring points have been read for the open order. */
export const countReadings = (state: RootState, pointIds: string[]) =>
  pointIds.filter(id => selectReadings(state)[id]?.CapturedValue).length;
