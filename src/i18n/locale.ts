/**
 * The language under the code that the platform's own functions know. They fail with a code such as "de_DE", and take a
 * language that they don't know for that of the device. Both count as English.
 */
export function toLocale(language: string): string {
  try {
    return Intl.Collator.supportedLocalesOf(language)[0] ?? 'en';
  } catch {
    return 'en';
  }
}

const decimalSigns = new Map<string, string>();

function getDecimalSign(language: string): string {
  const known = decimalSigns.get(language);
  if (known) return known;
  const parts = new Intl.NumberFormat(toLocale(language)).formatToParts(0.5);
  const sign = parts.find(({ type }) => type === 'decimal')?.value ?? '.';
  decimalSigns.set(language, sign);
  return sign;
}

/**
 * The amount with the decimal sign of the language: "1.50" becomes "1,50". Nothing else changes, and a text that is no
 * number stays as it is.
 */
export const toDecimals = (amount: number | string, language: string): string =>
  String(amount).replace(/^([+-]?\d*)\.(\d+)$/, (_, whole, decimals) =>
    [whole, decimals].join(getDecimalSign(language)),
  );
