import type { PoolName } from '~/schema';

/** Pools whose records are only marked deleted on the device, so that the upload can tell the cloud of it. */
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
