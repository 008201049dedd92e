/*
 * Turns the payload of a ticket form into one list of changes, which `updateTicket` hands to
 * `save`; nothing is stored here. `initial` decides the path: with it an existing ticket is
 * changed, without it a new one is started. Status and relation join the list only if the payload
 * calls for them. The changes of ticket and status carry callbacks that dispatch the record to the
 * store.
 */
import { Api, type Change, changeOf } from '~/core/api';
import { store } from '~/core/store';
import { LinkTypes, type RecordOf } from '~/schema';
import { pictureRemovalOf, toPictureChanges } from '../attachments/pictureChanges';
import type { TicketPayload } from './ticket';
import { getTicketChanges } from './ticketFields';

type Ticket = RecordOf<'Ticket'>;

/** The changes that store a ticket with its status, relation and pictures. The store shows them afterwards. */
export async function toTicketChanges(payload: TicketPayload): Promise<Change[]> {
  const { ticketId, initial, pictures, removedPictureIds = [], detached } = payload;
  const state = store.getState();
  // The pictures of a new ticket belong to it alone, not to the assignment from which it is raised.
  const images = pictures.map(({ key, uri, ...picture }) => ({
    ...picture,
    DocumentId: key,
    ObjectId: ticketId,
    ObjectType: 'Ticket',
    isStaged: false,
    detached: detached || !initial,
  }));
  // If reading the copy or preparing the pictures fails, the whole promise rejects before `save`
  // gets the list, so the ticket isn't handed over without its other records.
  return [
    initial ? await changeTicket(payload) : createTicket(payload, state.app.user.Email),
    ...toStatusChanges(payload),
    ...toRelationChanges(payload),
    ...(await toPictureChanges(images, state)),
    ...removedPictureIds.map(pictureRemovalOf),
  ];
}

/**
 * The store files the ticket under its `TicketId`, not its key in the pool, so a copy takes the
 * place of the first record. The asset is requested as well, without waiting for it.
 */
function show(ticket: Ticket) {
  const { assets, ticket: tickets } = store.dispatch;
  tickets.setTicket(ticket);
  if (ticket.AssetId) assets.getAssetById(ticket.AssetId);
}

function createTicket(payload: TicketPayload, CreatedBy = ''): Change {
  const { ticketId, values, isDamageEndShown, detached } = payload;
  // The answer goes before the order: with `ObjectId` "A1" and `orderId` "O1" the ticket points to
  // "A1", without the former to "O1" as a "WorkOrder". A detached ticket gets an empty assignment
  // id even if the payload has one.
  const started: Ticket = {
    TicketId: ticketId,
    ExternalId: '',
    CatalogProfileId: '',
    HasOrderCreation: false,
    CreatedBy,
    WorkOrderSchedulingAssignmentId: (!detached && payload.assignmentId) || '',
    ObjectId: payload.ObjectId || payload.orderId || '',
    ObjectType: payload.ObjectType || 'WorkOrder',
  };
  // Without initial values each field of the form counts as changed, even an empty text. Only
  // undefined ones, such as a missing date, drop out.
  return changeOf(
    'Ticket',
    ticketId,
    getTicketChanges(values, undefined, { isDamageEndShown }),
    started,
    show,
  );
}

async function changeTicket({ ticketId, values, initial, opened, isDamageEndShown }: TicketPayload) {
  // In old records of the office, an edited ticket is a copy beside the first record.
  const copyKey = `_${ticketId}`;
  const copy = await Api.getOrThrow('Ticket', copyKey);
  // If "_T1" exists, a change of "T1" has to go there, since `preferCopies` would hide it in the
  // first record. The changes are computed from `held` because damage details and lists are merged
  // with what is stored now.
  return changeOf(
    'Ticket',
    copy ? copyKey : ticketId,
    held => getTicketChanges(values, initial, { held, isDamageEndShown }),
    opened ?? { TicketId: ticketId },
    show,
  );
}

function toStatusChanges({ ticketId, status, values }: TicketPayload): Change[] {
  if (!status?.StatusCategoryTypeId) return [];
  // The id follows from the ticket, so a later status of "T1" changes the same record "Ticket~T1"
  // instead of adding a second one.
  const StatusId = `Ticket~${ticketId}`;
  const started = {
    StatusId,
    IsActive: true,
    ObjectType: 'Ticket',
    ObjectId: ticketId,
    OrganizationId: values.Details.Organization,
  };
  return [
    changeOf('Status', StatusId, status, started, stored =>
      store.dispatch.status.addStatus({ [StatusId]: stored }),
    ),
  ];
}

function toRelationChanges({ ticketId, creationType, orderId }: TicketPayload): Change[] {
  if (creationType !== 'IsFollowOn' || !orderId) return [];
  // The relation shares the ticket's id, so storing it again meets the same record. It leads from
  // the order to the ticket, and `getOriginIds` looks for another link type.
  const relation = {
    ObjectRelationId: ticketId,
    FromObjectId: orderId,
    FromObjectType: 'WorkOrder',
    LinkType: LinkTypes.FOLLOW_UP,
    ToObjectId: ticketId,
    ToObjectType: 'Ticket',
  };
  return [changeOf('ObjectRelation', ticketId, relation)];
}
