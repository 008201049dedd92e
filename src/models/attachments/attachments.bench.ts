/*
 * Measures how long an order with 50 pictures takes to load, once for the query of the records
 * alone and once for the model's whole effect. The gap between the two is what the model adds to
 * the query.
 */
import { bench, describe } from 'vitest';
import { Api, whereIn } from '~/core/api';
import { startWithOrder } from '~tests/order';

/**
 * Base64 takes four characters for three bytes, so 200,000 bytes need about 266,666 characters.
 */
const Data = `data:image/jpeg;base64,${'A'.repeat((200_000 * 4) / 3)}`;
const { store } = await startWithOrder({
  Attachment: Array.from({ length: 50 }, (_, index) => ({
    DocumentId: `picture-${index}`,
    WorkOrderSchedulingAssignmentId: 'pump-ada',
    ObjectId: 'pump',
    ObjectType: 'WorkOrder',
    DocumentType: 'IMAGE',
    Extension: 'jpeg',
    Data,
  })),
});
// The first load writes the copies that the screens show.
await store.dispatch.attachments.getAttachments();

describe('an order is opened with 50 pictures of 200 kB', () => {
  bench('their records are read', async () => {
    await Api.get('Attachment', whereIn('WorkOrderSchedulingAssignmentId', ['pump-ada']));
  });
  bench('getAttachments', async () => {
    await store.dispatch.attachments.getAttachments();
  });
});
