import type { Field, Fields, Kind } from './fields';

/** A column of a pool's table. */
export interface Column {
  readonly name: string;
  /** Numbers and times compare by size, even when they are asked for as text; all else compares as text. */
  readonly type: 'text' | 'number';
  /** The places in the record from which it takes its value, each as the steps that lead there. */
  readonly from: readonly (readonly string[])[];
}

/** The columns of a kind's table: first those that the back end lists, in its order. */
export function columnsOf({ key, fields, columns, moreColumns = [] }: Kind): Column[] {
  const listed = columns.flatMap(column =>
    typeof column === 'string'
      ? [{ name: column, from: [placeOf(column, fields)] }]
      : Object.entries(column).map(([name, from]) => ({
          name,
          from: [from].flat().map(path => path.split('.')),
        })),
  );
  const more = [...moreColumns, key].filter(name => !listed.some(column => column.name === name));
  return [...listed, ...more.map(name => ({ name, from: [[name]] }))].map(({ name, from }) => ({
    name,
    type: from.every(path => isNumber(fields, path)) ? 'number' : 'text',
    from,
  }));
}

/** A column without a stated origin is a field of the record itself, else of one of its common blocks. */
function placeOf(column: string, fields: Fields): string[] {
  const blocks = ['ChangeControl', 'CloudStatusControl', 'DeletionControl'];
  const block = fields[column]
    ? undefined
    : blocks.find(name => (fields[name] as Fields | undefined)?.[column]);
  return block ? [block, column] : [column];
}

function isNumber(field: Field | undefined, [step, ...rest]: readonly string[]): boolean {
  if (typeof field === 'string') return /number|time|digits/.test(field);
  return !!step && isNumber((field as Fields | undefined)?.[step], rest);
}

/** What a record has for a column: its own value, or a list of all values where the column gathers several. */
export function columnValue({ from }: Column, record: object): unknown {
  const values = from.map(path => path.reduce(step, record as unknown));
  return values.length > 1 ? values.flatMap(value => value ?? []) : values[0];
}

function step(value: unknown, name: string): unknown {
  if (Array.isArray(value)) return value.flatMap(entry => step(entry, name) ?? []);
  return (value as Record<string, unknown> | null | undefined)?.[name];
}

/** The same as it stands in the table: a flag as "true" or "false", a list as JSON and an empty one as nothing. */
export function storedValue(column: Column, record: object): string | number | null {
  const value = columnValue(column, record) ?? null;
  if (typeof value === 'boolean') return column.type === 'number' ? Number(value) : String(value);
  if (Array.isArray(value) && value.length === 0) return null;
  return value !== null && typeof value === 'object'
    ? JSON.stringify(value)
    : (value as string | number | null);
}
