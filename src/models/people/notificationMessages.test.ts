import { afterEach, expect, it } from 'vitest';
import { startApp } from '~tests/app';
import { startWithOrder } from '~tests/order';
import { selectMessage, selectMessages, selectPendingMessages } from './notificationMessages';

let app: Awaited<ReturnType<typeof startApp>>;
afterEach(() => app.stop());

const send = (NotificationMessageId: string, SentOn: number, Status = 'PENDING') => ({
  NotificationMessageId,
  SentOn,
  Status,
  Message: `Message ${NotificationMessageId}`,
  ChangeControl: { Source: 'BAC' },
});

it('confirms a message once, and only after that was stored', async () => {
  app = await startApp({
    records: { NotificationMessage: [send('old', 1), send('done', 2, 'CONFIRMED'), send('new', 3)] },
  });
  const { dispatch, getState } = app.store;
  const { getNotificationMessages, confirmMessage, setSelected } = dispatch.notificationMessages;
  await getNotificationMessages();
  const pending = () =>
    selectPendingMessages(getState()).map(({ NotificationMessageId }) => NotificationMessageId);
  expect(selectMessages(getState()).map(({ SentOn }) => SentOn)).toEqual([3, 2, 1]);
  expect(pending()).toEqual(['new', 'old']);

  const before = getState().notificationMessages;
  app.device.broken.add('insertOrUpdateBusinessObject');
  await expect(confirmMessage(selectMessage(getState(), 'new'))).rejects.toThrow();
  app.device.broken.clear();
  expect(getState().notificationMessages).toBe(before);
  expect(app.reports).toEqual([{ kind: 'error', text: 'screens:Error.description' }]);

  await confirmMessage(selectMessage(getState(), 'new'));
  await confirmMessage(selectMessage(getState(), 'new'));
  expect(pending()).toEqual(['old']);
  expect(app.reports.slice(1)).toEqual([
    { kind: 'info', text: 'notifications:notificationMessages.confirmed' },
  ]);
  // Nobody waits for the upload.
  await expect
    .poll(() => app.device.cloud.records.get('NotificationMessage', 'new'))
    .toMatchObject({
      IsConfirmed: true,
      Status: 'CONFIRMED',
      Message: 'Message new',
    });

  setSelected('old');
  expect(selectMessage(getState(), 'gone').NotificationMessageId).toBe('old');
  dispatch.app.reset();
  expect(selectMessage(getState(), 'old')).toEqual({});
});

it('shows without a sync that the office has given an order to somebody else before the user confirms a message', async () => {
  app = await startWithOrder({ NotificationMessage: [send('new', 1)] });
  const { dispatch, getState } = app.store;
  await dispatch.notificationMessages.getNotificationMessages();
  dispatch.orders.setSelectedId('');
  dispatch.workOrderSchedulingAssignment.setSelectedId('');
  const { records } = app.device.cloud;
  const part = records.get('WorkOrderSchedulingAssignment', 'pump-ada');
  records.put('WorkOrderSchedulingAssignment', { ...part, UserId: 'bob@example.com' });
  expect(Object.keys(getState().orders.byId)).toEqual(['pump']);
  await dispatch.notificationMessages.confirmMessage(selectMessage(getState(), 'new'));
  await expect.poll(() => Object.keys(getState().orders.byId)).toEqual([]);
});
