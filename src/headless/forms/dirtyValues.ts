/** The form library's record of changed fields: `true` for a changed leaf. */
type DirtyFields = boolean | readonly unknown[] | { readonly [name: string]: DirtyFields };

/**
 * Answers only the changed values. A changed list is answered as a whole; excluded fields are left out at every
 * depth.
 */
export function dirtyValues(dirty: DirtyFields, values: unknown, excluded: readonly string[] = []): unknown {
  if (dirty === true || Array.isArray(dirty)) return values;
  const fields = Object.entries(dirty).filter(([name]) => !excluded.includes(name));
  const record = (values ?? {}) as Record<string, unknown>;
  return Object.fromEntries(fields.map(([name, tree]) => [name, dirtyValues(tree, record[name], excluded)]));
}
