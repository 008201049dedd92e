const isPlain = (value: unknown): value is object =>
  Array.isArray(value) || Object.prototype.toString.call(value) === '[object Object]';

/** The entries to compare. Functions are left out: most are created anew for each call. */
const read = (value: object) =>
  new Map(Object.entries(value).filter(([, part]) => part !== undefined && typeof part !== 'function'));

/** Whether two values are equal, apart from functions and the order of fields. */
export function isSame(one: unknown, other: unknown, around: unknown[] = []): boolean {
  // A part that contains itself has already been compared.
  if (one === other || around.includes(one)) return true;
  if (!isPlain(one) || !isPlain(other)) return false;
  const [mine, theirs] = [read(one), read(other)];
  return (
    mine.size === theirs.size &&
    [...mine].every(([key, part]) => isSame(part, theirs.get(key), [...around, one]))
  );
}
