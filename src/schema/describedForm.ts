import type { Field, Fields } from './fields';
import type { PoolName } from './pools';
import { schema } from './schema';

/** The form in which a field is described. */
interface Form {
  /** Values of this type are in this form already. */
  type?: 'string' | 'number' | 'boolean';
  /** Answers any other value in this form, or undefined if that isn't possible. */
  convert(value: unknown): unknown;
}
type Values = Record<string, unknown>;

const text: Form = {
  type: 'string',
  convert: value => (typeof value === 'object' || value === undefined ? undefined : String(value)),
};

const number: Form = {
  type: 'number',
  convert(value) {
    if (typeof value !== 'string' || !value.trim()) return undefined;
    // Some back ends write decimals with a comma.
    const number = Number(value.replace(',', '.'));
    return Number.isFinite(number) ? number : undefined;
  },
};

/** Whether a back end says "no" with this. Some write it as a text or a number. */
export const isNo = (value: unknown) => ['0', 'false'].includes(String(value));

const flag: Form = {
  type: 'boolean',
  convert: value => (value === null || value === undefined ? undefined : Boolean(value) && !isNo(value)),
};

const bring = (value: unknown, { type, convert }: Form) => (typeof value === type ? value : convert(value));

const listOf = (form: Form): Form => ({
  convert(given) {
    const value = toList(given);
    if (!Array.isArray(value)) {
      // Some back ends send a list of one as its only entry, and an empty list as an empty text or record.
      const entry = isEmpty(value) ? undefined : bring(value, form);
      return entry === undefined ? undefined : [entry];
    }
    const isFine = value.every(entry => entry !== undefined && bring(entry, form) === entry);
    return isFine ? value : value.map(entry => bring(entry, form)).filter(entry => entry !== undefined);
  },
});

/** PHP writes a list from which an entry was removed as { "0": …, "2": … }. This makes a list of it, and leaves all else as it is. */
export function toList(value: unknown): unknown {
  if (Array.isArray(value) || typeof value !== 'object' || isEmpty(value)) return value;
  const entries = value as Values;
  return Object.keys(entries).every(name => /^\d+$/.test(name)) ? Object.values(entries) : value;
}

const isEmpty = (value: unknown) => !value || (typeof value === 'object' && Object.keys(value).length === 0);

const orNull = (form: Form): Form => ({
  type: form.type,
  convert: value => (value === null ? null : bring(value, form)),
});

const simple: { [Name in Extract<Field, string>]: Form } = {
  text,
  digits: text,
  number,
  time: number,
  flag,
  anything: { convert: value => value },
  'text or null': orNull(text),
  'texts or null': orNull(listOf(text)),
  'text or texts': {
    type: 'string',
    convert: value => bring(value, typeof value === 'object' ? listOf(text) : text),
  },
  'number or null': orNull(number),
  'number or text': { type: 'number', convert: value => bring(value, text) },
};

function toForm(field: Field): Form {
  if (typeof field === 'string') return simple[field];
  return Array.isArray(field) ? listOf(toForm(field[0])) : recordOf(field as Fields);
}

function recordOf(fields: Fields): Form {
  const forms = new Map(Object.entries(fields).map(([name, field]) => [name, toForm(field)]));
  const ofAll = forms.get('*');
  return {
    convert(record) {
      if (typeof record !== 'object' || record === null || Array.isArray(record)) return undefined;
      let changed: Values | undefined;
      for (const name in record) {
        const value = (record as Values)[name];
        const form = ofAll ?? forms.get(name);
        if (!form || typeof value === form.type) continue;
        const next = form.convert(value);
        if (next === value) continue;
        changed ??= { ...record };
        if (next === undefined) delete changed[name];
        else changed[name] = next;
      }
      return changed ?? record;
    },
  };
}

/**
 * Makes a function that brings answers of the cloud into a form. Fields that aren't described stay as they are:
 *
 *     const toDetails = formOf<Details>({ Tasks: [schema.WorkOrderTask.fields] });
 */
export function formOf<Answer>(field: Field): (answer: unknown) => Answer | undefined {
  const form = toForm(field);
  return answer => bring(answer, form) as Answer | undefined;
}

const forms = new Map<PoolName, Form>();

/**
 * Answers a record of a pool as its kind describes it, whatever the back end has sent: a field that is null or of another
 * type is converted, or missing if that isn't possible. Unknown fields stay. The given record isn't changed, and it is
 * also the answer if it has the described form already.
 */
export function toDescribedForm<Stored extends object>(pool: PoolName, record: Stored): Stored {
  const form = forms.get(pool) ?? recordOf(schema[pool].fields);
  forms.set(pool, form);
  return form.convert(record) as Stored;
}
