import { Api } from '~/core/api';
import { distinct } from '~/core/helpers/lists';
import { createModel } from '~/core/store';
import type { RecordOf } from '~/schema';

type UserEvents = Record<string, RecordOf<'UserEvent'>>;

const initialState: UserEvents = {};

/** Events in the user's calendar, such as absences and meetings. */
export const userEvent = createModel({
  state: initialState,

  reducers: {
    setUserEvents: (_, events: UserEvents) => events,
  },

  effects: dispatch => ({
    async getUserEvents(): Promise<void> {
      const found = await Api.get('UserEvent');
      if (!found) return;
      dispatch.userEvent.setUserEvents(Object.fromEntries(found));
      const types = distinct([...found.values()].map(({ UserEventTypeId }) => UserEventTypeId));
      if (types.length) await dispatch.userEventType.getUserEventTypes(types);
    },
  }),
});
