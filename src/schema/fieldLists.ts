import type { Field, Fields, Kinds } from './fields';
import { type KindName, kinds } from './schema';

type Kind<K extends KindName> = (typeof kinds)[K];
type ColumnOf<K extends KindName> = Name<Kind<K>['columns'][number]>;
type Name<Column> = Column extends string ? Column : keyof Column;
type Enum<Names extends PropertyKey> = { readonly [N in Names]: N };

/** The fields of a nested record, or of the records in a list. `never` for maps, since their keys are data. */
type Inner<F> = F extends string | { '*': unknown }
  ? never
  : F extends readonly [infer Entry]
    ? Inner<Entry>
    : F;
type Nested = { [K in KindName]: NestedIn<K, Kind<K>['fields']> }[KindName];
type NestedIn<K extends KindName, F> = {
  [N in keyof F & string]: Inner<F[N]> extends never ? never : { name: `${K}${N}`; fields: Inner<F[N]> };
}[keyof F & string];

type Enums = { [K in KindName as `${K}IndexedFieldsEnum`]: Enum<ColumnOf<K>> } & {
  [K in KindName as `${K}FieldsEnum`]: Enum<keyof Kind<K>['fields']>;
} & { [N in Nested as `${N['name']}MapFieldsEnum`]: Enum<keyof N['fields']> };
type Arrays = {
  [E in keyof Enums as E extends `${infer List}Enum` ? `${List}Array` : never]: readonly (keyof Enums[E])[];
};

/**
 * Constants with the names of all columns and fields. Each list exists as an object and as an array:
 * `WorkOrderIndexedFieldsEnum`, `WorkOrderFieldsArray`. Lists for nested records have names like
 * `WorkOrderAssetListMapFieldsEnum`.
 */
export const fieldLists = Object.fromEntries(
  Object.entries(kinds as Kinds).flatMap(([kind, { fields, columns }]) => [
    ...list(
      `${kind}Indexed`,
      columns.flatMap(column => (typeof column === 'string' ? column : Object.keys(column))),
    ),
    ...list(kind, Object.keys(fields).sort()),
    ...Object.entries(fields).flatMap(([name, field]) => {
      const inner = innerFields(field);
      return inner ? list(`${kind}${name}Map`, Object.keys(inner).sort()) : [];
    }),
  ]),
) as Readonly<Enums & Arrays>;

function list(name: string, fields: readonly string[]): [string, unknown][] {
  return [
    [`${name}FieldsEnum`, Object.fromEntries(fields.map(field => [field, field]))],
    [`${name}FieldsArray`, fields],
  ];
}

function innerFields(field: Field): Fields | undefined {
  if (Array.isArray(field)) return innerFields(field[0]);
  return typeof field === 'object' && !('*' in field) ? (field as Fields) : undefined;
}
