import { Api, orThrow } from '~/core/api';
import { inTurns } from '~/core/async';
import { store } from '~/core/store';
import { UtilsManager } from '~/platform';
import { type RecordOf, TimeConfirmationStatus } from '~/schema';

type Time = RecordOf<'TimeConfirmation'>;

interface Source {
  formId: string;
  capturedUntil?: number;
}

/** The ids of what each form has stored, or tried to. */
const idsOfForms = new Map<string, string[]>();

const inTurn = inTurns();

/** Stores new bookings and answers their ids. Whatever a form, or a capture of the same time, has left behind is replaced. */
export const storeNewTimes = ({ formId, capturedUntil }: Source, times: Time[]): Promise<string[]> =>
  inTurn(async () => {
    const source = capturedUntil ? `timer since ${store.getState().time.timestamp}` : formId;
    const ids = [...(idsOfForms.get(source) ?? [])];
    while (ids.length < times.length) ids.push(await UtilsManager.generateUUID());
    idsOfForms.set(source, ids);

    const records = times.map((time, index): Time => {
      const TimeConfirmationId = ids[index];
      const { CREATED } = TimeConfirmationStatus;
      return {
        ...time,
        TimeConfirmationId,
        ChangeControl: Api.getChangeControlData(TimeConfirmationId, false, CREATED),
      };
    });
    if (capturedUntil) await store.dispatch.time.noteCapture({ until: capturedUntil, times: records });
    for (const record of records)
      await orThrow(Api.patch('TimeConfirmation', record, record.TimeConfirmationId));
    // An earlier try may have been for more people.
    for (const id of ids.slice(times.length)) await orThrow(Api.delete('TimeConfirmation', id));
    return ids.slice(0, times.length);
  });
