/*
 * Loads the ticket types from the pool and keeps them by id, for the selectors that offer types or
 * look up their profiles.
 */
import { Api } from '~/core/api';
import { createModel } from '~/core/store';
import type { RecordOf } from '~/schema';

type TicketTypes = Record<string, RecordOf<'TicketType'>>;

const initialState: TicketTypes = {};

/** The kinds of requests. `selectTicketTypesList` tells which of them are offered. */
export const ticketTypes = createModel({
  state: initialState,

  reducers: {
    setTicketTypes: (_, types: TicketTypes) => types,
  },

  effects: dispatch => ({
    async getTicketTypes(): Promise<void> {
      const found = await Api.get('TicketType');
      // Without an answer, the types loaded before stay.
      if (!found) return;
      const types = [...found.values()].filter(({ TicketTypeId }) => TicketTypeId);
      // Replaces the whole map, so types that are no longer in the pool's answer disappear.
      dispatch.ticketTypes.setTicketTypes(
        Object.fromEntries(types.map(type => [type.TicketTypeId ?? '', type])),
      );
    },
  }),
});
