import type { RootState } from '~/core/store';
import { MobileStatuses, TicketStatusCategoryType } from '~/schema';
import { selectPortalStatus, selectStatus } from '../orders/status';
import { selectTicket } from './ticket';

const disabledStatuses: string[] = [MobileStatuses.TRAVEL_TO, MobileStatuses.TRAVEL_BACK];

/** Whether a stored ticket can only be read: it is closed, or its technician is on the way. */
export function selectIsTicketLocked(state: RootState, ticketId = ''): boolean {
  if (!ticketId) return false;
  const { StatusCategoryKey } = selectPortalStatus(state, `Ticket~${ticketId}`);
  const { WorkOrderSchedulingAssignmentId } = selectTicket(state, ticketId);
  return (
    StatusCategoryKey === TicketStatusCategoryType.CLOSED ||
    disabledStatuses.includes(selectStatus(state, WorkOrderSchedulingAssignmentId).status)
  );
}
