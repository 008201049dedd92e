/** Whether a number has decimals. False for texts. */
export const isFloat = (value: unknown) => Number.isFinite(value) && !Number.isInteger(value);

/** The value without leading zeros, as a text. With `asInteger` the whole number at its start. */
export function truncateLeadingZeros(value: string | number, asInteger: true): number;
export function truncateLeadingZeros(value: string | number, asInteger?: false): string;
export function truncateLeadingZeros(value: string | number, asInteger = false): string | number {
  if (asInteger) return Number.parseInt(String(value), 10);
  return Number.isNaN(Number(value)) ? String(value) : String(Number(value));
}

/** The format of a reading: XXX,XX has three digits and two decimals. */
export const generateMask = (digits: number, decimals: number) =>
  'X'.repeat(digits) + (decimals > 0 ? `,${'X'.repeat(decimals)}` : '');

interface ReadingLimits {
  LowerLimit?: number | string;
  UpperLimit?: number | string;
  /** Set when the user has confirmed a value outside the limits. */
  confirmedValue?: unknown;
}

/** Whether a reading is within its limits. The check is off while one of the limits is missing or 0. */
export function checkIfReadingValid(
  value: number,
  { LowerLimit, UpperLimit, confirmedValue }: ReadingLimits,
) {
  const lower = Number(LowerLimit);
  const upper = Number(UpperLimit);
  return !lower || !upper || Boolean(confirmedValue) || (lower <= value && value <= upper);
}

/** The stock after a change of the quantity that was taken from it. */
export const recalculateStock = (stock: number, previous: number, next: number) => stock + previous - next;
