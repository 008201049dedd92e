/*
 * Loads the hint types of one language and offers them as choices or one by one. The language is
 * applied on loading, so a change of language needs another load.
 */
import { Api } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { createModel, type RootState } from '~/core/store';
import { getLanguage } from '~/i18n';
import type { RecordOf } from '~/schema';

type HintsTypes = RecordOf<'HintsType'>[];

const initialState: HintsTypes = [];

/** The types of hints about a device, in the app's language. */
export const hintsTypes = createModel({
  state: initialState,

  reducers: {
    // Replaces the whole list, so that no texts of an earlier language remain beside the new ones.
    setHintsTypes: (_, types: HintsTypes) => types,
  },

  effects: dispatch => ({
    async getHintTypes(): Promise<void> {
      const found = await Api.get('HintsType', { selection: 'Language = ?', selectionArgs: [getLanguage()] });
      if (found) dispatch.hintsTypes.setHintsTypes([...found.values()]);
    },
  }),
});

export const selectHintsTypes = createCachedSelector(
  state => [state.hintsTypes],
  types => types.map(({ Text = '', Type = '' }) => ({ label: Text, key: Type, value: Type })),
);

/**
 * Takes the first match, which is enough as long as the list holds one language. Undefined for an
 * unknown type.
 */
export const selectHintsType = ({ hintsTypes }: RootState, type: string) =>
  hintsTypes.find(({ Type }) => Type === type);
