import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { useDraft } from '~/components/form';
import { type RootState, store } from '~/core/store';
import { validateNumber } from '~/models/readings/limits';
import {
  type MeasuringDefinition,
  selectPointCodes,
  selectPoints,
} from '~/models/readings/measuringDefinitions';
import { findStoredWithoutOrder, selectReadings } from '~/models/readings/measuringDocuments';
import { bringBackStaged, dropStaged, getStagedOf, toStagingKey } from '~/models/tickets/staging';
import type { ParamsOf } from '~/routing/RouteParams';
import type { RecordOf } from '~/schema';

const DAY = 24 * 60 * 60_000;

const noReadings: ReturnType<typeof selectReadings> = {};

export const isCoded = (point: MeasuringDefinition) => selectPointCodes(store.getState(), point).length > 0;

/** Neither a value within its limits nor a code needs a request. */
const needsRequest = (point: MeasuringDefinition, value: string) =>
  !isCoded(point) && Boolean(validateNumber(point, value));

/** Whether the back end has processed the reading. Nobody can change it any more. */
export const isSent = (reading?: RecordOf<'MeasuringDocument'>) =>
  reading?.CloudStatusControl?.SentToBackend === 'X';

/** The measuring points of an asset, with their stored readings and with what the user has changed. */
export function useReadings({
  assetId,
  isAssetBrowser = false,
  isLocked = false,
}: ParamsOf<'MEASUREMENT_POINTS'>) {
  const points = useSelector((state: RootState) => selectPoints(state, assetId, isAssetBrowser));
  const readings = useSelector((state: RootState) => (isAssetBrowser ? noReadings : selectReadings(state)));
  /** What the user has typed or chosen. All other rows show what is stored, also if a sync has just changed that. */
  const [given, setGiven] = useState<Record<string, string>>({});
  /** What is left to save of it: a sync may have brought the same reading, or one that is locked. */
  const changes = useMemo(() => {
    const changed = points.flatMap(({ MeasuringDefinitionId: id = '' }) => {
      const [value, reading] = [given[id], readings[id]];
      const isChanged = value !== undefined && value !== (reading?.CapturedValue ?? '');
      return isChanged && !isSent(reading) ? [[id, value] as const] : [];
    });
    return Object.fromEntries(changed);
  }, [given, points, readings]);

  /** The requests that the user raises from readings are staged under this owner, and stored together with the readings. */
  const ticketOwner = useSelector(
    ({ workOrderSchedulingAssignment }: RootState) =>
      `readings~${isAssetBrowser ? 'browser' : workOrderSchedulingAssignment.selectedId}~${assetId}`,
  );
  const raised = useSelector((state: RootState) => getStagedOf(state, ticketOwner).length);
  useEffect(() => () => dropStaged(ticketOwner), [ticketOwner]);

  /** When the user last changed a reading. */
  const changedAt = useRef(0);
  // All rows get the same function, so that a key draws only its own row again. An asset can have hundreds.
  const change = useCallback(
    (point: MeasuringDefinition, value: string) => {
      const { MeasuringDefinitionId: id = '' } = point;
      if (!needsRequest(point, value))
        store.dispatch.ticket.removeStagedTicket(toStagingKey(ticketOwner, id));
      changedAt.current = Date.now();
      const stored = readings[id]?.CapturedValue ?? '';
      setGiven(({ [id]: _held, ...others }) => (value === stored ? others : { ...others, [id]: value }));
    },
    [ticketOwner, readings],
  );

  useDraft(
    isLocked ? undefined : ticketOwner,
    () => {
      const requests = getStagedOf(store.getState(), ticketOwner);
      if (!requests.length && !Object.keys(changes).length) return undefined;
      return { changes, requests, changedAt: changedAt.current };
    },
    async draft => {
      // In the asset browser a reading counts for the day of its save. An older one would be wrong there, but not its request.
      // An earlier version of the app hasn't stored the time.
      const draftedAt = draft.changedAt ?? Date.now();
      const isOld = isAssetBrowser && Date.now() - draftedAt > DAY;
      const drafted = isOld ? {} : draft.changes;
      changedAt.current = Math.max(changedAt.current, draftedAt);
      setGiven(held => ({ ...drafted, ...held }));
      const isNeeded = (id: string) => {
        const point = points.find(({ MeasuringDefinitionId }) => MeasuringDefinitionId === id);
        const typed = given[id];
        return !point || typed === undefined || needsRequest(point, typed);
      };
      await bringBackStaged(
        ticketOwner,
        draft.requests.filter(([id]) => isNeeded(id)),
      );
      if (!isAssetBrowser) return;
      // The app can have ended right after the save. A second one would store these readings twice.
      const stored = await findStoredWithoutOrder(drafted, draftedAt);
      const isStored = (id: string, value: string) => stored.includes(id) && value === drafted[id];
      setGiven(held =>
        Object.fromEntries(Object.entries(held).filter(([id, value]) => !isStored(id, value))),
      );
    },
  );
  return {
    points,
    readings,
    changes,
    isEdited: raised > 0 || Object.keys(changes).length > 0,
    change,
    ticketOwner,
  };
}
