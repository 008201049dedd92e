const isPlain = (value: unknown): value is object =>
  Array.isArray(value) || Object.prototype.toString.call(value) === '[object Object]';

/** The entries to compare. Functions are left out: most are created anew for each call. */
const read = (value: object) =>
  new Map(Object.entries(value).filter(([, part]) => part !== undefined && typeof part !== 'function'));

/** Whether two sets of parameters are equal, apart from functions. */
export function isSame(one: unknown, other: unknown, seen = new Set<unknown>()): boolean {
  if (one === other || seen.has(one)) return true;
  if (!isPlain(one) || !isPlain(other)) return false;
  seen.add(one);
  const [mine, theirs] = [read(one), read(other)];
  return mine.size === theirs.size && [...mine].every(([key, part]) => isSame(part, theirs.get(key), seen));
}
