import { dateTime } from '../dateTime';

const day = 24 * 60 * 60 * 1000;

/** Splits a time range at every midnight. Only its first 24 hours count: a longer one comes from a forgotten timer. */
export function splitTimeConfirmationRanges(start: number, end: number): { start: number; end: number }[] {
  const stop = Math.min(end, start + day);
  const ranges = [];
  let from = start;
  do {
    const lastOfDay = dateTime(from).endOf('day').valueOf();
    ranges.push({ start: from, end: Math.min(lastOfDay, stop) });
    from = lastOfDay + 1;
  } while (from < stop);
  return ranges;
}
