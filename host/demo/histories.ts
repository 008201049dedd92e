/*
 * Builds the past of one pump: monthly visits over five years and two closed requests. The visits
 * go through `ordersOf` with empty `parts`, so they get no assignments, and their statuses are
 * written here for the orders themselves. Comment, times, products and report belong to the last
 * visit and share `onLast`. In `histories`, `...orders` must come first, because its empty
 * `Status` and `Comment` lists would otherwise replace the filled ones.
 */
import { EStagedProductMode, type RecordOf } from '~/schema';
import type { Records } from '../cloud';
import after from './files/gauge-after.jpg?inline';
import { orderId, ordersOf } from './jobs';
import { JONAS, MARTA, NORTH, SOUTH } from './people';
import { ticketsOf } from './tickets';
import { at, Urgency } from './words';

const PUMP = 'WW-PUMP-1';
/**
 * Both ends count: 3160 - 3101 + 1 makes 60 visits.
 */
const FIRST = 3101;
const LAST = 3160;

const rounds = ['Replace the shaft seal', 'Grease the bearings', 'Measure the flow', 'Clean the strainer'];

/** A visit every month. The last one was two months ago. */
const visits = Array.from({ length: LAST - FIRST + 1 }, (_, index) => {
  const number = FIRST + index;
  // A month counts as 30 days. The last visit lies at -30 * 2 = -60 and the first at -30 * 61 =
  // -1830. The constant `day` below repeats the -60, so the two must change together.
  const day = -30 * (LAST - number + 2);
  // Counts back from the last visit, which thus gets the shaft seal that its comment and products
  // are about. The one before, 3159, gets the bearings.
  return { number, title: rounds[(LAST - number) % rounds.length] ?? '', day };
});

/**
 * Without parts, an order would be dated two to three weeks ahead. The dates in `more` replace
 * that.
 */
const orders = ordersOf(
  visits.map(({ number, title, day }) => ({
    number,
    title,
    description: 'Part of the maintenance contract.',
    asset: PUMP,
    workType: 'INSPECTION',
    tasks: number === LAST ? [title, 'Check the pressure', 'Clean up'] : [title],
    parts: [],
    more: { StartDate: at(day, '08:00'), EndDate: at(day, '10:00') },
  })),
);

/** The day of the last visit, about which more is known than about the others. */
const day = -60;
const onLast = { ObjectId: orderId(LAST), ObjectType: 'WorkOrder', OrganizationId: NORTH };
const by = (UserId: string, time: string) => ({ ChangeControl: { UserId, TimeStamp: at(day, time) } });

/**
 * `more` comes last so that it can replace the unit: one entry is 90 minutes, the other 0.5 hours.
 * Both belong to the first of the visit's three tasks.
 */
const time = (id: string, Duration: string, more: RecordOf<'TimeConfirmation'>) => ({
  TimeConfirmationId: `TIME-${LAST}-${id}`,
  ...onLast,
  OrderId: orderId(LAST),
  TaskId: `TASK-${LAST}-1`,
  ActivityType: 'WORK',
  StartDate: at(day, '08:00'),
  EndDate: at(day, '10:00'),
  Duration,
  Unit: 'MIN',
  ...more,
});

/**
 * The id contains the product, so a second entry for the same product would need another id.
 */
const part = (ProductId: string, Quantity: string, Type: EStagedProductMode) => ({
  ProductConfirmationId: `PRODUCT-${LAST}-${ProductId}`,
  ...onLast,
  OrderId: orderId(LAST),
  ProductId,
  Quantity,
  Type,
});

const lastYear = { OrganizationId: SOUTH, StartDate: at(-400, '07:00'), EndDate: at(-397, '07:00') };

const reported = ticketsOf(
  [
    {
      id: 'OLD-REQUEST-1',
      asset: PUMP,
      status: 'CLOSED',
      more: { Title: 'The pump stops at night', Priority: Urgency.HIGH, ...lastYear },
    },
    {
      id: 'OLD-REQUEST-2',
      asset: PUMP,
      status: 'CLOSED',
      more: { Title: 'Bearing runs hot', Priority: Urgency.NORMAL, ...lastYear },
    },
  ],
  900_010,
);

/** What was done at a pump over five years. No device has these orders, and no technician of its branch the requests. */
export const histories: Records = {
  ...orders,
  Status: [
    ...visits.map(({ number }) => ({
      StatusId: orderId(number),
      ObjectId: orderId(number),
      ObjectType: 'WorkOrder',
      MobileStatus: 'FINISHED' as const,
    })),
    ...reported.Status,
  ],
  Ticket: reported.Ticket,
  Comment: [
    {
      CommentId: `COMMENT-${LAST}`,
      ...onLast,
      CommentType: 'NOTE',
      Text: 'The old seal was dry. Look at the flushing line next time.',
      TextLanguage: 'EN',
      ...by(JONAS, '10:05'),
    },
  ],
  TimeConfirmation: [
    time('1', '90', { UserId: MARTA, Text: 'With the pump off', ...by(MARTA, '10:10') }),
    time('2', '0.5', { UserId: MARTA, Unit: 'H', ...by(MARTA, '10:10') }),
  ],
  ProductConfirmation: [
    part('SEAL-32', '1', EStagedProductMode.ADD),
    part('GASKET-SET', '3', EStagedProductMode.RETURN),
  ],
  WorkOrderAttachment: [
    {
      DocumentId: 'DOC-PAST',
      ...onLast,
      Description: 'Report of the visit',
      DocumentType: 'REPORT',
      BlobReference: 'manuals',
      MetaInformation: { Extension: 'pdf', MimeType: 'application/pdf' },
    },
  ],
  Attachment: [
    {
      DocumentId: 'OLD-REQUEST-1-PHOTO',
      DocumentType: 'IMAGE',
      ObjectId: 'OLD-REQUEST-1',
      ObjectType: 'Ticket',
      OrganizationId: SOUTH,
      Description: 'Gauge in the morning',
      Extension: 'jpeg',
      Data: after,
      MetaInformation: { MimeType: 'image/jpeg', Size: String(after.length) },
    },
  ],
};
