/**
 * Whether two values of an input mean the same to the user. A missing value is the same as an empty text or list, a list of
 * one value is the same as this value, and the order of a list doesn't count.
 */
export function isSameInput(one: unknown, other: unknown): boolean {
  const [texts, others] = [toTexts(one), toTexts(other)];
  return texts.length === others.length && texts.every((text, index) => text === others[index]);
}

function toTexts(value: unknown): string[] {
  if ((value ?? '') === '') return [];
  if (typeof value !== 'object') return [String(value)];
  if (Array.isArray(value)) return value.flatMap(toTexts).sort();
  const fields = Object.entries(value ?? {});
  return fields.flatMap(([name, held]) => toTexts(held).map(text => `${name}: ${text}`)).sort();
}
