/** A placeholder such as {{customer.name}}. */
const placeholder = /\{\{([^{}]*)\}\}/g;
const path = /^\s*[$\w-]+(\.[$\w-]+)*\s*$/;

/** Escapes a value for a text inside JSON. */
export const forJson = (text: string) => JSON.stringify(text).slice(1, -1);

/**
 * Replaces each placeholder by the value at its path. Missing values become empty texts. Values are inserted as they are,
 * so braces in them mean nothing. `encode` prepares them for the text around them.
 */
export function fillTemplate(template: string, data: object, encode = (text: string) => text): string {
  if (template.replace(placeholder, '').includes('{{'))
    throw new Error(`Unfinished placeholder in: ${template}`);
  return template.replace(placeholder, (_, names: string) => {
    if (!path.test(names)) throw new Error(`Invalid placeholder in: ${template}`);
    const value = find(data, names.trim().split('.'));
    return encode(value === undefined || value === null ? '' : String(value));
  });
}

/** Only reads what the data themselves contain, not what every object inherits. */
const find = (data: object, names: string[]) =>
  names.reduce<unknown>(
    (value, name) =>
      typeof value === 'object' && value && Object.hasOwn(value, name)
        ? (value as Record<string, unknown>)[name]
        : undefined,
    data,
  );
