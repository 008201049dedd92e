import { MobileStatuses } from '~/schema';

/** The status that the app shows: an order that was dispatched to the technician is open. */
export const toShownStatus = <Status extends string | undefined>(status: Status) =>
  status === MobileStatuses.DISPATCHED ? MobileStatuses.OPEN : status;
