import { Api, edited, orThrow } from '~/core/api';
import { editRecord } from '~/core/helpers/records';
import { orReport } from '~/core/report';
import { store } from '~/core/store';
import { LinkTypes, type RecordOf } from '~/schema';
import type { TicketPayload } from './ticket';
import { getTicketChanges, isSame, type TicketFormValues } from './ticketFields';

type Ticket = RecordOf<'Ticket'>;

/** Stores a ticket with its status, relation and pictures. A second try overwrites what the first one has stored. */
export async function writeTicket(payload: TicketPayload, user = ''): Promise<Ticket> {
  const { initial, creationType, orderId } = payload;
  // Without a status a ticket is locked, and so is a closed one. So the status of a new ticket is stored first, in case
  // the app is closed in between, and that of an edited one last.
  if (!initial) await writeStatus(payload);
  const ticket = await orReport(
    initial ? editTicket(payload, initial) : createTicket(payload, user),
    'notifications:ticket.error',
  );
  if (creationType === 'IsFollowOn' && orderId) await writeRelation(payload.ticketId, orderId);
  await writePictures(payload);
  if (initial) await writeStatus(payload);
  return ticket;
}

async function createTicket(payload: TicketPayload, CreatedBy: string): Promise<Ticket> {
  const { ticketId, values, isDamageEndShown, detached } = payload;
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
  const ticket = edited(started, getTicketChanges(values, undefined, { isDamageEndShown }), ticketId);
  await orThrow(Api.patch('Ticket', ticket, ticketId));
  return ticket;
}

interface Try {
  before: Ticket;
  changes: Ticket;
}

/** What the last try of a form has changed in its ticket, by the values with which the form was opened. */
const tries = new WeakMap<TicketFormValues, Try>();

async function editTicket(payload: TicketPayload, initial: TicketFormValues): Promise<Ticket> {
  const { ticketId, values, opened, isDamageEndShown } = payload;
  // Older versions stored an edited ticket as a copy beside the first record.
  const copyKey = `_${ticketId}`;
  const copy = await Api.getOrThrow('Ticket', copyKey);
  let tried: Try = { before: {}, changes: {} };
  const ticket = await editRecord(
    'Ticket',
    copy ? copyKey : ticketId,
    present => {
      const undone = undo(present, tries.get(initial));
      const before = { ...present, ...undone };
      const changes = { ...undone, ...getTicketChanges(values, initial, { held: before, isDamageEndShown }) };
      tried = { before, changes };
      return changes;
    },
    opened ?? { TicketId: ticketId },
  );
  tries.set(initial, tried);
  return ticket;
}

/** The old values of the fields that the last try has changed, unless somebody else has changed them since. */
function undo(present: Ticket, { before, changes }: Try = { before: {}, changes: {} }): Ticket {
  const names = Object.keys(changes) as (keyof Ticket)[];
  const stored = names.filter(name => isSame(present[name], changes[name]));
  return Object.fromEntries(stored.map(name => [name, before[name]]));
}

async function writeStatus({ ticketId, status: chosen, values }: TicketPayload) {
  if (!chosen?.StatusCategoryTypeId) return;
  const OrganizationId = values.Details.Organization;
  const StatusId = `Ticket~${ticketId}`;
  const started = { StatusId, IsActive: true, ObjectType: 'Ticket', ObjectId: ticketId, OrganizationId };
  const status = await orReport(
    editRecord('Status', StatusId, chosen, started),
    'notifications:ticket.error',
  );
  store.dispatch.status.addStatus({ [StatusId]: status });
}

/** The relation has the id of its ticket, so that a second try doesn't add another one. */
async function writeRelation(ticketId: string, orderId: string) {
  const relation = {
    ObjectRelationId: ticketId,
    FromObjectId: orderId,
    FromObjectType: 'WorkOrder',
    LinkType: LinkTypes.FOLLOW_UP,
    ToObjectId: ticketId,
    ToObjectType: 'Ticket',
  };
  await orReport(Api.patch('ObjectRelation', relation, ticketId), 'notifications:ticket.error');
}

/** The pictures of a new ticket belong to it alone, not to the assignment from which it is raised. */
async function writePictures({
  ticketId,
  initial,
  pictures,
  removedPictureIds = [],
  detached,
}: TicketPayload) {
  const { addAttachments, removeAttachmentById } = store.dispatch.attachments;
  await addAttachments(
    pictures.map(({ key, uri, ...picture }) => ({
      ...picture,
      DocumentId: key,
      ObjectId: ticketId,
      ObjectType: 'Ticket',
      isStaged: false,
      detached: detached || !initial,
    })),
  );
  for (const id of removedPictureIds) await removeAttachmentById(id);
}
