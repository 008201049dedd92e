import { entries, fields, type Join, type Versions } from './join';
import type { RecordOf } from './schema';

/**
 * A new value for a field of another record. If the field is a block, such as the manufacturer's details, `TimeStamps` has
 * the times of its members. Those with the time 0 haven't been changed. They are only there for back ends that replace the
 * whole block.
 */
export type NewValue = NonNullable<RecordOf<'AssetUpdate'>['UpdatedFields']>[number];

const isBlock = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Lays a new value over the present one. A block keeps the members that haven't been changed. */
export const layOverValue = (held: unknown, value: unknown) =>
  isBlock(held) && isBlock(value) ? { ...held, ...value } : value;

/** The changes one by one, each with its time: a block has one for each of its members. `time` is that of the record. */
export const splitValues = (values?: NewValue[], time?: number) =>
  splitAll(values, time).filter(({ TimeStamp }) => TimeStamp !== 0);

/** The same together with the members that haven't been changed. */
const splitAll = (values: NewValue[] = [], time?: number): NewValue[] =>
  values.flatMap(({ Key, Value, TimeStamp = time, TimeStamps }) =>
    isBlock(Value)
      ? Object.entries(Value).map(([name, member]) => ({
          Key,
          Value: { [name]: member },
          TimeStamp: TimeStamps?.[name] ?? TimeStamp,
        }))
      : { Key, Value, TimeStamp },
  );

/** Lays single changes over each other, so that each field has one value. The field that was changed last comes last. */
export const collectValues = (changes: NewValue[]): NewValue[] =>
  changes.reduce<NewValue[]>((values, { Key, Value, TimeStamp }) => {
    const held = values.find(value => value.Key === Key);
    const members = isBlock(Value) ? Object.keys(Value).map(name => [name, TimeStamp]) : [];
    const TimeStamps = { ...held?.TimeStamps, ...Object.fromEntries(members) };
    return [
      ...values.filter(value => value !== held),
      {
        Key,
        Value: layOverValue(held?.Value, Value),
        TimeStamp,
        ...(members.length && { TimeStamps }),
      },
    ];
  }, []);

export const oldestFirst = (changes: NewValue[]) =>
  changes.toSorted((one, other) => (one.TimeStamp ?? 0) - (other.TimeStamp ?? 0));

/** Whether both change the same field, or the same member of a block. */
export const isSameField = (one: NewValue, other: NewValue) =>
  one.Key === other.Key && memberOf(one) === memberOf(other);

const memberOf = ({ Value }: NewValue) => (isBlock(Value) ? Object.keys(Value).join() : '');

/**
 * A list of new values. Of two for the same field the later counts. Those in `named` are joined like the field. A value stays
 * when a device leaves it out, since devices don't send again what the office has processed: its time is still needed.
 */
export const newValues = (named: { readonly [key: string]: Join } = {}): Join =>
  entries('Key', (versions, times) => {
    const { seen, given, held } = versions as Versions<NewValue>;
    if (!given) return held;
    const join = named[given.Key ?? ''];
    if (join) return fields({ Value: join })(versions, times);
    const known = splitAll(seen && [seen]).map(change => JSON.stringify(change));
    const changed = splitAll([given]).filter(change => !known.includes(JSON.stringify(change)));
    const changes = [...splitAll(held && [held], times.held), ...splitAll(changed, times.given)];
    return collectValues(oldestFirst(changes))[0];
  });
