import type { RootState } from '~/core/store';
import { MobileStatuses, TicketStatusCategoryType } from '~/schema';
import { selectPortalStatus, selectStatus } from '../orders/status';
import { selectTicket } from './ticket';

const disabledStatuses: string[] = [MobileStatuses.TRAVEL_TO, MobileStatuses.TRAVEL_BACK];

/**
 * Whether a stored ticket can only be read: it is closed, or its technician is on the way. One without a status counts as
 * closed, unless the office has no statuses for tickets.
 */
export function selectIsTicketLocked(state: RootState, ticketId = '', hasStatuses = true): boolean {
  if (!ticketId) return false;
  const { StatusId, StatusCategoryKey } = selectPortalStatus(state, `Ticket~${ticketId}`);
  const { WorkOrderSchedulingAssignmentId } = selectTicket(state, ticketId);
  return (
    (StatusCategoryKey === TicketStatusCategoryType.CLOSED && (hasStatuses || !!StatusId)) ||
    disabledStatuses.includes(selectStatus(state, WorkOrderSchedulingAssignmentId).status)
  );
}
