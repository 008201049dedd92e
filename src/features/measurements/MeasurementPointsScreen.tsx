import { useCallback, useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { FormFrame, useSaving } from '~/components/form';
import { numberOf } from '~/core/helpers/numbers';
import { type RootState, store } from '~/core/store';
import { revealInvalid } from '~/device/focus/fields';
import { validateNumber } from '~/models/readings/limits';
import {
  type MeasuringDefinition,
  selectPointCodes,
  selectPoints,
} from '~/models/readings/measuringDefinitions';
import { selectReadings } from '~/models/readings/measuringDocuments';
import { isOn } from '~/models/settings/workOrderSettings';
import { dropStaged, getStagedOf, toStagingKey } from '~/models/tickets/staging';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { MeasurementPointRow } from './MeasurementPointRow';

const noReadings: ReturnType<typeof selectReadings> = {};

const isCoded = (point: MeasuringDefinition) => selectPointCodes(store.getState(), point).length > 0;

/** The measuring points of an asset, each with the value that was read for the open order. */
export function MeasurementPointsScreen() {
  const { assetId, isAssetBrowser = false, isLocked = false } = useRouteParams(ERoute.MEASUREMENT_POINTS);
  const points = useSelector((state: RootState) => selectPoints(state, assetId, isAssetBrowser));
  const readings = useSelector((state: RootState) => (isAssetBrowser ? noReadings : selectReadings(state)));
  /** What the user has typed or chosen. All other rows show what is stored, also if a sync has just changed that. */
  const [changes, setChanges] = useState<Record<string, string>>({});
  const [isSaving, setSaving] = useState(false);
  const owner = useSelector(
    ({ workOrderSchedulingAssignment }: RootState) =>
      `readings~${isAssetBrowser ? '' : workOrderSchedulingAssignment.selectedId}~${assetId}`,
  );
  const raised = useSelector((state: RootState) => getStagedOf(state, owner).length);
  const save = useSaving(raised > 0 || Object.keys(changes).length > 0);
  const canRaise = useSelector(
    (state: RootState) =>
      !isLocked && isOn(state, 'Asset.MeasuringDocument.HasTicketCreation', undefined, isAssetBrowser),
  );
  useEffect(() => () => dropStaged(owner), [owner]);
  useEffect(() => {
    store.dispatch.measuringDefinitions.getMeasuringDefinitions([assetId]);
  }, [assetId]);

  async function submit() {
    const isUnread = (point: MeasuringDefinition) => {
      const value = changes[point.MeasuringDefinitionId ?? ''];
      return value && !isCoded(point) && Number.isNaN(numberOf(value));
    };
    if (points.some(isUnread)) return void revealInvalid();
    setSaving(true);
    const { addMeasuringDocuments } = store.dispatch.measuringDocuments;
    await save(addMeasuringDocuments({ assetId, isAssetBrowser, form: changes, ticketOwner: owner }));
    setSaving(false);
  }

  // All rows get the same function, so that a key draws only its own row again. An asset can have hundreds.
  const change = useCallback(
    (point: MeasuringDefinition, value: string) => {
      const { MeasuringDefinitionId: id = '' } = point;
      // Neither a value within its limits nor a code needs a request.
      if (isCoded(point) || !validateNumber(point, value))
        store.dispatch.ticket.removeStagedTicket(toStagingKey(owner, id));
      const stored = readings[id]?.CapturedValue ?? '';
      setChanges(({ [id]: _held, ...others }) => (value === stored ? others : { ...others, [id]: value }));
    },
    [owner, readings],
  );
  return (
    <FormFrame isSaving={isSaving} save={isLocked ? undefined : submit}>
      {points.map(point => {
        const { MeasuringDefinitionId: id = '' } = point;
        const reading = readings[id];
        const isSent = reading?.CloudStatusControl?.SentToBackend === 'X';
        return (
          <MeasurementPointRow
            key={id}
            point={point}
            value={changes[id] ?? reading?.CapturedValue ?? ''}
            isLocked={isLocked || isSent}
            stagingKey={canRaise && !reading?.TicketId ? toStagingKey(owner, id) : undefined}
            onChange={change}
          />
        );
      })}
    </FormFrame>
  );
}
