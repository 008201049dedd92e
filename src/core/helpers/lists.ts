/** An independent copy of plain data. */
export const deepClone = <T>(value: T): T => structuredClone(value);

/** The ids without duplicates and empty ones. */
export const distinct = <Id extends string>(ids: readonly (Id | null | undefined)[]): Id[] => [
  ...new Set(ids.flatMap(id => id || [])),
];

/** Removes the value from the list, or adds it at the end if it is missing. */
export const toggle = <T>(values: readonly T[], value: T): T[] =>
  values.includes(value) ? values.filter(entry => entry !== value) : [...values, value];

/** Groups the entries by the key that `read` answers. They keep their order. */
export function groupBy<T, Key>(list: readonly T[], read: (entry: T) => Key): Map<Key, T[]> {
  const groups = new Map<Key, T[]>();
  for (const entry of list) {
    const key = read(entry);
    const group = groups.get(key);
    if (group) group.push(entry);
    else groups.set(key, [entry]);
  }
  return groups;
}

export function sliceIntoChunks<T>(list: readonly T[], size: number): T[][] {
  return Array.from({ length: Math.ceil(list.length / size) }, (_, i) =>
    list.slice(i * size, (i + 1) * size),
  );
}

/** All records of a map of maps, which can be nested once more. Only records have an `id`. */
export function flattenedData<T extends { id?: string }>(
  data: Record<string, Record<string, T | Record<string, T>>>,
): T[] {
  return Object.values(data)
    .flatMap(inner => Object.values(inner))
    .flatMap(value => (value.id ? [value as T] : Object.values(value as Record<string, T>)));
}

/** A copy of an object in which each value is replaced by the answer of `map`. */
export const mapValues = <Named extends object, Value>(
  named: Named,
  map: (value: Named[keyof Named], name: string) => Value,
) =>
  Object.fromEntries(Object.entries(named).map(([name, value]) => [name, map(value, name)])) as {
    [Name in keyof Named]: Value;
  };
