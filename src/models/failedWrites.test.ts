/*
 * Runs one case for each kind of write and checks that a write the device can't store leaves the
 * store as it was and produces a single report, an error. One app with one open order serves all
 * the cases, and its records are loaded into the store beforehand. Each case runs its write twice,
 * first while storing is broken and then after it works again. The second run does change the
 * store, so a later case starts from what the earlier ones have written.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { Dispatch } from '~/core/store';
import { startWithOrder } from '~tests/order';
import { comments } from './orders/comments';

let app: Awaited<ReturnType<typeof startWithOrder>>;
beforeAll(async () => {
  const own = { ObjectId: 'pump', WorkOrderSchedulingAssignmentId: 'pump-ada' };
  app = await startWithOrder({
    Comment: [{ CommentId: 'wet', Text: 'Wet floor', ...own }],
    FollowUpTask: [{ FollowUpTaskId: 'seal', Text: 'Order a seal', ...own }],
    TimeConfirmation: [{ TimeConfirmationId: 'morning', ...own }],
  });
  const { dispatch } = app.store;
  // The deletions and changes below refer to 'wet', 'seal' and 'morning'. If these weren't in the
  // store, a deletion that took effect there despite the failure would go unnoticed.
  await Promise.all([
    dispatch.comments.getComments(),
    dispatch.followUpTask.getFollowUpTasks(),
    dispatch.timeConfirmations.getTimeConfirmations(),
  ]);
});
afterAll(() => app.stop());

/**
 * Calls the effects directly, with a copy of the state in which the ticket 'leak' is selected. The
 * store itself never gets this selection.
 */
const ticketComments = (dispatch: Dispatch) => {
  const { addTicketComment, removeTicketComment } = comments.effects(dispatch);
  const held = app.store.getState();
  const state = { ...held, ticket: { ...held.ticket, selectedId: 'leak' } };
  return {
    add: () => addTicketComment({ comment: 'Still there?' }, state),
    remove: () => removeTicketComment('wet', state),
  };
};

const time = { ActivityType: '1', Type: '', Date: Date.now() } as const;

/**
 * The keys become the names of the tests. Each function has to return the promise of its write, or
 * the test couldn't wait for the failure.
 */
const writes: Record<string, (dispatch: Dispatch) => Promise<unknown>> = {
  'an edited order': it => it.orders.editOrder({ Asset: { assetId: 'P7' } }),
  'extension fields': it => it.orders.editOrderExtensionFields({ ExtensionFieldOne: 'red' }),
  'a status': it => it.status.changeStatus({ id: 'pump-ada', status: 'FINISHED' }),
  'a new order': it =>
    it.orders.createWorkOrder({ Title: 'Leak', StartDate: 1, images: [], hasDirectProcessing: true }),
  'an added task': it => it.tasks.createTaskForOrder({ Duration: Date.now(), Title: 'Clean up' }),
  'a comment': it => it.comments.addComment({ comment: 'Dry again', CommentType: 'NOTE' }),
  'a changed comment': it => it.comments.addComment({ id: 'wet', comment: 'Dry', CommentType: 'NOTE' }),
  'a deleted comment': it => it.comments.removeComment('wet'),
  'a comment on a ticket': it => ticketComments(it).add(),
  'a deleted comment of a ticket': it => ticketComments(it).remove(),
  'a follow-up task': it => it.followUpTask.addFollowUpTask({ followUpTask: 'Paint it', code: 'PAINT' }),
  'a deleted follow-up task': it => it.followUpTask.removeFollowUpTask('seal'),
  'a time': it => it.timeConfirmations.addTimeConfirmation(time),
  'a changed time': it =>
    it.timeConfirmations.addTimeConfirmation({ ...time, TimeConfirmationId: 'morning' }),
  'a deleted time': it => it.timeConfirmations.deleteTimeConfirmation('morning'),
  'a time outside of orders': it => it.times.updateTime(time),
  'a confirmed asset': it => it.workOrderUpdate.insertWorkOrderUpdate({ key: 'AssetList', value: [{}] }),
};

it.each(Object.entries(writes))(
  '%s that could not be stored changes nothing, and the user is told',
  async (_, write) => {
    const { dispatch, getState } = app.store;
    const before = getState();
    app.reports.length = 0;

    app.device.broken.add('insertOrUpdateBusinessObject');
    await expect(write(dispatch)).rejects.toThrow('Not stored.');
    // The loading state changes with every effect, so any value of it passes except null and
    // undefined.
    expect(getState()).toEqual({ ...before, loading: expect.anything() });
    expect(app.reports.map(({ kind }) => kind)).toEqual(['error']);

    // It succeeds as soon as the device can write again.
    app.device.broken.clear();
    await write(dispatch);
    // The first report is the error of the failed attempt, so the check starts after it.
    expect(app.reports.slice(1).map(({ kind }) => kind)).not.toContain('error');
  },
);
