/*
 * Answers questions about finished orders and about tickets from the record store, without asking
 * what the user may see. The list questions run through `toPage`, which filters, sorts and cuts
 * out one page, and the records around each entry are gathered only for that page. `isPast`
 * decides which orders count as history, both for the answers and for the files that
 * `isOfPastOrder` opens. Nothing here writes a record.
 */
import { Pool, type PoolName, type RecordOf } from '~/schema';
import { type Answer, Refusal } from './answer';
import { type Fields, findEntries, type Sort } from './findEntries';
import type { RecordStore } from './records';

/**
 * What was done at an asset. Devices get the assets of all customers, so every user can look this up, also for orders and
 * tickets that no device holds any more.
 */

interface Question {
  language: string;
  options: {
    /**
     * Counts from 0.
     */
    page: number;
    pageLimit: number;
    /**
     * An entry has to meet all of these conditions, but for each condition one matching key is
     * enough.
     */
    query: { key: string[]; value: string }[];
    sortOptions: Sort[];
  };
}

/**
 * The names by which devices may search and sort orders. `findEntries` refuses any other name with
 * status 400, so a new column in a device's list needs an entry here.
 */
const orderFields: Fields<RecordOf<'WorkOrder'>> = {
  'AssetId.key': order => order.AssetId,
  'AssetLocationId.key': order => order.AssetLocationId,
  // An empty `ExternalId` falls back to the key too, which `??` would not do.
  OrderId: order => order.ExternalId || order.OrderId,
  Title: order => order.Title,
  PriorityId: order => order.PriorityId,
  OrderTypeId: order => order.OrderTypeId,
  // All of them are finished.
  OrderStatus: () => '',
  OrganizationId: order => order.OrganizationId,
  AddressId: order => order.AddressId,
};

/**
 * Tickets are asked for without the `.key` ending that orders have. Both spellings begin with
 * `Asset`, on which `toPage` relies.
 */
const ticketFields: Fields<RecordOf<'Ticket'>> = {
  AssetId: ticket => ticket.AssetId,
  AssetLocationId: ticket => ticket.AssetLocationId,
  TicketId: ticket => ticket.ExternalId || ticket.TicketId,
  Title: ticket => ticket.Title,
  Priority: ticket => ticket.Priority,
  TicketType: ticket => ticket.TicketType,
};

/** One page of what there is about an asset. */
function toPage<Entry>(entries: Entry[], fields: Fields<Entry>, { options }: Question): Entry[] {
  const { page, pageLimit, query, sortOptions } = options;
  // An asset has to match as a whole.
  const conditions = query.map(condition => ({
    ...condition,
    whole: condition.key.filter(name => name.startsWith('Asset')),
  }));
  // With a `pageLimit` of 50, page 1 holds the entries at 50 to 99. A page beyond the end is
  // empty.
  return findEntries(entries, fields, conditions, sortOptions).slice(
    page * pageLimit,
    (page + 1) * pageLimit,
  );
}

/**
 * An order is in the past when all its assignments are finished. The assignments of old orders are gone; then the order
 * itself has the status.
 */
export function isPast(records: RecordStore) {
  // The status of an assignment or order is stored under that record's own key. No status, or
  // another one such as REJECTED, counts as not finished.
  const isFinished = (id = '') => records.get(Pool.Status, id)?.MobileStatus === 'FINISHED';
  // The assignments are read once, when `isPast` is called, so the function it returns can test
  // many orders cheaply. After a change to the assignments, call `isPast` again.
  const parts = records.list(Pool.WorkOrderSchedulingAssignment);
  const assigned = new Set(parts.map(({ OrderId }) => OrderId));
  const open = new Set(
    parts.flatMap(part => (isFinished(part.WorkOrderSchedulingAssignmentId) ? [] : part.OrderId)),
  );
  // With parts B finished and C not, their order is in `open` and not past, even if the order's
  // own status says FINISHED.
  return ({ OrderId }: RecordOf<'WorkOrder'>) =>
    assigned.has(OrderId) ? !open.has(OrderId) : isFinished(OrderId);
}

const findText = (records: RecordStore, assetId = '', language: string) =>
  records.list(Pool.AssetTexts).find(text => text.AssetId === assetId && text.Language === language);

/** What the asset is called in this language, or its own title if the office has no text in that. */
export const findTitle = (records: RecordStore, assetId = '', language: string) =>
  findText(records, assetId, language)?.Title || records.get(Pool.Asset, assetId)?.Title;

/**
 * Records that can't be found don't make this fail: the partner is then undefined and the list of
 * addresses empty.
 */
function summarise(workOrder: RecordOf<'WorkOrder'>, records: RecordStore, language: string) {
  const { OrderId: orderId, AssetId: assetId, AssetLocationId: assetLocationId } = workOrder;
  return {
    orderId,
    workOrder,
    businessPartner: records.get(Pool.BusinessPartner, workOrder.BusinessPartnerId ?? ''),
    addresses: [records.get(Pool.Address, workOrder.AddressId ?? '')].filter(Boolean),
    taskCounters: records
      .list(Pool.WorkOrderTask)
      .filter(task => task.OrderId === orderId)
      .map(({ TaskCounter }) => ({ TaskCounter })),
    assetId,
    assetText: findTitle(records, assetId, language),
    assetLocationId,
    assetLocationText: findTitle(records, assetLocationId, language),
  };
}

const readOrders: Answer<Question> = (question, { records }) => {
  // `isPast(records)` runs once here, not once per order.
  const past = records.list(Pool.WorkOrder).filter(isPast(records));
  return toPage(past, orderFields, question).map(order => summarise(order, records, question.language));
};

const readOrder: Answer<{ orderId: string; language: string }> = ({ orderId, language }, { records }) => {
  const order = records.get(Pool.WorkOrder, orderId);
  // An order that isn't finished gets the same answer as an unknown one, so open orders can't be
  // read this way.
  if (!order || !isPast(records)(order)) throw new Refusal(404, 'There is no such order.');
  // Some records name their order in `ObjectId`, others in `OrderId`, so either will do.
  const isOwn = (record: { ObjectId?: string; OrderId?: string }) =>
    record.ObjectId === orderId || record.OrderId === orderId;
  const texts = records.list(Pool.ProductText).filter(text => text.Language === language);
  return {
    ...summarise(order, records, language),
    comments: records.list(Pool.Comment).filter(isOwn),
    workOrderAttachments: records.list(Pool.WorkOrderAttachment).filter(isOwn),
    productConfirmationsWithText: records
      .list(Pool.ProductConfirmation)
      .filter(isOwn)
      .map(productConfirmation => ({
        productConfirmation,
        productText: texts.find(({ ProductId }) => ProductId === productConfirmation.ProductId),
      })),
    timeConfirmations: records.list(Pool.TimeConfirmation).filter(isOwn),
  };
};

/**
 * Unlike orders, tickets are not limited to finished ones.
 */
const readTickets: Answer<Question> = (question, { records }) =>
  toPage(records.list(Pool.Ticket), ticketFields, question).map(Ticket => {
    const { TicketId = '' } = Ticket;
    // Ticket statuses have a prefix in their key: ticket 7 has the status `Ticket~7`.
    const Status = records.get(Pool.Status, `Ticket~${TicketId}`);
    // The location comes before the asset in both lists below. One that is missing is left out, so
    // a position in the list doesn't tell which of the two it is.
    const ids = [Ticket.AssetLocationId, Ticket.AssetId];
    return {
      Ticket,
      Status,
      StatusCategoryType: records.get(Pool.StatusCategoryType, Status?.StatusCategoryTypeId ?? ''),
      Assets: ids.flatMap(id => records.get(Pool.Asset, id ?? '') ?? []),
      AssetTexts: ids.flatMap(id => findText(records, id, question.language) ?? []),
      Attachments: records.list(Pool.Attachment).filter(({ ObjectId }) => ObjectId === TicketId),
    };
  });

export const historyAnswers = {
  'read-order-histories-basic': readOrders,
  'read-order-histories-detailed': readOrder,
  'read-tickets-mobile': readTickets,
};

/** Whether a file belongs to an order that everybody can look up. */
export function isOfPastOrder(records: RecordStore, container: PoolName, documentId: string): boolean {
  // Only files of orders are opened to everybody. Those in other pools stay bound to what the user
  // may see.
  if (container !== Pool.WorkOrderAttachment) return false;
  const order = records.get(Pool.WorkOrder, records.get(container, documentId)?.ObjectId ?? '');
  return !!order && isPast(records)(order);
}
