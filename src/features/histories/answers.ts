import { answerOf } from '~/core/integration';
import { formOf, type RecordOf, schema } from '~/schema';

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
  timeConfirmations?: RecordOf<'TimeConfirmation'>[];
}

export interface TicketHistoryEntry {
  Ticket: RecordOf<'Ticket'>;
  Status?: RecordOf<'Status'>;
  StatusCategoryType?: RecordOf<'StatusCategoryType'>;
  Assets?: RecordOf<'Asset'>[];
  AssetTexts?: RecordOf<'AssetTexts'>[];
  Attachments?: RecordOf<'Attachment'>[];
}

// The records in the answers are brought into the form that their kind describes, as those on the device.

const summary = {
  orderId: 'anything',
  workOrder: schema.WorkOrder.fields,
  businessPartner: schema.BusinessPartner.fields,
  addresses: [schema.Address.fields],
  taskCounters: [{ TaskCounter: 'text' }],
  assetId: 'text',
  assetText: 'text',
  assetLocationId: 'text',
  assetLocationText: 'text',
} as const;

export const toOrderHistory = answerOf<OrderHistoryEntry[]>([summary]);

const toTimes = formOf<HistoryDetails['timeConfirmations']>([schema.TimeConfirmation.fields]);

const toDetails = answerOf<HistoryDetails>({
  ...summary,
  comments: [schema.Comment.fields],
  workOrderAttachments: [schema.WorkOrderAttachment.fields],
  productConfirmationsWithText: [
    { productConfirmation: schema.ProductConfirmation.fields, productText: schema.ProductText.fields },
  ],
  timeConfirmations: 'anything',
});

/** Some back ends answer the times by their ids in place of a list. */
export function toHistoryDetails(answer: unknown): HistoryDetails | undefined {
  const details = toDetails(answer);
  return (
    details && { ...details, timeConfirmations: toTimes(Object.values(details.timeConfirmations ?? {})) }
  );
}

const toTickets = answerOf<TicketHistoryEntry[]>([
  {
    Ticket: schema.Ticket.fields,
    Status: schema.Status.fields,
    StatusCategoryType: schema.StatusCategoryType.fields,
    Assets: [schema.Asset.fields],
    AssetTexts: [schema.AssetTexts.fields],
    Attachments: [schema.Attachment.fields],
  },
]);

export const toTicketHistory = (answer: unknown) => toTickets(answer)?.filter(({ Ticket }) => Ticket);
