import { dateTime } from '../dateTime';

const day = 24 * 60 * 60 * 1000;

/** The range cut at every midnight; what lies beyond 24 hours is the work of a forgotten timer and doesn't count. */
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
