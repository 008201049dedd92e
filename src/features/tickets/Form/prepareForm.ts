import { Api } from '~/core/api';
import { store } from '~/core/store';
import { loadOpenTicket } from '~/models/orders/openOrder';
import { selectPortalStatus } from '~/models/orders/status';
import { readTicketStatusTypes } from '~/models/tickets/statusTypes';
import { selectStagedTicket } from '~/models/tickets/ticket';
import {
  type CreationType,
  selectTicketSettings,
  selectTicketTypesList,
} from '~/models/tickets/ticketSettings';
import { UtilsManager } from '~/platform';
import { getStartValues, proposeDamageDates } from './startValues';

interface Opening {
  id?: string;
  isTicketStaged?: boolean;
  creationType?: CreationType;
  title?: string;
  assetId?: string;
  locationId?: string;
}

/** Loads what the form needs. It is filled once, so all of its values must be there before. */
export async function prepareForm({ id = '', isTicketStaged, creationType, ...proposed }: Opening) {
  const { dispatch, getState } = store;
  const staged = isTicketStaged ? selectStagedTicket(getState(), id) : undefined;
  const storedId = isTicketStaged ? '' : id;
  // The settings depend on whether a stored ticket is open.
  dispatch.ticket.setSelectedId(storedId);
  if (staged) await dispatch.attachments.stageAttachments(staged.pictures);

  // What belongs to a ticket from elsewhere, as from an asset's history, is in the store already.
  const isOnDevice = !!storedId && !!(await Api.get('Ticket', storedId));
  const [statusTypes, newId, opened] = await Promise.all([
    readTicketStatusTypes(),
    UtilsManager.generateUUID(),
    storedId ? dispatch.ticket.getTicket(storedId) : undefined,
    dispatch.extensionField.getExtensionField('Ticket'),
    dispatch.documents.getDocuments({ container: 'TicketAttachment', objectId: storedId }),
    isOnDevice && loadOpenTicket(dispatch, storedId),
  ]);
  if (storedId && !opened) return undefined;

  const state = getState();
  const types = selectTicketTypesList(state, creationType);
  const held = selectPortalStatus(state, `Ticket~${storedId}`);
  const start = getStartValues({
    ticket: opened,
    // One without a status counts as closed, but nobody has chosen that.
    status: opened
      ? held.StatusId && held.StatusCategoryTypeId
      : statusTypes.find(({ StatusCategoryKey }) => StatusCategoryKey === 'OPEN')?.StatusCategoryTypeId,
    user: state.app.user,
    type: types.length === 1 ? types[0]?.TicketTypeId : '',
    ...proposed,
  });
  const settings = selectTicketSettings(state, start.TicketType, creationType);
  // A request that was raised before keeps its dates, also those that the user can't see.
  const { StartDate, EndDate } = (staged?.values ?? start).Details;
  // If there is only one type, the damage has its dates from the start. Proposed later, they would count as an edit.
  const untouched = opened
    ? start
    : {
        ...start,
        Details: { ...start.Details, StartDate, EndDate },
        Damage: { ...start.Damage, ...proposeDamageDates(settings) },
      };
  return {
    // A new ticket gets its id now, since its pictures are staged under it.
    ticketId: storedId || staged?.ticketId || newId,
    opened,
    statusTypes,
    values: staged?.values ?? untouched,
    /** What the fields contain that the user can't see. */
    untouched,
  };
}

export type PreparedForm = NonNullable<Awaited<ReturnType<typeof prepareForm>>>;
