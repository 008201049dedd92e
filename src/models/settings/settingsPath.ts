/** The type of the value at a path. The entries of a list are found by their `Key`. */
type Inside<Value, Path extends string> = Path extends `${infer Head}.${infer Rest}`
  ? Inside<Member<Value, Head>, Rest>
  : Member<Value, Path>;
type Member<Value, Name> = Value extends readonly (infer Entry)[]
  ? Entry
  : Name extends keyof Value
    ? NonNullable<Value[Name]>
    : unknown;

/** A missing list may be any other value, so check with `Array.isArray` before using it. */
type NoList = { readonly length?: undefined };

export type SettingAt<Settings, Path extends string> = Path extends ''
  ? Settings
  : Inside<Settings, Path> extends infer Value
    ? Value | (Value extends readonly unknown[] ? NoList : never) | undefined
    : never;

/** The paths of all boolean settings. The entries of a list may have any `Key`. */
export type FlagPath<Value> = Value extends readonly (infer Entry)[]
  ? Entry extends { Key?: string }
    ? `${string}.${FlagPath<Entry>}`
    : never
  : {
      [Name in keyof Value & string]: NonNullable<Value[Name]> extends boolean
        ? Name
        : NonNullable<Value[Name]> extends object
          ? `${Name}.${FlagPath<NonNullable<Value[Name]>>}`
          : never;
    }[keyof Value & string];

/**
 * Reads the value at a path such as "WorkOrderDetails.Fields.ADDRESS.IsVisible". The entries of a list are found by
 * their `Key`. If a block is just a boolean, that is the answer for every path inside it. Inside a missing block every
 * path answers false.
 */
export const getSettingsByPath = <Settings, Path extends string>(settings: Settings, path: Path) =>
  read(settings, path) as SettingAt<Settings, Path>;

function read(value: unknown, path: string): unknown {
  if (!path) return value;
  if (typeof value !== 'object' || value === null) return value === true;

  const fields = value as Record<string, unknown>;
  if (!Array.isArray(value) && path in fields) return fields[path];
  const [head = '', ...rest] = path.split('.');
  const inner = Array.isArray(value) ? value.find(entry => entry?.Key === head) : fields[head];
  return read(inner, rest.join('.'));
}

/**
 * Reads a path of all work-order settings at once. A boolean is true if it is true in any of them. Other values are
 * answered as a list. Without settings this list is empty, which counts as on.
 */
export function getWorkOrderSettingsByPath<Settings, Path extends string>(
  settings: Record<string, Settings>,
  path: Path,
): boolean | SettingAt<Settings, Path>[] | undefined {
  if (!path) return undefined;
  const answers = Object.values(settings).map(record => getSettingsByPath(record, path));
  return typeof answers[0] === 'boolean' ? answers.some(Boolean) : answers;
}
