import { Api, orThrow, whereIn } from '~/core/api';
import { oneAtATime } from '~/core/async';
import type { RecordOf } from '~/schema';
import { readTimer, storeTimer } from './storedTimer';
import type { Timer } from './time';

/**
 * The times that are being booked from the running timer, and the moment up to which they reach. This is stored with
 * the timer until all of them are booked. So if the app is closed meanwhile, no time is lost or booked twice.
 */
export interface Capture {
  until: number;
  times: RecordOf<'TimeConfirmation'>[];
}

export const noteCapture = (timer: Timer, capture: Capture): Promise<void> =>
  storeTimer({ ...timer, capture });

/**
 * Answers the stored timer after the start of the app. If the app was closed while times were being booked, this books
 * the remaining ones, and the timer continues from there. If none was booked yet, the booking is dropped.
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
