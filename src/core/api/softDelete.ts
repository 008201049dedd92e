import type { PoolName } from '~/schema';

/** Pools in which a deleted record is only marked, so that the next upload can tell the cloud. */
export const RelevantPoolNamesArray: readonly PoolName[] = [
  'AssetUpdate',
  'Attachment',
  'CheckListData',
  'Comment',
  'ComponentExchange',
  'FollowUpTask',
  'MeasuringDocument',
  'MeterReadingAppointment',
  'MeterReadingDocument',
  'MeterReadingDefinition',
  'Message',
  'NotificationMessage',
  'ProductConfirmation',
  'Status',
  'Ticket',
  'TimeConfirmation',
  'WorkOrder',
  'WorkOrderAttachment',
  'WorkOrderSchedulingAssignment',
  'WorkOrderTask',
  'WorkOrderUpdate',
  'DeviceReplacement',
  'ObjectRelation',
  'SmartFormData',
];

export const isSoftDeleted = (pool: PoolName) => RelevantPoolNamesArray.includes(pool);
