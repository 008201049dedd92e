/*
 * Tests the comments from the effects that write them, through the stored records, to the lists
 * that the selectors give. Each test starts an app of its own with the records it needs and loads
 * the comments before it looks at them, because the selectors read nothing but the store. The
 * effects for tickets are called directly with a prepared state, the others through the store's
 * dispatch.
 */
import { afterEach, expect, it } from 'vitest';
import { save } from '~/core/api';
import { ESync } from '~/core/sync';
import { startWithOrder } from '~tests/order';
import {
  comments,
  selectComments,
  selectTicketComments,
  selectTicketCommentsCount,
  selectWosaComments,
  toRejectionReason,
} from './comments';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

/**
 * The id doubles as the text, so the expected lists can name a comment by its id. `more` is spread
 * last and can replace a field, as the ticket test does with the `ObjectType`.
 */
const write = (CommentId: string, ObjectId: string, TimeStamp: number, more = {}) => ({
  CommentId,
  ObjectId,
  ObjectType: 'WorkOrder',
  Text: CommentId,
  ChangeControl: { Source: 'BAC', TimeStamp, UserId: 'ben@example.com', Deleted: '' },
  ...more,
});
const texts = () => selectComments(app.store.getState()).map(({ Text }) => Text);

it('keeps the fields of a comment that the form doesn’t have, and sends the edit', async () => {
  // The form sets none of these fields. An edit has to keep the last two but drop
  // `CloudStatusControl`.
  const sent = { CloudStatusControl: { SentToBackend: 'X' }, Option: 'loud', OrganizationId: 'south' };
  app = await startWithOrder({ Comment: [write('wet', 'pump', 1, sent), write('cold', 'pump', 2)] });
  const { dispatch } = app.store;
  await dispatch.comments.getComments();
  expect(texts()).toEqual(['cold', 'wet']);

  await dispatch.comments.addComment({ id: 'wet', comment: 'Dry', CommentType: 'NOTE' });
  // Comments of the same millisecond have no order.
  await new Promise(resolve => setTimeout(resolve, 5));
  await dispatch.comments.addComment({ comment: 'Loud', CommentType: 'NOTE' });
  await dispatch.comments.removeComment('cold');
  expect(texts()).toEqual(['Loud', 'Dry']);
  // Only the new comment counts: 'wet' was stored without an assignment, and the edit doesn't give
  // it one.
  expect(selectWosaComments(app.store.getState())).toHaveLength(1);
  expect(app.reports.map(({ text }) => text)).toEqual([
    'notifications:comments.changed',
    'notifications:comments.added',
    'notifications:comments.deleted',
  ]);

  // A reload of the orders also loads the open order's comments again.
  await app.sync(ESync.ORDER);
  expect(texts()).toEqual(['Loud', 'Dry']);
  const { CloudStatusControl, ...stored } = app.device.cloud.records.get('Comment', 'wet') ?? {};
  // 'south' shows that the starting values of a new comment don't replace what is already stored.
  expect(stored).toMatchObject({ Text: 'Dry', Option: 'loud', OrganizationId: 'south' });
  expect(CloudStatusControl).toBeUndefined();
});

it('adds the comment of a rejection to the rejected order', async () => {
  app = await startWithOrder({
    WorkOrder: [{ OrderId: 'lamp', OrderTypeId: 'REPAIR' }],
    WorkOrderSchedulingAssignment: [
      { WorkOrderSchedulingAssignmentId: 'lamp-ada', OrderId: 'lamp', UserId: 'ada@example.com' },
    ],
    Comment: [write('dark', 'lamp', 1)],
  });
  const { dispatch, getState } = app.store;
  await dispatch.comments.getComments();
  await save([await toRejectionReason('Too far', 'lamp-ada')]);
  // The open order is still 'pump', so the comment on 'lamp' must not appear in its list.
  expect(texts()).toEqual([]);

  dispatch.orders.setSelectedId('lamp');
  await dispatch.comments.getComments();
  expect(texts()).toEqual(['Too far', 'dark']);
  expect(selectComments(getState())[0]).toMatchObject({ WorkOrderSchedulingAssignmentId: 'lamp-ada' });
});

it('shows a ticket’s comments as a chat, in which an edited comment keeps its place', async () => {
  const onTicket = { ObjectType: 'Ticket', WorkOrderSchedulingAssignmentId: 'pump-ada' };
  app = await startWithOrder({
    User: [{ Email: 'ben@example.com', FirstName: 'Ben', LastName: 'Moss' }],
    Ticket: [{ TicketId: 'leak', OrganizationId: 'north' }],
    Comment: [write('first', 'leak', 1000, onTicket), write('second', 'leak', 2000, onTicket)],
  });
  const { dispatch, getState } = app.store;
  const { addTicketComment, removeTicketComment } = comments.effects(dispatch);
  const state = () => ({ ...getState(), ticket: { ...getState().ticket, selectedId: 'leak' } });
  const chat = () => selectTicketComments(getState(), 'leak').map(({ text, user }) => [user.name, text]);

  await dispatch.comments.getTicketComments('leak');
  // The edit moves the time of 'first' from 1000 to 1001. That is still before the 2000 of
  // 'second', so the comment stays last in the list.
  await addTicketComment({ comment: 'changed', commentId: 'first' }, state());
  await addTicketComment({ comment: 'third' }, state());
  expect(chat()).toEqual([
    ['ada@example.com', 'third'],
    ['Ben Moss', 'second'],
    ['Ben Moss', 'changed'],
  ]);
  await removeTicketComment('second', state());
  expect(selectTicketCommentsCount(getState(), 'leak')).toBe(2);
  // Without a ticket id the selector gives an empty list instead of failing.
  expect(selectTicketComments(getState())).toEqual([]);

  // This user has no main organization, which a comment on a ticket requires.
  dispatch.app.setUser({ Email: 'ada@example.com' });
  await expect(addTicketComment({ comment: 'lost' }, state())).rejects.toThrow();
  // This is the only report of the whole test, so the ticket writes that succeeded have reported
  // nothing.
  expect(app.reports).toEqual([{ kind: 'error', text: 'screens:Ticket.comment.mainOrganizationIdNotFound' }]);
});
