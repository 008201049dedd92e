import { Api, save, whereIn } from '~/core/api';
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { distinct } from '~/core/helpers/lists';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { LinkTypes, type RecordOf } from '~/schema';
import type { CustomAttachment } from '../attachments/attachmentRecords';
import { selectObjectRelation } from '../orders/objectRelation';
import { selectOrder } from '../orders/orders';
import { toTicketChanges } from './ticketChanges';
import type { TicketFormValues } from './ticketFields';
import type { CreationType } from './ticketSettings';

type Ticket = RecordOf<'Ticket'>;

/** Everything that is stored with a ticket. */
export interface TicketPayload {
  /** Also of a new ticket: its form draws the id once. */
  ticketId: string;
  values: TicketFormValues;
  /** The values with which the form was opened. Missing for a new ticket. */
  initial?: TicketFormValues;
  /** The ticket as it was opened, in case no pool holds it. */
  opened?: Ticket;
  creationType: CreationType;
  /** The order and the assignment from which it is raised. */
  orderId?: string;
  assignmentId?: string;
  pictures: CustomAttachment[];
  /** The stored pictures that the user has deleted or replaced. */
  removedPictureIds?: string[];
  status?: { StatusCategoryTypeId?: string; StatusCategoryKey?: string };
  isDamageEndShown: boolean;
  /** The answer from which the ticket is raised, if that isn't the order itself. */
  ObjectId?: string;
  ObjectType?: string;
  /** The ticket and its pictures belong to no assignment. */
  detached?: boolean;
  disableToast?: boolean;
}

interface State {
  byId: Record<string, Ticket>;
  /** The ticket that is open in the form. Empty for a new one. */
  selectedId: string;
  /** Tickets raised from answers and readings. They are stored together with these. See `staging.ts`. */
  stagedTickets: Record<string, TicketPayload>;
}

const initialState: State = { byId: {}, selectedId: '', stagedTickets: {} };

/** Reports of damage and requests for service. */
export const ticket = createModel({
  state: initialState,

  reducers: {
    setTickets: (state, byId: State['byId']) => ({ ...state, byId: { ...state.byId, ...byId } }),
    setTicket: (state, ticket: Ticket) => ({
      ...state,
      byId: { ...state.byId, [ticket.TicketId ?? '']: ticket },
    }),
    setSelectedId: (state, selectedId: string) => ({ ...state, selectedId }),
    addStaged: (state, staged: State['stagedTickets']) => ({
      ...state,
      stagedTickets: { ...state.stagedTickets, ...staged },
    }),
    setStagedTickets: (state, stagedTickets: State['stagedTickets']) => ({ ...state, stagedTickets }),
  },

  effects: dispatch => ({
    /** Loads the tickets from which the selected order was created. */
    async getOriginTickets(_: undefined, state): Promise<void> {
      const ids = getOriginIds(state, state.orders.selectedId);
      if (!ids.length) return;
      const found = await Api.get('Ticket', whereIn('TicketId', ids));
      if (found) dispatch.ticket.setTickets(preferCopies(found));
    },

    /** Reads a ticket into the store, and answers it. If there is none, the user is told. */
    async getTicket(id: string): Promise<Ticket | undefined> {
      const found = await Api.get('Ticket', whereIn('TicketId', [id]));
      const read = found && preferCopies(found)[id];
      if (read) dispatch.ticket.setTicket(read);
      const ticket = read ?? store.getState().ticket.byId[id];
      if (!ticket) report('error', 'notifications:ticket.notFound');
      return ticket;
    },

    /** Stores a ticket with its status, pictures and relation. Rejects after telling the user if any of them fails. */
    async updateTicket(payload: TicketPayload): Promise<string> {
      await orReport(toTicketChanges(payload).then(save), 'notifications:ticket.error');
      if (!payload.disableToast)
        report('info', payload.initial ? 'notifications:ticket.saved' : 'notifications:ticket.created');
      sendTickets();
      return payload.ticketId;
    },

    /** Keeps a ticket until the answer or the reading is stored from which it was raised. */
    async addStagedTicket(staged: State['stagedTickets']): Promise<void> {
      dispatch.ticket.addStaged(staged);
      report('info', 'notifications:ticket.created');
    },

    async removeStagedTicket(id: string, { ticket }): Promise<void> {
      if (!ticket.stagedTickets[id]) return;
      const { [id]: _removed, ...others } = ticket.stagedTickets;
      dispatch.ticket.setStagedTickets(others);
    },
  }),
});

/** Sends new and changed tickets, with everything that is stored with them. */
export const sendTickets = () =>
  void store.dispatch.app.sendRecords(['Ticket', 'Attachment', 'Status', 'ObjectRelation']);

/** In old records of the office, an edited ticket is a copy beside the first record. Then only the copy counts. */
function preferCopies(found: Map<string, Ticket>): Record<string, Ticket> {
  const records = [...found].toSorted(([one], [other]) => Number(one[0] === '_') - Number(other[0] === '_'));
  return Object.fromEntries(records.map(([, ticket]) => [ticket.TicketId ?? '', ticket]));
}

/** The ids of the tickets from which an order was created. */
function getOriginIds(state: RootState, orderId: string): string[] {
  const relations = selectObjectRelation(state, orderId, LinkTypes.ORIGIN_OF, 'Ticket');
  const ids = relations.map(({ ToObjectType, ToObjectId, FromObjectId }) =>
    ToObjectType === 'Ticket' ? ToObjectId : FromObjectId,
  );
  return distinct(ids.length ? ids : [selectOrder(state, orderId).TicketId]);
}

export const selectTicket = ({ ticket }: RootState, id = ''): Ticket => ticket.byId[id] ?? emptyRecord;

/** The tickets from which an order was created, as far as they are loaded. */
export const selectTicketByOrderId = createCachedSelector(
  (state, orderId: string) => [state.ticket.byId, ...getOriginIds(state, orderId)],
  (tickets, ...ids): Ticket[] => ids.flatMap(id => tickets[id] ?? []),
);

export const selectStagedTicket = ({ ticket }: RootState, id: string): TicketPayload | undefined =>
  ticket.stagedTickets[id];
