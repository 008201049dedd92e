import { ExtensionFieldIdEnum, type PoolName } from '~/schema';

/** The ten fields that each customer defines for themselves, in their order. */
export const extensionFieldEnumIds = Object.values(ExtensionFieldIdEnum);
export const extensionFieldEnumKeys = extensionFieldEnumIds;

/** The place of each field, from 1 on. */
export const extensionFieldOrder = Object.fromEntries(
  extensionFieldEnumIds.map((field, index) => [field, index + 1]),
) as Record<ExtensionFieldIdEnum, number>;

/** By this, settings tell extension fields from others: "Asset~ExtensionFieldTwo". */
export const EXTENSION_FIELD_PREFIX = '~ExtensionField';

type Value = string | number | boolean;
type Values = { [Field in ExtensionFieldIdEnum]?: Value | Value[] | null };
/** A record that may have extension fields, or nothing. */
type Owner = object | null | undefined;

/** The id of what a field means for a kind of record; settings name the field by it, too. */
export const getExtensionFieldId = (pool: PoolName, field: string) => `${pool}~${field}`;

export const getExtensionFieldIdsByPoolType = (pool: PoolName) =>
  extensionFieldEnumIds.map(field => getExtensionFieldId(pool, field));

/** The field that such an id names: ExtensionFieldTwo of "Asset~ExtensionFieldTwo". */
export const getExtensionFieldPrefix = (id: string) => id.split('~')[1] ?? '';

/** What a record stores of a form's values: a list for each field that has one. */
export const serializeExtensionFields = (values: Record<string, unknown> = {}) =>
  Object.fromEntries(
    Object.entries(values).flatMap(([field, value]) => (value ? [[field, [value].flat()]] : [])),
  ) as { [Field in ExtensionFieldIdEnum]?: string[] };

/** What a form gets of a record: the fields that hold something, as they are stored. */
export const deserializeExtensionFields = (record?: Owner) =>
  Object.fromEntries(filledFields(record)) as Values;

/** The fields that hold something, one by one. */
export const getExtensionFieldsPartly = (record: Owner) =>
  filledFields(record).map(([ExtensionFieldId, value]) => ({ [ExtensionFieldId]: value, ExtensionFieldId }));

/** All values of a record's fields in one list. */
export const getFlattenExtensionFields = (record: Owner) =>
  filledFields(record).flatMap(([, value]) => (isExists(value) ? value : []));

/** The fields of an asset that have a value to show. */
export const getAssetExtensionFields = (asset: Owner) =>
  filledFields(asset).flatMap(([ExtensionFieldId, value]) =>
    isExists(value) ? { value: value as string | string[], ExtensionFieldId } : [],
  );

const filledFields = (record: Owner) =>
  extensionFieldEnumIds.flatMap((field): [ExtensionFieldIdEnum, Value | Value[]][] => {
    const value = (record as Values | null | undefined)?.[field];
    return value ? [[field, value]] : [];
  });

/** Puts entries, each of which names its field, into the order of the fields. */
export const sortExtensionFields = <Entry extends object>(
  entries: Entry[] | undefined,
  name = 'ExtensionFieldId' as keyof Entry,
): Entry[] => {
  const place = (entry: Entry) => extensionFieldOrder[entry[name] as ExtensionFieldIdEnum];
  return entries?.sort((one, other) => place(one) - place(other)) ?? [];
};

/** What an edit changed in the fields of an asset. One that was cleared has an empty list. */
export const getUpdatedAssetExtensionFields = ({
  updatedExtensionFieldMap,
  extensionFieldsList,
}: {
  updatedExtensionFieldMap: Record<string, string | string[] | null | undefined>;
  extensionFieldsList: ReturnType<typeof getAssetExtensionFields>;
}) =>
  Object.entries(updatedExtensionFieldMap).flatMap(([Key, edited]) => {
    const held = extensionFieldsList.find(({ ExtensionFieldId }) => ExtensionFieldId === Key);
    const Value = [edited || []].flat();
    return String(Value) === String(held?.value ?? '') ? [] : { Key, Value };
  });

/** Whether a text, a list, a map or a set holds something; numbers and flags never do. */
export function isExists(value: unknown): boolean {
  if (typeof value === 'string' || Array.isArray(value)) return value.length > 0;
  if (value instanceof Map || value instanceof Set) return value.size > 0;
  return typeof value === 'object' && value !== null && Object.keys(value).length > 0;
}
