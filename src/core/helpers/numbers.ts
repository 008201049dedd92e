const typedNumber = /^([+-]?)(\d*)(?:[.,\u066b](\d*))?(e[+-]?\d+)?$/i;

/** The digits that phones in Arabic and Persian type. The last four bits of each are its value. */
const easternDigits = /[\u0660-\u0669\u06f0-\u06f9]/g;
const toLatin = (digit: string) => String(digit.charCodeAt(0) & 15);

/**
 * Reads a number as people type it: with a sign, with blanks or apostrophes between the digits, with one comma or point
 * for the decimals, with an exponent, also in Arabic or Persian digits. Answers the text that records hold for it, and
 * undefined for any other text.
 *
 *     readNumber("31'300,50"); // "31300.50"
 */
export function readNumber(typed: string): string | undefined {
  const latin = typed.trim().replace(easternDigits, toLatin);
  const text = latin.replace(/(?<=\d)[\s'’]+(?=\d)/g, '');
  const [, sign, whole = '', decimals = '', exponent] = typedNumber.exec(text) ?? [];
  if (!whole && !decimals) return undefined;
  const digits = `${whole.replace(/^0+(?=\d)/, '') || 0}${decimals && `.${decimals}`}`;
  const number = sign === '-' ? `-${digits}` : digits;
  if (!exponent) return number;
  const amount = Number(number + exponent);
  const written = amount.toLocaleString('en', { useGrouping: false, maximumFractionDigits: 20 });
  return Number.isFinite(amount) && Number(written) === amount ? written : undefined;
}

/** What a typed text or a value of a record amounts to. NaN if it is no number. */
export const numberOf = (value: unknown) =>
  typeof value === 'number' ? value : Number(readNumber(String(value ?? '')) ?? Number.NaN);

/** The number without zeros at its end, so that equal ones have equal texts. Other texts stay as they are. */
export function shortNumber(text: string): string {
  const number = readNumber(text);
  if (number === undefined) return text;
  return Number(number) ? number.replace(/(\.\d*?)0+$/, '$1').replace(/\.$/, '') : '0';
}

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

/** The most decimals of an amount. More of them are traces of a sum that the computer has made. */
const MOST_DECIMALS = 9;

const countDecimals = (amount: number) => readNumber(String(amount))?.split('.')[1]?.length ?? 0;

/**
 * Adds amounts, which records and forms may hold as texts. Use this for every sum or difference of amounts: the computer's
 * own ones are slightly off, such as that of 0.1 and 0.2. The sum has no more decimals than the amounts.
 *
 *     addUp(['0.3', -0.1]); // 0.2
 */
export function addUp(amounts: unknown[]): number {
  const given = amounts.map(amount => numberOf(amount) || 0);
  const decimals = Math.min(Math.max(0, ...given.map(countDecimals)), MOST_DECIMALS);
  const sum = given.reduce((sum, amount) => sum + amount, 0);
  return Number(sum.toFixed(decimals)) || 0;
}

/** The stock after a change of the quantity that was taken from it. */
export const recalculateStock = (stock: number, previous: number, next: number) =>
  addUp([stock, previous, -next]);
