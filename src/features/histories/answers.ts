import type { RecordOf } from '~/schema';

/** What the cloud answers about a past order. None of it is in the pools of the device. */
export interface OrderSummary {
  workOrder?: RecordOf<'WorkOrder'>;
  businessPartner?: RecordOf<'BusinessPartner'>;
  /** The last one counts. */
  addresses?: RecordOf<'Address'>[];
  taskCounters?: { TaskCounter?: string }[];
  assetId?: string;
  assetText?: string;
  assetLocationId?: string;
  assetLocationText?: string;
}

export interface OrderHistoryEntry extends OrderSummary {
  orderId: string;
}

export interface ConfirmedProduct {
  productConfirmation?: RecordOf<'ProductConfirmation'>;
  productText?: RecordOf<'ProductText'>;
}

export interface HistoryDetails extends OrderSummary {
  comments?: RecordOf<'Comment'>[];
  workOrderAttachments?: RecordOf<'WorkOrderAttachment'>[];
  productConfirmationsWithText?: ConfirmedProduct[];
  timeConfirmations?: RecordOf<'TimeConfirmation'>[] | Record<string, RecordOf<'TimeConfirmation'>>;
}

export interface TicketHistoryEntry {
  Ticket: RecordOf<'Ticket'>;
  Status?: RecordOf<'Status'>;
  StatusCategoryType?: RecordOf<'StatusCategoryType'>;
  Assets?: RecordOf<'Asset'>[];
  AssetTexts?: RecordOf<'AssetTexts'>[];
  Attachments?: RecordOf<'Attachment'>[];
}
