/*
 * Starts the app with an order whose work runs past midnight, for tests of what is recorded or
 * changed then. `records` links its entries by id: the exchanged component refers to the product
 * line, and the photos belong to the order, the ticket and the old hose's form. `startNightShift`
 * loads them with the clock at `EVENING`, starts the timer, moves the clock to `NIGHT` and opens
 * the order.
 */
import { vi } from 'vitest';
import { store } from '~/core/store';
import { setSelection } from '~/models/orders/selection';
import { ChecklistTypes } from '~/schema';
import type { Records } from '~host/cloud';
import { checklistOf } from './checklist';
import { startWithOrder } from './order';

/** Ada began to mend the pump late in the evening. Now it is one o'clock, and the timer is still running. */
export const EVENING = new Date('2026-03-05T22:00').getTime();
/**
 * Neither string names a time zone, so both are read as local time and midnight lies between them
 * wherever the tests run. From 22:00 to 01:00 the timer covers three hours.
 */
export const NIGHT = new Date('2026-03-06T01:00').getTime();

const { SIGNATURE, TEXT, UPLOAD } = ChecklistTypes;
/**
 * Each checklist has two halves that belong together: the `record` goes into the records below,
 * and the `file` is handed to `startWithOrder`.
 */
const oil = checklistOf('oil', 'CHECKLIST', { level: { type: TEXT }, sign: { type: SIGNATURE } });
const hose = checklistOf('hose', 'PRODUCT_FORM', { name: { type: TEXT }, photo: { type: UPLOAD } });

const north = { OrganizationId: 'north' };
/**
 * Spread into whatever was recorded on the order, to tie it to the order and to Ada's part of it.
 */
const onOrder = {
  ObjectId: 'pump',
  ObjectType: 'WorkOrder',
  WorkOrderSchedulingAssignmentId: 'pump-ada',
  ...north,
};
/**
 * `owner` comes after `onOrder` and so replaces its ids: the photo of the hose belongs to 'old
 * hose' but keeps the assignment 'pump-ada'. The data is just the id in base64, which makes each
 * photo's content different but isn't a real picture.
 */
const photo = (DocumentId: string, owner = {}) => ({
  ...onOrder,
  ...owner,
  DocumentId,
  DocumentType: 'IMAGE',
  Extension: 'png',
  Data: `data:image/png;base64,${btoa(DocumentId)}`,
});

/** Something of everything that a technician can record, to change or to remove it. */
const records: Records = {
  MobileSettings: [
    { MobileSettingsId: 'all', Organizations: ['north'], AutoTimeConfirmationCreation: { IsVisible: true } },
  ],
  WorkOrderSettings: [
    {
      WorkOrderSettingsId: 'repairs',
      Organizations: ['north'],
      RelevantOrderTypes: ['REPAIR'],
      Product: { IsVisible: true, ProductForms: ['hose'], ComponentExchange: { IsVisible: true } },
    },
  ],
  WorkOrder: [
    {
      OrderId: 'pump',
      OrderTypeId: 'REPAIR',
      AssetId: 'meter',
      PlannedProducts: [{ ProductId: 'MOTOR', StorageLocation: 'VAN', Amount: '2' }],
      ...north,
    },
    { OrderId: 'lamp', OrderTypeId: 'REPAIR', ...north },
  ],
  WorkOrderTask: [{ TaskId: 'pump-0010', OrderId: 'pump', CheckListIds: ['oil'], SmartFormIds: ['safety'] }],
  WorkOrderSchedulingAssignment: [
    { WorkOrderSchedulingAssignmentId: 'lamp-ada', OrderId: 'lamp', UserId: 'ada@example.com', ...north },
  ],
  Asset: [{ AssetId: 'meter', Location: 'Cellar' }],
  MeasuringDefinition: [{ MeasuringDefinitionId: 'hours', ObjectId: 'meter' }],
  CheckList: [oil.record, hose.record],
  CheckListData: [{ CheckListDataId: 'old hose', CheckListId: 'hose', OrderId: 'pump', ...onOrder }],
  SmartForm: [{ SmartFormId: 'safety', Items: [{ SectionId: 'all' }] }],
  SmartFormSection: [
    {
      SectionId: 'all',
      SmartFormId: 'safety',
      QuestionIds: [{ QuestionId: 'front' }, { QuestionId: 'back' }],
    },
  ],
  SmartFormQuestion: [
    { QuestionId: 'front', SmartFormId: 'safety', QuestionType: 'UPLOAD' },
    { QuestionId: 'back', SmartFormId: 'safety', QuestionType: 'SIGNATURE' },
  ],
  Product: [{ ProductId: 'MOTOR', Unit: 'pc' }],
  ProductText: [{ ProductTextId: 'MOTOR', ProductId: 'MOTOR', Language: 'EN', Text: 'Motor' }],
  ProductStock: [
    {
      ProductStockId: 'motors',
      ProductId: 'MOTOR',
      StorageLocation: 'VAN',
      Stock: 5,
      SerialIds: ['M1', 'M2'],
      ...north,
    },
  ],
  ProductConfirmation: [
    { ProductConfirmationId: 'line', ProductId: 'MOTOR', StorageLocation: 'VAN', Quantity: '1', ...onOrder },
  ],
  ComponentExchange: [
    {
      ComponentExchangeId: 'unit',
      NewProductId: 'MOTOR',
      NewSerialId: 'M1',
      StorageLocation: 'VAN',
      ProductConfirmationId: 'line',
      ...onOrder,
    },
  ],
  Ticket: [{ TicketId: 'leak', Title: 'Leaks', ...onOrder }],
  Attachment: [
    photo('of the pump'),
    photo('of the leak', { ObjectId: 'leak', ObjectType: 'Ticket', WorkOrderSchedulingAssignmentId: '' }),
    photo('of the hose', { ObjectId: 'old hose', ObjectType: 'CheckListData' }),
  ],
  TimeConfirmation: ['travel', 'work'].map(TimeConfirmationId => ({
    TimeConfirmationId,
    StartDate: EVENING,
    EndDate: EVENING,
    UserId: 'ada@example.com',
    ChangeControl: { Status: 'CREATED' },
    ...onOrder,
  })),
};

/** Starts the app in the middle of the work. The test has to use fake dates. */
export async function startNightShift() {
  // Set before the app starts, so that everything up to the start of the timer happens in the
  // evening.
  vi.setSystemTime(EVENING);
  const app = await startWithOrder(records, [oil.file, hose.file]);
  await store.dispatch.checklist.getChecklistBlobs();
  await store.dispatch.time.startTime('IN_PROGRESS');
  // Only the date jumps, and timers that are due in between don't fire. Moved before `startTime`,
  // it would leave no evening hours on the timer.
  vi.setSystemTime(NIGHT);

  /** Opens the order, as after a restart. */
  async function open() {
    // `loadOpen` isn't told which order to load, so the selection has to be made first.
    setSelection('pump-ada');
    await store.dispatch.orders.loadOpen();
  }
  await open();
  // Adds `open` to the app object itself, so tests get everything `startWithOrder` returned and
  // can open the order again later.
  return Object.assign(app, { open });
}
