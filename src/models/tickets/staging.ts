import { type RootState, store } from '~/core/store';
import type { TicketPayload } from './ticket';

/**
 * The key of a ticket that is raised from an answer or a reading, and not stored yet. `owner` is what will be saved with
 * it: the checklist, the form or the readings of one task or asset.
 */
export const toStagingKey = (owner: string, answerId: string) => `${owner}~${answerId}`;

/** The staged tickets of an owner, by the ids of their answers. */
export const getStagedOf = ({ ticket }: RootState, owner: string): [answerId: string, TicketPayload][] =>
  Object.entries(ticket.stagedTickets).flatMap(([key, payload]) =>
    key.startsWith(`${owner}~`) ? [[key.slice(owner.length + 1), payload]] : [],
  );

/** The staged tickets that are stored, too. */
const stored = new WeakSet<TicketPayload>();

/**
 * Stores the tickets of an owner, and answers their ids by answer. They stay staged until the owner's record, which names
 * them, is stored, too: then call `dropStored`. If something fails, the next try overwrites the same tickets.
 */
export async function storeStaged(
  owner: string,
  more: Partial<TicketPayload> | ((answerId: string) => Partial<TicketPayload>) = {},
): Promise<Record<string, string>> {
  const ids: Record<string, string> = {};
  for (const [answerId, payload] of getStagedOf(store.getState(), owner)) {
    const given = typeof more === 'function' ? more(answerId) : more;
    ids[answerId] = await store.dispatch.ticket.updateTicket({ ...payload, ...given });
    stored.add(payload);
  }
  return ids;
}

/** Forgets the tickets that the owner's record names now. What the user has staged meanwhile is stored next time. */
export const dropStored = (owner: string) => drop(owner, payload => stored.has(payload));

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

/** The tickets that an owner's record names, each once, also if an earlier try has already stored it. */
export function addTickets<Named extends { TicketId?: string }>(held: Named[], added: Named[]): Named[] {
  const ids = new Set(added.map(({ TicketId }) => TicketId));
  return [...held.filter(({ TicketId }) => !ids.has(TicketId)), ...added];
}
