/*
 * Loads the catalogue profiles without a filter and keeps them by id, so that a screen can look
 * one up after the load.
 */
import { Api } from '~/core/api';
import { createModel, type RootState } from '~/core/store';
import type { RecordOf } from '~/schema';

type CatalogProfiles = Record<string, RecordOf<'CatalogProfile'>>;

const initialState: CatalogProfiles = {};

/** Profiles that tell which catalogues a ticket uses. */
export const catalogProfile = createModel({
  state: initialState,

  reducers: {
    setCatalogProfiles: (state, profiles: CatalogProfiles) => ({ ...state, ...profiles }),
  },

  effects: dispatch => ({
    async getCatalogProfiles(): Promise<void> {
      const found = await Api.get('CatalogProfile');
      // Without an answer the held profiles stay. An answer is merged, so profiles that it lacks
      // stay too.
      if (found) dispatch.catalogProfile.setCatalogProfiles(Object.fromEntries(found));
    },
  }),
});

/**
 * Undefined for an unknown or missing id, so callers have to check.
 */
export const selectCatalogProfileById = ({ catalogProfile }: RootState, id = '') => catalogProfile[id];
