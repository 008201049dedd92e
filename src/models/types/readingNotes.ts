/*
 * Loads the notes for device replacements in one language and turns them into choices. The query
 * does the filtering, so the selector takes all that the store holds.
 */
import { Api } from '~/core/api';
import { createCachedSelector } from '~/core/cachedSelector';
import { createModel } from '~/core/store';
import { DEFAULT_LANGUAGE } from '~/i18n';
import type { RecordOf } from '~/schema';

type ReadingNotes = Record<string, RecordOf<'ReadingNote'>>;

const initialState: ReadingNotes = {};

/** The reasons that can be given when a device is replaced, in the user's language. */
export const readingNotes = createModel({
  state: initialState,

  reducers: {
    // Replaces the held notes, since a merge would keep those of the previous language.
    setReadingNotes: (_, notes: ReadingNotes) => notes,
  },

  effects: dispatch => ({
    // The state comes as the second argument of an effect, so the unused first one has to stay.
    async getReadingNotes(_: undefined, { app }): Promise<void> {
      const found = await Api.get('ReadingNote', {
        selection: 'Language = ? AND IsDeviceReplacement = 1',
        selectionArgs: [app.user.Language || DEFAULT_LANGUAGE],
      });
      // Without an answer the notes of the last load stay.
      if (found) dispatch.readingNotes.setReadingNotes(Object.fromEntries(found));
    },
  }),
});

export const selectReadingNotes = createCachedSelector(
  state => [state.readingNotes],
  notes =>
    Object.values(notes).map(({ ReadingNoteId = '', Text = '' }) => ({
      key: ReadingNoteId,
      value: ReadingNoteId,
      title: Text,
    })),
);
