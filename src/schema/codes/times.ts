/** The activities that exist for every customer. `ActivityType` records add others. */
export const ActivityTypes = {
  WORK: '1',
  TRAVEL_TO: '2',
  /** Kilometres driven to the site. */
  DRIVEN_TO: '4',
  PAUSED: '5',
  /** An overnight stay, which has no duration. */
  OVER_NIGHT: '6',
  PREPARATION: '7',
  TRAVEL_BACK: '8',
  /** Kilometres driven back. */
  DRIVEN_BACK: '9',
  POSTPROCESSING: '10',
} as const;
export type ActivityTypes = (typeof ActivityTypes)[keyof typeof ActivityTypes];

export const UnitsOfWork = {
  MIN: 'MIN',
  H: 'H',
  ZLE: 'ZLE',
  TEXT: 'TEXT',
  BOOLEAN: 'BOOLEAN',
} as const;
export type UnitsOfWork = (typeof UnitsOfWork)[keyof typeof UnitsOfWork];

/** The stages in the approval of a recorded time. */
export const TimeConfirmationStatus = {
  /** Recorded and not yet released by the technician. */
  CREATED: 'CREATED',
  RELEASED: 'RELEASED',
  APPROVED: 'APPROVED',
  REJECTED: 'REJECTED',
  CANCELED: 'CANCELED',
} as const;
export type TimeConfirmationStatus = (typeof TimeConfirmationStatus)[keyof typeof TimeConfirmationStatus];

/** The input for a time entry. */
export const TimeConfirmationField = {
  /** Start and end. */
  TIME_FIELD_RANGE: 'TIME_FIELD_RANGE',
  /** A number in the activity's unit. */
  TIME_FIELD_NUMBER: 'TIME_FIELD_NUMBER',
  /** Hours and minutes. */
  TIME_FIELD_DROPDOWN: 'TIME_FIELD_DROPDOWN',
  /** Whether the technician stayed overnight. */
  TIME_FIELD_CHECKBOX: 'TIME_FIELD_CHECKBOX',
  /** A text in addition to the duration. */
  TIME_FIELD_TEXT: 'TIME_FIELD_TEXT',
  TIME_FIELD_NUMBER_TIME: 'TIME_FIELD_NUMBER_TIME',
} as const;
export type TimeConfirmationField = (typeof TimeConfirmationField)[keyof typeof TimeConfirmationField];
