import { Api, orThrow } from '~/core/api';
import { store } from '~/core/store';
import { perSession, UtilsManager } from '~/platform';
import { type RecordOf, TimeConfirmationStatus } from '~/schema';

type Time = RecordOf<'TimeConfirmation'>;

interface Source {
  formId: string;
  capturedUntil?: number;
}

/** The ids that were generated for a form or for a running timer. They are kept until all records are stored. */
const drawnIds = perSession(() => new Map<string, string[]>());

/** Stores new bookings and answers their ids. After a failure the next try overwrites the records of the first one. */
export async function storeNewTimes({ formId, capturedUntil }: Source, times: Time[]): Promise<string[]> {
  const source = capturedUntil ? `timer since ${store.getState().time.timestamp}` : formId;
  const drawn = drawnIds();
  const ids = [...(drawn.get(source) ?? [])];
  while (ids.length < times.length) ids.push(await UtilsManager.generateUUID());
  drawn.set(source, ids);

  const records = times.map((time, index): Time => {
    const id = ids[index];
    const ChangeControl = Api.getChangeControlData(id, false, TimeConfirmationStatus.CREATED);
    return { ...time, TimeConfirmationId: id, ChangeControl };
  });
  if (capturedUntil) await store.dispatch.time.noteCapture({ until: capturedUntil, times: records });
  for (const record of records)
    await orThrow(Api.patch('TimeConfirmation', record, record.TimeConfirmationId));
  // An earlier try may have stored records for more people.
  for (const id of ids.slice(times.length)) await orThrow(Api.delete('TimeConfirmation', id));
  drawn.delete(source);
  return ids.slice(0, times.length);
}
