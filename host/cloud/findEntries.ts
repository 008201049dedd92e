import { Refusal } from './answer';

/** The fields by which the entries of a list can be found and sorted. Devices can't ask for others. */
export type Fields<Entry> = Record<string, (entry: Entry) => string | undefined>;

export interface Condition {
  /** One of these fields has to match. */
  key: string[];
  /** A text, or the values of which one has to match as a whole. */
  value: string | string[];
  /** Those of the fields that have to match as a whole. In the others the text can stand anywhere. */
  whole?: string[];
}

export interface Sort {
  sortField: string;
  sortOrder: string;
}

/** The entries that meet all conditions, sorted. */
export function findEntries<Entry>(
  entries: Entry[],
  fields: Fields<Entry>,
  conditions: Condition[],
  sorts: Sort[],
): Entry[] {
  const read = (name: string) => {
    if (!Object.hasOwn(fields, name)) throw new Refusal(400, `Nothing can be found by ${name}.`);
    return fields[name] as Fields<Entry>[string];
  };
  const tests = conditions.map(({ key, value, whole = [] }) => {
    const wanted = [value].flat().map(text => text.toLowerCase());
    const readers = key.map(name => ({
      isWhole: Array.isArray(value) || whole.includes(name),
      value: read(name),
    }));
    return (entry: Entry) =>
      readers.some(({ isWhole, value }) => {
        const held = (value(entry) ?? '').toLowerCase();
        return wanted.some(text => (isWhole ? held === text : held.includes(text)));
      });
  });
  const orders = sorts.map(({ sortField, sortOrder }) => {
    const value = read(sortField);
    const direction = sortOrder === 'desc' ? -1 : 1;
    return (one: Entry, other: Entry) =>
      direction * (value(one) ?? '').localeCompare(value(other) ?? '', undefined, { numeric: true });
  });
  return entries
    .filter(entry => tests.every(meets => meets(entry)))
    .sort((one, other) => orders.reduce((order, compare) => order || compare(one, other), 0));
}
