/*
 * Loads an order and a ticket that are both called `pump` into one store and checks that neither
 * shows comments, attachments, origins or links of the other. Each case opens them in a different
 * sequence and then loads the first one again, so a load that removes or overwrites the other's
 * entries is noticed. `look` reduces the state to ids, which both cases compare with the same
 * expected result.
 */
import { afterEach, expect, it } from 'vitest';
import { startWithOrder } from '~tests/order';
import { selectAttachments } from '../attachments/attachments';
import { selectLinksFromRelations } from '../attachments/links';
import { selectTicketByOrderId } from '../tickets/ticket';
import { selectComments, selectTicketComments } from './comments';
import { loadOpenOrder, loadOpenTicket } from './openOrder';

let app: Awaited<ReturnType<typeof startWithOrder>>;
afterEach(() => app.stop());

const ofOrder = { ObjectId: 'pump', ObjectType: 'WorkOrder' };
const ofTicket = { ObjectId: 'pump', ObjectType: 'Ticket', WorkOrderSchedulingAssignmentId: '' };
const picture = { DocumentType: 'IMAGE', Extension: 'png', Data: 'data:image/png;base64,QUJD' };

/** What the screens of the order and of the ticket show. */
function look() {
  const state = app.store.getState();
  const keys = (type: string) => selectAttachments(state, 'pump', type).map(({ key }) => key);
  // Comments and attachments are sorted because their sequence may depend on what was opened
  // first.
  return {
    order: [...selectComments(state).map(({ CommentId }) => CommentId), ...keys('WorkOrder')].sort(),
    ticket: [...selectTicketComments(state, 'pump').map(({ _id }) => _id), ...keys('Ticket')].sort(),
    origins: selectTicketByOrderId(state, 'pump').map(({ TicketId }) => TicketId),
    links: selectLinksFromRelations(state, 'pump', 'LINK').map(({ LinkId }) => LinkId),
  };
}

it.each([
  ['order', 'ticket'],
  ['ticket', 'order'],
])(
  'an order and a ticket with the same id each show their own, if the %s is opened before the %s',
  async (...opened) => {
    // The direction of a relation matters as much as the id. Relation 1 leads from ticket `noise`
    // to order `pump`, so `noise` is an origin. Relation 2 starts at ticket `pump` and leads to
    // another order, so it must not appear. Of the links, 3 starts at the order and 4 at the
    // ticket, which leaves only `manual` for the order.
    const origin = { LinkType: 'ORIGIN_OF', FromObjectType: 'Ticket', ToObjectType: 'WorkOrder' } as const;
    const link = { LinkType: 'LINK', FromObjectId: 'pump', ToObjectType: 'Link' } as const;
    // The old comment and the old picture have no `ObjectType`. Such records count as the order's,
    // never as the ticket's, though the id fits both.
    app = await startWithOrder({
      Ticket: ['pump', 'noise'].map(TicketId => ({ TicketId, OrganizationId: 'north' })),
      Comment: [
        { ...ofOrder, CommentId: 'comment' },
        { ObjectId: 'pump', CommentId: 'old comment' },
        { ...ofTicket, CommentId: 'comment on ticket' },
      ],
      Attachment: [
        { ...ofOrder, ...picture, DocumentId: 'picture', WorkOrderSchedulingAssignmentId: 'pump-ada' },
        {
          ObjectId: 'pump',
          ...picture,
          DocumentId: 'old picture',
          WorkOrderSchedulingAssignmentId: 'pump-ada',
        },
        { ...ofOrder, ...picture, DocumentId: 'picture of a new order', WorkOrderSchedulingAssignmentId: '' },
        { ...ofTicket, ...picture, DocumentId: 'picture of ticket' },
      ],
      ObjectRelation: [
        { ...origin, ObjectRelationId: '1', FromObjectId: 'noise', ToObjectId: 'pump' },
        { ...origin, ObjectRelationId: '2', FromObjectId: 'pump', ToObjectId: 'lamp' },
        { ...link, ObjectRelationId: '3', FromObjectType: 'WorkOrder', ToObjectId: 'manual' },
        { ...link, ObjectRelationId: '4', FromObjectType: 'Ticket', ToObjectId: 'plan' },
      ],
      Link: [{ LinkId: 'manual' }, { LinkId: 'plan' }],
    });
    const { dispatch, getState } = app.store;
    const open = {
      // Origins and links are loaded only here, after the order itself, since `look` asks for them
      // on the order's side alone.
      async order() {
        await loadOpenOrder(dispatch, getState().orders.byId.pump ?? {});
        await Promise.all([dispatch.ticket.getOriginTickets(), dispatch.links.getLinks()]);
      },
      ticket: () => loadOpenTicket(dispatch, 'pump'),
    };
    // One after the other and not in parallel, as the sequence is what the two cases differ in.
    for (const name of opened) await open[name as keyof typeof open]();
    // The first one is still open, and a sync loads it again.
    await open[opened[0] as keyof typeof open]();
    expect(look()).toEqual({
      order: ['comment', 'old comment', 'old picture', 'picture', 'picture of a new order'],
      ticket: ['comment on ticket', 'picture of ticket'],
      origins: ['noise'],
      links: ['manual'],
    });
  },
);
