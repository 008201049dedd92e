import type { Kinds } from '../fields';
import {
  changeControl,
  controlData,
  expiringChangeControl,
  labels,
  stampColumns,
  unassignableStatusControl,
} from './blocks';

export const statuses = {
  /**
   * The status of an assignment, a task or a ticket. The id is that of the assignment or the task, or "Ticket~" and
   * that of the ticket.
   */
  Status: {
    key: 'StatusId',
    fields: {
      ChangeControl: expiringChangeControl,
      CloudStatusControl: unassignableStatusControl,
      ControlData: controlData,
      IsActive: 'flag',
      MobileStatus: 'text',
      ObjectId: 'text',
      ObjectType: 'text',
      OrderId: 'text',
      OrganizationId: 'text',
      StatusCategoryKey: 'text',
      StatusCategoryTypeId: 'text',
      StatusId: 'text',
      Text: 'text',
      WorkOrderSchedulingAssignmentId: 'text',
    },
    columns: [
      'MobileStatus',
      'ObjectId',
      'SentToBackendTimeStamp',
      'SentToBackend',
      'Unassigned',
      'UnassignedTimeStamp',
      'ObjectType',
      'Source',
      'Deleted',
      'TimeStamp',
      'WorkOrderSchedulingAssignmentId',
      'OrderId',
      'UserId',
      'IsExpired',
      'StatusCategoryKey',
      'StatusCategoryTypeId',
    ],
  },
  /** The colour and the label of an assignment's status. */
  StatusType: {
    key: 'StatusTypeId',
    fields: {
      ChangeControl: changeControl,
      Color: 'text',
      Descriptions: labels,
      StatusTypeId: 'text',
    },
    columns: ['StatusTypeId', ...stampColumns],
  },
  /** The statuses that a ticket can have. */
  StatusCategoryType: {
    key: 'StatusCategoryTypeId',
    fields: {
      ChangeControl: expiringChangeControl,
      Color: 'text',
      Descriptions: labels,
      IsActive: 'flag',
      IsDefault: 'flag',
      ObjectType: 'text',
      SortingOrder: 'number',
      StatusCategoryKey: 'text',
      StatusCategoryTypeId: 'text',
    },
    columns: [
      'Deleted',
      'IsExpired',
      'ObjectType',
      'SortingOrder',
      'Source',
      'StatusCategoryKey',
      'StatusCategoryTypeId',
      'TimeStamp',
      'UserId',
      'IsActive',
    ],
  },
  /** The statuses that an asset can have. */
  StatusSet: {
    key: 'StatusSetId',
    fields: {
      ChangeControl: changeControl,
      StatusSetId: 'text',
      Statuses: [{ Descriptions: labels, StatusId: 'text' }],
      Title: 'text',
    },
    columns: ['StatusSetId', ...stampColumns],
  },
} as const satisfies Kinds;
