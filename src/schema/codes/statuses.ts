/** The status of an assignment. */
export const MobileStatuses = {
  /** Not started; also the status of an assignment that has no status record yet. */
  OPEN: 'OPEN',
  /** Handed to the technician; the app shows it as open. */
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

/** The order in which statuses sort; planned and preparation have no place in it. */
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
