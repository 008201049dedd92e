import { Api, changeOf, save, variableOf, whereIn } from '~/core/api';
import { GlobalContext } from '~/core/globalContext';
import { store } from '~/core/store';
import type { RecordOf } from '~/schema';
import type { StatusChange } from './status';
import { timerChangeOf } from './storedTimer';
import type { Timer } from './time';

// Earlier builds left a note while a status change or a booking from the running timer wrote several records, and only a
// download's note told what was in work. If the app was closed meanwhile, and then updated, these notes are still there.

interface ChangeNote extends StatusChange {
  startedAt: number;
  /** The ids of the status records that didn't have the new status yet. */
  changing: string[];
}

/** Finishes the status change of the note, if at least one of its records was stored. */
export async function finishEarlierChange(): Promise<void> {
  const { app, time, workOrderSchedulingAssignment } = store.getState();
  const variable = `statusChange~${app.user.Email}`;
  const note = await GlobalContext.read<ChangeNote>(variable);
  // The order may not be loaded yet. Then the next reload tries again.
  if (!note || !workOrderSchedulingAssignment.byId[note.id]) return;
  const found = await Api.getOrThrow('Status', whereIn('StatusId', note.changing));
  const isBegun = [...found.values()].some(({ MobileStatus }) => MobileStatus === note.status);
  if (!isBegun) return void (await GlobalContext.clear(variable));
  const { holdTime, resumeTime } = store.dispatch.time;
  // A timer that runs for another order goes on.
  if (time.wosaId === note.id) await holdTime();
  const { id, status, startedAt } = note;
  try {
    await store.dispatch.status.storeStatus({
      id,
      status,
      startedAt,
      more: [variableOf(variable, undefined)],
    });
  } finally {
    // If this has failed, the next reload tries again.
    await resumeTime();
  }
}

/** A timer with the times that were being booked from it, and the moment up to which they reach. */
type BookedTimer = Timer & { capture?: { until: number; times: RecordOf<'TimeConfirmation'>[] } };

/** Books the remaining times, and answers the timer as it goes on. If none was booked yet, the booking is dropped. */
export async function finishEarlierBooking({ capture, ...timer }: BookedTimer): Promise<Timer> {
  if (!capture) return timer;
  const times = capture.times.map(time => ({ id: time.TimeConfirmationId ?? '', time }));
  const query = whereIn(
    'TimeConfirmationId',
    times.map(({ id }) => id),
  );
  const found = await Api.getOrThrow('TimeConfirmation', query);
  const rest = found.size ? { ...timer, timestamp: capture.until } : timer;
  const missing = found.size ? times.filter(({ id }) => !found.has(id)) : [];
  await save([
    ...missing.map(({ id, time }) => changeOf('TimeConfirmation', id, time)),
    await timerChangeOf(rest),
  ]);
  return rest;
}

/**
 * The user's statuses that a download has taken away, if the app was closed before it could store them again. The note holds
 * all records of each order in work.
 */
export async function findTakenStatuses(user: string): Promise<Map<string, RecordOf<'Status'>>> {
  const note = await GlobalContext.readOrThrow<Record<string, { pool: string; record: object }[]>>(
    `work~${user}`,
  );
  const statuses = Object.values(note ?? {})
    .flat()
    .flatMap(({ pool, record }) => (pool === 'Status' ? (record as RecordOf<'Status'>) : []))
    .filter(({ ChangeControl }) => ChangeControl?.UserId === user);
  return new Map(statuses.map(status => [status.StatusId ?? '', status]));
}
