import { Api } from '~/core/api';
import { createModel } from '~/core/store';
import { getLanguage } from '~/i18n';
import type { RecordOf } from '~/schema';

type TicketTypes = Record<string, RecordOf<'TicketType'>>;

const initialState: TicketTypes = {};

/** The kinds of requests. Those without a text in the user's language aren't offered. */
export const ticketTypes = createModel({
  state: initialState,

  reducers: {
    setTicketTypes: (_, types: TicketTypes) => types,
  },

  effects: dispatch => ({
    async getTicketTypes(): Promise<void> {
      const found = await Api.get('TicketType');
      if (!found) return;
      const described = [...found.values()].filter(
        ({ TicketTypeId, Descriptions }) =>
          TicketTypeId && Descriptions?.some(({ Language }) => Language === getLanguage()),
      );
      dispatch.ticketTypes.setTicketTypes(
        Object.fromEntries(described.map(type => [type.TicketTypeId ?? '', type])),
      );
    },
  }),
});
