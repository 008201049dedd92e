/** The status of an assignment. */
export const MobileStatuses = {
  /** Not started. Assignments without a status record have this status, too. */
  OPEN: 'OPEN',
  /** Assigned to the technician. The app shows this status as open. */
  DISPATCHED: 'DISPATCHED',
  PLANNED: 'PLANNED',
  TRAVEL_TO: 'TRAVEL_TO',
  PREPARATION: 'PREPARATION',
  IN_PROGRESS: 'IN_PROGRESS',
  PAUSED: 'PAUSED',
  TRAVEL_BACK: 'TRAVEL_BACK',
  POSTPROCESSING: 'POSTPROCESSING',
  PARTLY_FINISHED: 'PARTLY_FINISHED',
  FINISHED: 'FINISHED',
  REJECTED: 'REJECTED',
} as const;
export type MobileStatuses = (typeof MobileStatuses)[keyof typeof MobileStatuses];

/** The order in which lists sort statuses. Planned and preparation are not part of it. */
export enum EStatusOrder {
  DISPATCHED = 0,
  OPEN = 1,
  POSTPROCESSING = 2,
  TRAVEL_TO = 3,
  IN_PROGRESS = 4,
  TRAVEL_BACK = 5,
  PAUSED = 6,
  PARTLY_FINISHED = 7,
  FINISHED = 8,
  REJECTED = 9,
}

export const WorkOrderStatusCategoryType = {
  OPEN: 'OPEN',
  READY: 'READY',
  ACTIVE: 'ACTIVE',
  RESOLVED: 'RESOLVED',
  CLOSED: 'CLOSED',
} as const;
export type WorkOrderStatusCategoryType =
  (typeof WorkOrderStatusCategoryType)[keyof typeof WorkOrderStatusCategoryType];

export const TicketStatusCategoryType = {
  OPEN: 'OPEN',
  PENDING: 'PENDING',
  ACTIVE: 'ACTIVE',
  RESOLVED: 'RESOLVED',
  CLOSED: 'CLOSED',
} as const;
export type TicketStatusCategoryType =
  (typeof TicketStatusCategoryType)[keyof typeof TicketStatusCategoryType];

export const NotificationMessageStatuses = {
  PENDING: 'PENDING',
  CONFIRMED: 'CONFIRMED',
} as const;
export type NotificationMessageStatuses =
  (typeof NotificationMessageStatuses)[keyof typeof NotificationMessageStatuses];
