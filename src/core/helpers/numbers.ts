/** Whether it has a fractional part; a text never does. */
export const isFloat = (value: unknown) => Number.isFinite(value) && !Number.isInteger(value);

/** The value as a number without leading zeros; `asInteger` gives the whole number it begins with. */
export function truncateLeadingZeros(value: string | number, asInteger: true): number;
export function truncateLeadingZeros(value: string | number, asInteger?: false): string;
export function truncateLeadingZeros(value: string | number, asInteger = false): string | number {
  if (asInteger) return Number.parseInt(String(value), 10);
  return Number.isNaN(Number(value)) ? String(value) : String(Number(value));
}

/** How a reading is written: XXX,XX for three digits and two decimals. */
export const generateMask = (digits: number, decimals: number) =>
  'X'.repeat(digits) + (decimals > 0 ? `,${'X'.repeat(decimals)}` : '');

interface ReadingLimits {
  LowerLimit?: number | string;
  UpperLimit?: number | string;
  /** Set when the user has confirmed a value outside the limits. */
  confirmedValue?: unknown;
}

/** Whether the reading lies within its limits. A limit of 0 is none. */
export function checkIfReadingValid(
  value: number,
  { LowerLimit, UpperLimit, confirmedValue }: ReadingLimits,
) {
  const lower = Number(LowerLimit);
  const upper = Number(UpperLimit);
  return !lower || !upper || Boolean(confirmedValue) || (lower <= value && value <= upper);
}

/** The stock after the quantity taken from it has changed. */
export const recalculateStock = (stock: number, previous: number, next: number) => stock + previous - next;
