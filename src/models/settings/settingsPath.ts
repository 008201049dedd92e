/** What a path of names leads to, a list being entered by the `Key` of its entries. */
type Inside<Value, Path extends string> = Path extends `${infer Head}.${infer Rest}`
  ? Inside<Member<Value, Head>, Rest>
  : Member<Value, Path>;
type Member<Value, Name> = Value extends readonly (infer Entry)[]
  ? Entry
  : Name extends keyof Value
    ? NonNullable<Value[Name]>
    : unknown;

/** Where a list isn't set, the answer can be anything but a list: ask `Array.isArray` before using it. */
type NoList = { readonly length?: undefined };

export type SettingAt<Settings, Path extends string> = Path extends ''
  ? Settings
  : Inside<Settings, Path> extends infer Value
    ? Value | (Value extends readonly unknown[] ? NoList : never) | undefined
    : never;

/** The paths that lead to a flag. The entries of a list may have any `Key`. */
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
 * Reads what stands at a path such as "WorkOrderDetails.Fields.ADDRESS.IsVisible"; an entry of a list is found by its
 * `Key`. A block that is a mere flag answers that flag for all that would be in it, and one that is missing answers
 * false.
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
 * Asks all work-order settings at once. A flag is on when any of them has it on; anything else comes as a list, which
 * is empty without settings and counts as on.
 */
export function getWorkOrderSettingsByPath<Settings, Path extends string>(
  settings: Record<string, Settings>,
  path: Path,
): boolean | SettingAt<Settings, Path>[] | undefined {
  if (!path) return undefined;
  const answers = Object.values(settings).map(record => getSettingsByPath(record, path));
  return typeof answers[0] === 'boolean' ? answers.some(Boolean) : answers;
}
