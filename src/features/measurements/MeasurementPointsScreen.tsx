/*
 * Draws a row for each measuring point of an asset and saves all entered values together.
 * `useReadings` holds the state: rows report edits through its `change`, and the resulting
 * `changes` come back as the values to show and to save. The save also passes on the owner of the
 * staged requests, so that both are stored together.
 */
import { useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { FormFrame, useSaving } from '~/components/form';
import { saveWithDrafts } from '~/core/drafts';
import { numberOf } from '~/core/helpers/numbers';
import { type RootState, store } from '~/core/store';
import { revealInvalid } from '~/device/focus/fields';
import type { MeasuringDefinition } from '~/models/readings/measuringDefinitions';
import { isOn } from '~/models/settings/workOrderSettings';
import { toStagingKey } from '~/models/tickets/staging';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { MeasurementPointRow } from './MeasurementPointRow';
import { isCoded, isSent, useReadings } from './useReadings';

/** The measuring points of an asset, each with the value that was read for the open order. */
export function MeasurementPointsScreen() {
  const params = useRouteParams(ERoute.MEASUREMENT_POINTS);
  const { assetId, isAssetBrowser = false, isLocked = false } = params;
  const { points, readings, changes, isEdited, change, ticketOwner } = useReadings(params);
  const [isSaving, setSaving] = useState(false);
  const save = useSaving(isEdited);
  const canRaise = useSelector(
    (state: RootState) =>
      !isLocked && isOn(state, 'Asset.MeasuringDocument.HasTicketCreation', undefined, isAssetBrowser),
  );
  useEffect(() => {
    store.dispatch.measuringDefinitions.getMeasuringDefinitions([assetId]);
  }, [assetId]);

  async function submit() {
    // Only changed values are checked. An empty one passes because it clears the reading, and a
    // coded point passes because a code such as 'LOUD' is no number.
    const isUnread = (point: MeasuringDefinition) => {
      const value = changes[point.MeasuringDefinitionId ?? ''];
      return value && !isCoded(point) && Number.isNaN(numberOf(value));
    };
    // One unreadable number stops the whole save before anything is stored.
    if (points.some(isUnread)) return void revealInvalid();
    setSaving(true);
    const { addMeasuringDocuments } = store.dispatch.measuringDocuments;
    const readings = { assetId, isAssetBrowser, form: changes, ticketOwner };
    await save(saveWithDrafts(() => addMeasuringDocuments(readings)));
    setSaving(false);
  }

  return (
    <FormFrame isSaving={isSaving} save={isLocked ? undefined : submit}>
      {points.map(point => {
        const { MeasuringDefinitionId: id = '' } = point;
        // A change wins over the stored reading even if it is empty, as `??` skips only null and
        // undefined: a stored '5' that was cleared shows ''. A reading that already has a ticket
        // gets no staging key.
        const reading = readings[id];
        return (
          <MeasurementPointRow
            key={id}
            point={point}
            value={changes[id] ?? reading?.CapturedValue ?? ''}
            isLocked={isLocked || isSent(reading)}
            stagingKey={canRaise && !reading?.TicketId ? toStagingKey(ticketOwner, id) : undefined}
            onChange={change}
          />
        );
      })}
    </FormFrame>
  );
}
