/*
 * Loads the event types with the given ids and adds them to those already held, so that an event
 * can look up its type by id.
 */
import { Api, whereIn } from '~/core/api';
import { emptyRecord } from '~/core/cachedSelector';
import { createModel, type RootState } from '~/core/store';
import type { RecordOf } from '~/schema';

type UserEventTypes = Record<string, RecordOf<'UserEventType'>>;

const initialState: UserEventTypes = {};

/** The types of calendar events, with their colours. */
export const userEventType = createModel({
  state: initialState,

  reducers: {
    // Merges, because each load asks for some ids only and the types of earlier loads are still
    // needed.
    setUserEventTypes: (state, types: UserEventTypes) => ({ ...state, ...types }),
  },

  effects: dispatch => ({
    async getUserEventTypes(ids: string[]): Promise<void> {
      const found = await Api.get('UserEventType', whereIn('UserEventTypeId', ids));
      if (found) dispatch.userEventType.setUserEventTypes(Object.fromEntries(found));
    },
  }),
});

/**
 * A type that is unknown or not loaded yet gives an empty record instead of undefined.
 */
export const selectUserEventType = ({ userEventType }: RootState, id = ''): RecordOf<'UserEventType'> =>
  userEventType[id] ?? emptyRecord;
