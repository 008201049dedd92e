import type { PoolName } from './pools';

/** The pools whose changes are sent. A deleted record is only marked in them, so that the next upload can tell the cloud. */
export const RelevantPoolNamesArray = [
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
] as const satisfies readonly PoolName[];

/** Only the back end writes these, though their changes would be sent, too. */
const officePools = [
  'MeterReadingAppointment',
  'MeterReadingDefinition',
  'MeterReadingDocument',
  'WorkOrderAttachment',
] as const satisfies readonly PoolName[];

/** The pools whose records the app writes and sends. The cloud accepts no others. */
export type SentPool = Exclude<(typeof RelevantPoolNamesArray)[number], (typeof officePools)[number]>;
export const sentPools: readonly PoolName[] = RelevantPoolNamesArray.filter(
  pool => !officePools.some(other => other === pool),
);

/**
 * Pictures, and what is incomplete without them: answers, and the messages with which the cloud sends reports. On a slow
 * line all other records are sent first.
 */
const withPictures: readonly PoolName[] = ['Attachment', 'CheckListData', 'SmartFormData', 'Message'];
export const hasPictures = (pool: PoolName) => withPictures.includes(pool);
export const poolsWithoutPictures = RelevantPoolNamesArray.filter(pool => !hasPictures(pool));

/** Changes to these pools stay on the device on purpose, until the next download replaces them. */
type LocalPool = 'ProductStock';

/** The pools to which the app can write. Writes to any other would never be sent. */
export type WrittenPool = SentPool | LocalPool;

export const isSoftDeleted = (pool: PoolName) =>
  (RelevantPoolNamesArray as readonly PoolName[]).includes(pool);
