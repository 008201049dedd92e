import { store } from '~/core/store';
import type { CustomAttachment } from '~/models/attachments/attachmentRecords';
import type { ParamsOf } from '~/routing/RouteParams';
import type { AppNavigation } from '~/routing/useNavigation';
import { ERoute, type RecordOf } from '~/schema';

/** A ticket that no pool on the device holds, with what belongs to it. */
interface ForeignTicket {
  ticket: RecordOf<'Ticket'>;
  status?: RecordOf<'Status'>;
  pictures?: CustomAttachment[];
}

/**
 * Opens a ticket in its form. If there is none, the user is told, and nothing opens. With `isJump` the form takes the
 * place of what is open beside an order.
 */
export async function openTicket(
  { getState, jumpOnStack, navigate, openBeside }: AppNavigation,
  wanted: string | ForeignTicket,
  { isJump = false, ...params }: Partial<ParamsOf<'TICKET'>> & { isJump?: boolean } = {},
): Promise<void> {
  const id = typeof wanted === 'string' ? wanted : hold(wanted);
  const ticket = typeof wanted === 'string' ? await store.dispatch.ticket.getTicket(wanted) : wanted.ticket;
  if (!ticket) return;
  // A ticket takes the place of another one, but not of the form in which it was raised.
  const isBeside = getState().routes.at(-1)?.name === ERoute.TICKET;
  const open = isJump ? jumpOnStack : isBeside ? openBeside : navigate;
  open(ERoute.TICKET, { id, creationType: '', ...params });
}

/** Puts everything into the store, from which the form takes it. */
function hold({ ticket, status, pictures = [] }: ForeignTicket): string {
  const { dispatch } = store;
  const id = ticket.TicketId ?? '';
  dispatch.ticket.setTicket(ticket);
  if (status?.StatusId) dispatch.status.addStatus({ [status.StatusId]: status });
  if (pictures.length) dispatch.attachments.replaceAttachments({ objectId: id, found: pictures });
  return id;
}
