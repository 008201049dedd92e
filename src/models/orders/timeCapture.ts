import { Api, orThrow, whereIn } from '~/core/api';
import { oneAtATime } from '~/core/async';
import type { RecordOf } from '~/schema';
import { readTimer, storeTimer } from './storedTimer';
import type { Timer } from './time';

/**
 * What a capture books of the running timer, and up to which moment. It stands beside the timer on the device from before
 * the first booking is stored until the timer ends or goes on from there. So an app that was killed in between neither
 * loses time nor books it twice.
 */
export interface Capture {
  until: number;
  times: RecordOf<'TimeConfirmation'>[];
}

export const noteCapture = (timer: Timer, capture: Capture): Promise<void> =>
  storeTimer({ ...timer, capture });

/**
 * After a start: answers the stored timer. Has the app been killed after some of a capture was booked, the rest of that is
 * booked now, and the timer goes on from there. If nothing of it was booked, it never began.
 */
export const takeUpTimer: () => Promise<Timer | undefined> = oneAtATime(async () => {
  const stored = await readTimer();
  if (!stored?.capture) return stored;
  const { capture, ...timer } = stored;
  const ids = capture.times.map(({ TimeConfirmationId = '' }) => TimeConfirmationId);
  const found = await Api.getOrThrow('TimeConfirmation', whereIn('TimeConfirmationId', ids));
  if (!found.size) return timer;
  for (const time of capture.times) {
    const { TimeConfirmationId: id = '' } = time;
    if (!found.has(id)) await orThrow(Api.patch('TimeConfirmation', time, id));
  }
  const rest = { ...timer, timestamp: capture.until };
  await storeTimer(rest);
  return rest;
});
