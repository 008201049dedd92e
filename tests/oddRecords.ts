import { Pool, type PoolName, schema } from '~/schema';
import type { Field, Fields } from '~/schema/fields';
import type { Records } from '~host/cloud';

type Values = Record<string, unknown>;

/** What stands in place of a list or a record. */
export type Odd = (isList: boolean) => unknown;

/** Without these the app rightly shows nothing: for whom settings and orders are, and whether a record is deleted. */
const needed = ['ChangeControl', 'Organizations', 'RelevantOrderTypes'];

/** Replaces each list and each record in a record, or, with `isInside`, those inside them. */
function spoil(record: Values, fields: Fields, odd: Odd, isInside: boolean): Values {
  const changed = Object.entries(fields)
    .filter(([name, field]) => typeof field !== 'string' && !needed.includes(name))
    .map(([name, field]) => [
      name,
      isInside ? spoilInside(record[name], field, odd) : odd(Array.isArray(field)),
    ]);
  return { ...record, ...Object.fromEntries(changed) };
}

function spoilInside(value: unknown, field: Field, odd: Odd): unknown {
  const [entry] = Array.isArray(field) ? field : [field];
  if (Array.isArray(value)) return [odd(false), ...value.map(inner => spoilInside(inner, entry, odd))];
  return value && typeof value === 'object' ? spoil(value as Values, entry as Fields, odd, false) : value;
}

/** Records of all kinds, with odd lists and records in them. Kinds that aren't given get one record for the order. */
export function spoilAll(records: Records, odd: Odd, order: Values): Records {
  const spoiled = Object.values(Pool).map((pool: PoolName) => {
    const { key, fields } = schema[pool];
    const held = (records[pool] ?? [{ ...order, [key]: 'odd' }]) as Values[];
    return [pool, held.map((record, index) => spoil(record, fields, odd, index % 2 > 0))];
  });
  return Object.fromEntries(spoiled);
}
