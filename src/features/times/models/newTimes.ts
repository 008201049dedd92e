import { Api, orThrow } from '~/core/api';
import { store } from '~/core/store';
import { UtilsManager } from '~/platform';
import { type RecordOf, TimeConfirmationStatus } from '~/schema';

type Time = RecordOf<'TimeConfirmation'>;

/** The ids of each form's records, from its first try until one has succeeded. */
const drawnIds = new Map<string, string[]>();

/** Stores new bookings and answers their ids. The next try of a form overwrites what a failed one has left behind. */
export async function storeNewTimes(formId: string, times: Time[], capturedUntil?: number) {
  const ids = [...(drawnIds.get(formId) ?? [])];
  while (ids.length < times.length) ids.push(await UtilsManager.generateUUID());
  drawnIds.set(formId, ids);

  const records = times.map((time, index): Time => {
    const TimeConfirmationId = ids[index];
    const ChangeControl = Api.getChangeControlData(TimeConfirmationId, false, TimeConfirmationStatus.CREATED);
    return { ...time, TimeConfirmationId, ChangeControl };
  });
  if (capturedUntil) await store.dispatch.time.noteCapture({ until: capturedUntil, times: records });
  for (const record of records)
    await orThrow(Api.patch('TimeConfirmation', record, record.TimeConfirmationId));
  // The first try may have been for more people.
  for (const id of ids.slice(times.length)) await orThrow(Api.delete('TimeConfirmation', id));
  drawnIds.delete(formId);
  return ids.slice(0, times.length);
}
