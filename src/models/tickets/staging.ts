import { Api, type Change, whereIn } from '~/core/api';
import { type RootState, store } from '~/core/store';
import { sendTickets, type TicketPayload } from './ticket';
import { toTicketChanges } from './ticketChanges';

/**
 * The key of a ticket that is raised from an answer or a reading, and not stored yet. `owner` is what will be saved with
 * it: the checklist, the form or the readings of one task or asset.
 */
export const toStagingKey = (owner: string, answerId: string) => `${owner}~${answerId}`;

type Staged = [answerId: string, TicketPayload][];

/** The staged tickets of an owner, by the ids of their answers. */
export const getStagedOf = ({ ticket }: RootState, owner: string): Staged =>
  Object.entries(ticket.stagedTickets).flatMap(([key, payload]) =>
    key.startsWith(`${owner}~`) ? [[key.slice(owner.length + 1), payload]] : [],
  );

/** Tickets on their way into a save, together with the answers or the readings from which they were raised. */
interface Raised {
  /** Their ids, by answer. The owner's record names them. */
  ids: Record<string, string>;
  changes: Change[];
  /** Call this after the save: the tickets are sent, and no longer staged. What the user has staged meanwhile stays. */
  finish: () => void;
}

export async function takeStaged(
  owner: string,
  more: (answerId: string) => Partial<TicketPayload> = () => ({}),
): Promise<Raised> {
  const staged = getStagedOf(store.getState(), owner);
  const changes = staged.map(([answerId, payload]) => toTicketChanges({ ...payload, ...more(answerId) }));
  return {
    ids: Object.fromEntries(staged.map(([answerId, { ticketId }]) => [answerId, ticketId])),
    changes: (await Promise.all(changes)).flat(),
    finish() {
      if (!staged.length) return;
      drop(owner, payload => staged.some(([, stored]) => stored === payload));
      sendTickets();
    },
  };
}

/**
 * Stages the tickets again that the draft of a form contains. If the user has raised another one from the same answer meanwhile,
 * that one stays.
 */
export async function bringBackStaged(owner: string, drafted: Staged): Promise<void> {
  const { stagedTickets } = store.getState().ticket;
  const missing = drafted.filter(([answerId]) => !stagedTickets[toStagingKey(owner, answerId)]);
  if (!missing.length) return;
  store.dispatch.ticket.addStaged(
    Object.fromEntries(missing.map(([answerId, payload]) => [toStagingKey(owner, answerId), payload])),
  );
  // The app can have ended right after they were stored.
  const ids = missing.map(([, { ticketId }]) => ticketId);
  const stored = Array.from((await Api.get('Ticket', whereIn('TicketId', ids)))?.values() ?? []);
  drop(owner, ({ ticketId }) => stored.some(({ TicketId }) => TicketId === ticketId));
}

/** Forgets all staged tickets of an owner, whose form the user has left. */
export const dropStaged = (owner: string) => drop(owner, () => true);

function drop(owner: string, isDropped: (payload: TicketPayload) => boolean) {
  const { stagedTickets } = store.getState().ticket;
  const others = Object.entries(stagedTickets).filter(
    ([key, payload]) => !key.startsWith(`${owner}~`) || !isDropped(payload),
  );
  if (others.length < Object.keys(stagedTickets).length)
    store.dispatch.ticket.setStagedTickets(Object.fromEntries(others));
}

/** The tickets that an owner's record names, each once. */
export function addTickets<Named extends { TicketId?: string }>(held: Named[], added: Named[]): Named[] {
  const ids = new Set(added.map(({ TicketId }) => TicketId));
  return [...held.filter(({ TicketId }) => !ids.has(TicketId)), ...added];
}
