import type { Field, Fields, Kind } from './fields';

/** A column of a pool's table. */
export interface Column {
  readonly name: string;
  /**
   * Numbers and times are compared by size, even if a query passes them as text. All other values are compared as
   * texts.
   */
  readonly type: 'text' | 'number';
  /** The paths in the record from which the column gets its value. */
  readonly from: readonly (readonly string[])[];
}

/** The columns of a kind's table. Those in the back end's list come first, in its order. */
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

/** The path of a column that is declared without one: a field of the record, or of one of its common blocks. */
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

/** The value of a record for a column. If the column has several paths, this is a list of all their values. */
export function columnValue({ from }: Column, record: object): unknown {
  const values = from.map(path => path.reduce(step, record as unknown));
  return values.length > 1 ? values.flatMap(value => value ?? []) : values[0];
}

function step(value: unknown, name: string): unknown {
  if (Array.isArray(value)) return value.flatMap(entry => step(entry, name) ?? []);
  return (value as Record<string, unknown> | null | undefined)?.[name];
}

/**
 * The value in the form in which the table stores it: booleans as "true" or "false", lists as JSON, and empty lists as
 * null.
 */
export function storedValue(column: Column, record: object): string | number | null {
  const value = columnValue(column, record) ?? null;
  if (typeof value === 'boolean') return column.type === 'number' ? Number(value) : String(value);
  if (Array.isArray(value) && value.length === 0) return null;
  return value !== null && typeof value === 'object'
    ? JSON.stringify(value)
    : (value as string | number | null);
}
