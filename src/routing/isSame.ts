const isPlain = (value: unknown): value is object =>
  Array.isArray(value) || Object.prototype.toString.call(value) === '[object Object]';

/** Functions are made anew for each call, so they tell nothing. */
const read = (value: object) =>
  new Map(Object.entries(value).filter(([, part]) => part !== undefined && typeof part !== 'function'));

/** Whether two sets of parameters say the same, functions aside. */
export function isSame(one: unknown, other: unknown, seen = new Set<unknown>()): boolean {
  if (one === other || seen.has(one)) return true;
  if (!isPlain(one) || !isPlain(other)) return false;
  seen.add(one);
  const [mine, theirs] = [read(one), read(other)];
  return mine.size === theirs.size && [...mine].every(([key, part]) => isSame(part, theirs.get(key), seen));
}
