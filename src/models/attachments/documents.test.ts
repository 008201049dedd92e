import { afterEach, expect, test } from 'vitest';
import { startApp } from '~tests/app';
import { getDocumentFile, isOnDevice } from './documentFiles';
import { selectDocuments } from './documents';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const describe = (DocumentId: string, ObjectId: string) => ({
  DocumentId,
  ObjectId,
  BlobReference: '/plans',
});

test('documents that were opened once open offline, until no order here needs them', async () => {
  const AssetAttachment = [describe('manual', 'pump'), describe('plan', 'hall')];
  const WorkOrderAttachment = [describe('sketch', 'one')];
  // A ticket can have the same id as the order.
  const TicketAttachment = [describe('offer', 'one')];
  const blob = { path: 'plans', mimeType: 'application/pdf', base64Data: 'QUJD' };
  app = await startApp({
    records: { AssetAttachment, WorkOrderAttachment, TicketAttachment },
    cloud: {
      records: {
        AssetAttachment,
        WorkOrderAttachment,
        TicketAttachment,
        Ticket: [{ TicketId: 'one' }],
        WorkOrder: [{ OrderId: 'one' }],
        WorkOrderSchedulingAssignment: [
          { WorkOrderSchedulingAssignmentId: 'A', OrderId: 'one', UserId: 'ada@example.com' },
        ],
      },
      blobs: [
        { ...blob, containername: 'AssetAttachment', filename: 'manual' },
        { ...blob, containername: 'AssetAttachment', filename: 'plan' },
        { ...blob, containername: 'WorkOrderAttachment', filename: 'sketch' },
        { ...blob, containername: 'TicketAttachment', filename: 'offer' },
      ],
    },
  });
  const { dispatch, getState } = app.store;
  dispatch.mobileSettings.setMobileSettings({
    WorkOrderAttachment: { HasBlobStorage: true },
    TicketAttachment: { HasBlobStorage: true },
  });
  dispatch.orders.addOrders({
    one: { OrderId: 'one', AssetId: 'pump', AssetLocationId: 'hall' },
    two: { OrderId: 'two', AssetLocationId: 'hall' },
  });
  dispatch.workOrderSchedulingAssignment.addAssignments({
    A: { OrderId: 'one', WorkOrderSchedulingAssignmentId: 'A' },
    B: { OrderId: 'two', WorkOrderSchedulingAssignmentId: 'B' },
  });
  const of = { container: 'AssetAttachment', objectId: 'pump' } as const;
  await dispatch.documents.getDocuments(of);
  expect(Object.keys(selectDocuments(getState(), of))).toEqual(['manual']);

  const [manual, plan] = AssetAttachment;
  const [sketch] = WorkOrderAttachment;
  const [offer] = TicketAttachment;
  const documents = [
    ['AssetAttachment', manual],
    ['AssetAttachment', plan],
    ['WorkOrderAttachment', sketch],
    ['TicketAttachment', offer],
  ] as const;
  const look = () => Promise.all(documents.map(([container, it]) => isOnDevice(container, it ?? {})));
  expect(await look()).toEqual([false, false, false, false]);
  for (const [container, it] of documents) expect(await getDocumentFile(container, it ?? {})).toBe('QUJD');
  app.device.goOffline();
  expect(await look()).toEqual([true, true, true, true]);
  expect(await getDocumentFile('AssetAttachment', manual ?? {})).toBe('QUJD');

  dispatch.status.addStatus({ A: { StatusId: 'A', MobileStatus: 'FINISHED' } });
  await dispatch.documents.clear('one');
  expect(await look()).toEqual([false, true, false, true]);
});
