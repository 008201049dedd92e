import { afterEach, expect, it } from 'vitest';
import { startWithOrder } from '~tests/order';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

it('keeps the documents of the opened assignments', async () => {
  app = await startWithOrder({
    WorkOrderAttachment: [{ DocumentId: 'plan', WorkOrderSchedulingAssignmentId: 'pump-ada' }],
  });
  const { dispatch, getState } = app.store;
  const load = dispatch.workOrderAttachments.getWorkOrderAttachments;

  app.device.broken.add('queryBusinessObjects');
  await load();
  expect(getState().workOrderAttachments).toEqual({});
  app.device.broken.clear();
  await load();
  expect(getState().workOrderAttachments).toMatchObject({ 'pump-ada': { plan: { DocumentId: 'plan' } } });
});
