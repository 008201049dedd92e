import { ExtensionFieldIdEnum, type PoolName } from '~/schema';

/** The ten fields whose meaning each customer defines, in their order. */
export const extensionFieldEnumIds = Object.values(ExtensionFieldIdEnum);
export const extensionFieldEnumKeys = extensionFieldEnumIds;

/** The position of each field, starting with 1. */
export const extensionFieldOrder = Object.fromEntries(
  extensionFieldEnumIds.map((field, index) => [field, index + 1]),
) as Record<ExtensionFieldIdEnum, number>;

/** Settings that contain this belong to an extension field, such as "Asset~ExtensionFieldTwo". */
export const EXTENSION_FIELD_PREFIX = '~ExtensionField';

type Value = string | number | boolean;
type Values = { [Field in ExtensionFieldIdEnum]?: Value | Value[] | null };
/** A record that may have extension fields. */
type Owner = object | null | undefined;

/** The id of a field's definition for a kind of record. Settings use it, too. */
export const getExtensionFieldId = (pool: PoolName, field: string) => `${pool}~${field}`;

export const getExtensionFieldIdsByPoolType = (pool: PoolName) =>
  extensionFieldEnumIds.map(field => getExtensionFieldId(pool, field));

/** The field in such an id: ExtensionFieldTwo in "Asset~ExtensionFieldTwo". */
export const getExtensionFieldPrefix = (id: string) => id.split('~')[1] ?? '';

/** Converts a form's values for a record: a list for each field that has a value. */
export const serializeExtensionFields = (values: Record<string, unknown> = {}) =>
  Object.fromEntries(
    Object.entries(values).flatMap(([field, value]) => (value ? [[field, [value].flat()]] : [])),
  ) as { [Field in ExtensionFieldIdEnum]?: string[] };

/** Converts a record's values for a form: the fields that have a value, as they are stored. */
export const deserializeExtensionFields = (record?: Owner) =>
  Object.fromEntries(filledFields(record)) as Values;

/** The fields that have a value, as separate objects. */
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

/** Sorts entries by the extension field that each names. */
export const sortExtensionFields = <Entry extends object>(
  entries: Entry[] | undefined,
  name = 'ExtensionFieldId' as keyof Entry,
): Entry[] => {
  const place = (entry: Entry) => extensionFieldOrder[entry[name] as ExtensionFieldIdEnum];
  return entries?.sort((one, other) => place(one) - place(other)) ?? [];
};

/** The fields of an asset that an edit has changed. A cleared field has an empty list. */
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
    const isSame = Value.join('\n') === [held?.value ?? []].flat().join('\n');
    return isSame ? [] : { Key, Value };
  });

/** Whether a text, list, map, set or object isn't empty. Always false for numbers and booleans. */
export function isExists(value: unknown): boolean {
  if (typeof value === 'string' || Array.isArray(value)) return value.length > 0;
  if (value instanceof Map || value instanceof Set) return value.size > 0;
  return typeof value === 'object' && value !== null && Object.keys(value).length > 0;
}
