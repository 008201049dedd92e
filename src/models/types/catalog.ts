import { Api, whereIn } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { createModel } from '~/core/store';
import type { RecordOf } from '~/schema';
import { toItem } from '../pickerItems';

type Catalogs = Record<string, RecordOf<'Catalog'>>;

const initialState: Catalogs = {};

/** The catalogues that screens have asked for. They contain groups of codes for damages, causes, readings and so on. */
export const catalog = createModel({
  state: initialState,

  reducers: {
    setCatalogs: (state, catalogs: Catalogs) => ({ ...state, ...catalogs }),
  },

  effects: dispatch => ({
    async getCatalogs(ids: (string | undefined)[]): Promise<void> {
      const wanted = distinct(ids);
      if (!wanted.length) return;
      const found = await Api.get('Catalog', whereIn('CatalogId', wanted));
      if (found) dispatch.catalog.setCatalogs(Object.fromEntries(found));
    },
  }),
});

/** A catalogue with some of its code groups. `type` is only passed on to the answer. */
export const selectCatalogs = createCachedSelector(
  (state, catalogId: string = '', codeGroupIds: string[] = [], type: string = '') => [
    state.catalog[catalogId],
    type,
    ...codeGroupIds,
  ],
  (catalog, type, ...codeGroupIds) => ({ catalog, codeGroups: findGroups(catalog, codeGroupIds), type }),
);

/** The codes of these groups. */
export const selectCodes = createCachedSelector(
  (state, catalogId: string = '', codeGroupIds: string[] = []) => [state.catalog[catalogId], ...codeGroupIds],
  (catalog, ...codeGroupIds) =>
    findGroups(catalog, codeGroupIds)
      .flatMap(({ Codes }) => Codes ?? [])
      .map(({ CodeId, Descriptions }) => toItem(CodeId, Descriptions)),
);

const findGroups = (catalog: RecordOf<'Catalog'> | undefined, ids: string[]) =>
  Object.values(catalog?.CodeGroups ?? {}).filter(({ CodeGroupId = '' }) => ids.includes(CodeGroupId));
