/*
 * Checks that loading an open order again neither empties the screen for a moment nor overwrites
 * what the user does meanwhile. Both tests open the same order and reduce the state to what is
 * visible with screen(). The first changes records in the cloud and looks at the screen after
 * every change of the store during the sync. The second wraps the call of the bridge, so that a
 * user's change falls between the reading of a pool and the arrival of its answer.
 */
import { afterEach, expect, it } from 'vitest';
import type { RootState } from '~/core/store';
import { ESync } from '~/core/sync';
import { bridge } from '~/platform';
import { MobileStatuses } from '~/schema';
import { startWithOrder } from '~tests/order';
import { selectWosaAttachments } from './attachments/attachments';
import { selectComments } from './orders/comments';
import { selectFollowUpTasks } from './orders/followUpTask';
import { selectOrder } from './orders/orders';
import { selectPortalStatus } from './orders/status';
import { selectCurrentTasks } from './orders/tasks';

/**
 * Assigned by openOrder(), which a test must call first, since the hook below stops the app
 * unconditionally.
 */
let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const ofOrder = {
  ObjectId: 'pump',
  ObjectType: 'WorkOrder',
  WorkOrderSchedulingAssignmentId: 'pump-ada',
  ChangeControl: { Source: 'BAC', TimeStamp: 1 },
};
/**
 * The id serves as the text, too, so the expected lists can name records by either.
 */
const comment = (CommentId: string) => ({ ...ofOrder, CommentId, Text: CommentId });
const task = (FollowUpTaskId: string) => ({ ...ofOrder, FollowUpTaskId, Text: FollowUpTaskId });
const picture = (DocumentId: string) => ({
  ...ofOrder,
  DocumentId,
  Extension: 'png',
  Data: btoa(DocumentId),
});
const time = (TimeConfirmationId: string) => ({ ...ofOrder, TimeConfirmationId, StartDate: 1 });
/**
 * Hides the browser's global of the same name within this module.
 */
const document = (DocumentId: string) => ({ ...ofOrder, DocumentId });

async function openOrder() {
  app = await startWithOrder({
    Address: [{ AddressId: 'dock', Street: 'Old Road' }],
    Attachment: [picture('leak')],
    BusinessPartner: [{ BusinessPartnerId: 'port', BusinessPartnerName: 'Port' }],
    Comment: [comment('wet')],
    FollowUpTask: [task('paint')],
    Status: [{ StatusId: 'drip', ObjectId: 'drip', ObjectType: 'Ticket', StatusCategoryKey: 'OPEN' }],
    Ticket: [{ TicketId: 'drip', OrganizationId: 'north' }],
    TimeConfirmation: [time('morning')],
    WorkOrderAttachment: [document('plan')],
  });
  // Address, partner and ticket status are requested by id, because the screen must be filled
  // before the sync. A value that is empty from the start would be counted as missing at the first
  // change of the store.
  const { address, businessPartner, orders, status } = app.store.dispatch;
  await orders.loadOpen();
  await address.getAddress(['dock']);
  await businessPartner.getBusinessPartnersWithRoles({ businessPartners: [{ BusinessPartnerId: 'port' }] });
  await status.getPortalStatus('drip');
  return app.store;
}

/** The data on the screen. */
const screen = (state: RootState) => ({
  selected: [state.orders.selectedId, state.workOrderSchedulingAssignment.selectedId],
  orders: Object.values(state.orders.byId).map(({ Title }) => Title),
  tasks: selectCurrentTasks(state).map(({ TaskCounter }) => TaskCounter),
  comments: selectComments(state).map(({ Text }) => Text),
  pictures: selectWosaAttachments(state).map(({ key }) => key),
  followUpTasks: selectFollowUpTasks(state).map(({ Text }) => Text),
  times: Object.values(state.timeConfirmations.data).flatMap(held => Object.keys(held)),
  documents: Object.values(state.workOrderAttachments).flatMap(held => Object.keys(held)),
  street: state.address.dock?.Street,
  partner: state.businessPartner.BusinessPartnersMap.port?.BusinessPartnerName,
  ticket: selectPortalStatus(state, 'drip').StatusCategoryKey,
});

it.each([ESync.ORDER, ESync.FULL])(
  'loads the changes of the office, and nothing disappears meanwhile: %s',
  async scope => {
    const { dispatch, getState, subscribe } = await openOrder();
    // Taken before the cloud changes. It is the measure for what may not disappear and, further
    // down, for what has to stay the same.
    const before = screen(getState());
    const { records } = app.device.cloud;
    // The rest of the order is copied along, so that the title is the only difference.
    records.put('WorkOrder', { ...records.get('WorkOrder', 'pump'), Title: 'Replace the pump' });
    records.put('Address', { AddressId: 'dock', Street: 'New Road' });
    records.put('BusinessPartner', { BusinessPartnerId: 'port', BusinessPartnerName: 'New Port' });
    records.put('Attachment', picture('crack'));
    records.put('Comment', comment('cold'));
    records.put('FollowUpTask', task('clean'));
    records.put('WorkOrderAttachment', document('map'));
    records.put('TimeConfirmation', time('evening'));
    await dispatch.app.syncApp();

    const missing = new Set<string>();
    // Listeners run after each dispatch, so this also sees states that last only until the next
    // one. A comparison at the end would miss a list that was emptied and filled again.
    const stop = subscribe(() => {
      const now: Record<string, unknown> = screen(getState());
      for (const [name, seen] of Object.entries(before)) {
        const value = now[name];
        // A list may grow but not shrink: comments may go from one to two, never to none. The test
        // of the first entry finds a list that kept its length but lost its content, such as an
        // order without a title. A single value only has to be there, so the new street may
        // replace the old one.
        const isLess = Array.isArray(value) ? value.length < (seen?.length ?? 0) || !value[0] : !value;
        if (isLess) missing.add(name);
      }
    });
    await dispatch.app.syncAppData(scope);
    stop();
    // Compared as a list of names, so that a failure tells which parts of the screen went missing.
    expect([...missing]).toEqual([]);
    // The selection, the tasks and the ticket are not listed, so they must be exactly as before.
    expect(screen(getState())).toEqual({
      ...before,
      orders: ['Replace the pump'],
      comments: ['wet', 'cold'],
      pictures: ['leak', 'crack'],
      followUpTasks: ['paint', 'clean'],
      documents: ['plan', 'map'],
      times: ['morning', 'evening'],
      street: 'New Road',
      partner: 'New Port',
    });
  },
);

it('keeps everything that the user changes while it reads', async () => {
  const { dispatch, getState } = await openOrder();
  app.device.goOffline();
  // The timer has to run first, or there would be nothing to stop while it is being read.
  await dispatch.time.startTime(MobileStatuses.IN_PROGRESS);

  /** The user's changes. Each happens after its pool, or the stored timer, was read, but before the answer arrives. */
  const work: Record<string, () => Promise<unknown>> = {
    Attachment: () => dispatch.attachments.removeAttachmentById('leak'),
    Comment: () => dispatch.comments.addComment({ comment: 'Dry', CommentType: 'NOTE' }),
    FollowUpTask: () => dispatch.followUpTask.removeFollowUpTask('paint'),
    Status: () => dispatch.status.changeStatus({ id: 'pump-ada', status: MobileStatuses.PAUSED }),
    WorkOrder: () => dispatch.orders.editOrder({ Description: 'Leaks' }),
    WorkOrderTask: () => dispatch.tasks.createTaskForOrder({ Duration: 0 }),
    timer: () => dispatch.time.stopTime(),
  };
  // The original function is taken out before it is replaced. Otherwise the wrapper would call
  // itself.
  const { call } = bridge();
  bridge().call = (asked, succeed, fail) => {
    const { poolname, key } = asked.parameters ?? {};
    // A query of business objects is known by its pool, a read of the global context by its key.
    // So 'Comment' and 'timer' can stand side by side as keys of the work.
    const source = asked.method === 'queryBusinessObjects' ? String(poolname) : String(key);
    // Other methods, such as writes, find no work and are passed on, even if they name one of the
    // pools.
    const act = /^(query.*s|getGlobalContextData)$/.test(asked.method) ? work[source] : undefined;
    // Removed before it runs, so that a read which the change itself causes doesn't start it a
    // second time.
    if (act) delete work[source];
    // The device has answered by now, but the answer is held back until the user's change is done.
    // It is therefore out of date when the app gets it: the attachments still contain 'leak',
    // which has just been removed.
    call(asked, answer => void Promise.resolve(act?.()).then(() => succeed(answer)), fail);
  };
  await dispatch.app.syncAppData(ESync.ORDER);

  // Shows that each change really happened during a read. Without this, a pool that was never
  // asked for would go unnoticed.
  expect(work).toEqual({});
  // The removed picture and task must not come back from the old answers, and the new comment and
  // the task '0030' must not be lost to them.
  expect(screen(getState())).toMatchObject({
    comments: ['Dry', 'wet'],
    followUpTasks: [],
    pictures: [],
    tasks: ['0010', '0020', '0030'],
  });
  expect(selectOrder(getState()).Description).toBe('Leaks');
  expect(getState().status['pump-ada']?.MobileStatus).toBe(MobileStatuses.PAUSED);
  // The answer still held the running timer, but the stop came later and wins.
  expect(getState().time).toEqual({});
});
