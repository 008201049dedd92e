export const ITEM_HEIGHT = 35;
export const VISIBLE_ITEMS = 7;
/** The rows above the highlighted one. */
export const ABOVE = 3;

export type TimeType = 'time' | 'duration';

interface Rows {
  /** The number of values. */
  numberOfItems: number;
  /** How often the list repeats them, for the wheel to turn on and on. */
  repeat: number;
  padNumbers: boolean;
  is24Hours: boolean;
  type: TimeType;
}

const remainder = (value: number, count: number) => ((value % count) + count) % count;

export function getOptions({ numberOfItems, repeat, padNumbers, is24Hours, type }: Rows): string[] {
  const numeral = (value: number) => String(value).padStart(2, padNumbers ? '0' : ' ');
  const isHalfDay = !is24Hours && type === 'time' && numberOfItems === 24;
  const cycle = Array.from({ length: numberOfItems }, (_, value) =>
    isHalfDay ? `${numeral(value % 12 || 12)} ${value < 12 ? 'AM' : 'PM'}` : numeral(value),
  );
  return Array.from({ length: repeat }, () => cycle).flat();
}

/** The first visible row that brings the value into the highlighted row, in the middle of the list. */
export const getInitialScrollIndex = (count: number, repeat: number, value: number) =>
  Math.max(count * Math.floor(repeat / 2) + remainder(value, count) - ABOVE, 0);

/** The highlighted value at a scroll offset. */
export const getDuration = (count: number, offset: number) =>
  getValue(count, Math.round(offset / ITEM_HEIGHT) + ABOVE);

/** The value of a row of the list. */
export const getValue = (count: number, row: number) => remainder(row, count);

/** Near an end of the list: by how many rows to jump, so that the same values go on. */
export function getJump(count: number, repeat: number, offset: number) {
  const first = offset / ITEM_HEIGHT;
  if (first < count / 2) return count;
  return first >= count * (repeat - 0.5) ? -count : 0;
}
