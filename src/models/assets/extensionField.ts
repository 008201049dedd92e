import { Api } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { getTranslationByDescription } from '~/core/labels';
import { createModel } from '~/core/store';
import { ExtensionFieldIdEnum, ExtensionFieldType, type PoolName, type RecordOf } from '~/schema';
import {
  getAssetExtensionFields,
  getExtensionFieldId,
  getExtensionFieldIdsByPoolType,
  sortExtensionFields,
} from './extensionFieldValues';

type Definitions = Record<string, RecordOf<'ExtensionField'>>;

/** The values that the orders have in one of their extension fields. */
interface FieldValues {
  Title: string;
  Property: ExtensionFieldIdEnum;
  values: string[];
}

interface State {
  /** The definitions of the fields, for each kind of record that was loaded. */
  byId: Definitions;
  filterExtensionFieldList: FieldValues[];
}

const initialState: State = { byId: {}, filterExtensionFieldList: [] };

export const extensionField = createModel({
  state: initialState,

  reducers: {
    setExtensionField: (state, definitions: Definitions) => ({
      ...state,
      byId: { ...state.byId, ...definitions },
    }),
    setFilterExtensionFieldList: (state, filterExtensionFieldList: FieldValues[]) => ({
      ...state,
      filterExtensionFieldList,
    }),
  },

  effects: dispatch => ({
    async getExtensionField(pool: PoolName): Promise<void> {
      const found = await readDefinitions(pool);
      if (found) dispatch.extensionField.setExtensionField(Object.fromEntries(found));
    },

    async getFilterExtensionFieldList(): Promise<void> {
      const found = await readDefinitions('WorkOrder');
      if (!found) return;

      const active = [...found.values()].filter(hasField).filter(({ IsActive }) => IsActive);
      const lists = sortExtensionFields(active, 'Property').map(async ({ Title, Property }) => ({
        Title: getTranslationByDescription(Title),
        Property,
        values: await readOrderValues(Property),
      }));
      dispatch.extensionField.setFilterExtensionFieldList(await Promise.all(lists));
    },
  }),
});

export const readDefinitions = (pool: PoolName) =>
  Api.get('ExtensionField', { selection: 'ObjectType = ?', selectionArgs: [pool] });

/** Whether the definition belongs to one of the ten fields. Check this before its name becomes part of a query. */
export const hasField = <Definition extends RecordOf<'ExtensionField'>>(
  definition: Definition,
): definition is Definition & { Property: ExtensionFieldIdEnum } =>
  Object.hasOwn(ExtensionFieldIdEnum, definition.Property ?? '');

/**
 * Whether the app has an input for the field, with something to choose where the user has to. Nobody could fill in a field
 * without that, so it is never mandatory.
 */
export function canBeFilled({ Type, Values }: RecordOf<'ExtensionField'>): boolean {
  const { TEXT, NUMBER, SINGLE_SELECTION, MULTI_SELECTION } = ExtensionFieldType;
  if (Type === TEXT || Type === NUMBER) return true;
  return (Type === SINGLE_SELECTION || Type === MULTI_SELECTION) && !!Values?.length;
}

/** The values that orders have in the field, without duplicates. */
export async function readOrderValues(field: ExtensionFieldIdEnum): Promise<string[]> {
  const orders = await Api.get('WorkOrder', { columns: [field], groupBy: field });
  const values = [...(orders?.values() ?? [])].flatMap(order => order[field] ?? []);
  return distinct(values).filter(value => String(value).trim());
}

/** The active fields for a kind of record, in their order. */
export const selectExtensionFieldList = createCachedSelector(
  (state, pool: PoolName) => [state.extensionField.byId, pool],
  (definitions, pool) =>
    getExtensionFieldIdsByPoolType(pool)
      .flatMap(id => definitions[id] ?? [])
      .filter(({ IsActive }) => IsActive),
);

/** The extension fields of an asset that have a value, with their titles. */
export const selectExtensionFieldAssetList = createCachedSelector(
  (state, asset: RecordOf<'Asset'> | undefined, pool: PoolName) => [state.extensionField.byId, asset, pool],
  (definitions, asset, pool) =>
    getAssetExtensionFields(asset).map(field => ({
      ...field,
      title: definitions[getExtensionFieldId(pool, field.ExtensionFieldId)]?.Title,
    })),
);
